/*
 * Lets friends send and claim gifts, and tells the game how things stand between two players. The
 * gifts table holds one row for each sender and receiver: Send creates or overwrites it, and Claim
 * marks it with a time. So Between finds the latest gift in one direction, and nothing remains of
 * earlier ones. The quotas are counted in the player's own row, by the day that the gift rules
 * give for a time.
 */
#include "server/backend/gifts.h"

#include "data/models/social_models.h"
#include "platform/base/guid.h"
#include "server/backend/backend_content.h"
#include "server/backend/schema.h"

namespace ludo::backend {

HttpResponse Gifts::Send(const Call& call) {
  const auto request = call.Body<SendGiftRequestDataModel>();
  const Player sender = players.Caller(call, Call::CheckedId(request->SenderId, "sender"));
  const std::optional<Player> receiver = players.Find(Call::CheckedId(request->ReceiverId, "receiver"));
  if (!receiver || !AreFriends(sender, *receiver)) throw Refusal(Status::Refused, "The receiver is no friend");

  const BackendContent::GiftRules& rules = content.Gifts();
  const int64_t today = rules.DayOf(call.now);
  if (sender.GiftsSentOn(today) >= rules.sendsPerDay) throw Refusal(Status::Refused, "Today's gifts are all sent");
  // The daily limit for a friend looks at the time of sending alone, so a gift that was claimed
  // within minutes still blocks a second one today.
  const std::optional<Gift> last = Between(sender.id, receiver->id);
  if (last && rules.DayOf(last->sentAt) == today) throw Refusal(Status::Refused, "This friend has had today's gift");

  // The receiver may be looking at an earlier gift of this friend that still waits. So the new gift takes over its id, and its place among
  // the waiting gifts.
  const std::string id = last && !last->claimedAt ? last->id : NewGuid();
  // Clearing claimedAt makes a claimed row wait again. Its id is then a new one, so a repeated
  // claim with the old id can't take the new gift.
  database.Execute(
      "INSERT INTO gifts (id, sender, receiver, sentAt) VALUES (?, ?, ?, ?) "
      "ON CONFLICT (sender, receiver) DO UPDATE SET id = excluded.id, sentAt = excluded.sentAt, claimedAt = NULL",
      {id, sender.id, receiver->id, call.now});
  Count(sender, today, 1, 0);
  return JsonAnswer({{"giftId", id}, {"claimed", 0}});
}

HttpResponse Gifts::Claim(const Call& call) {
  const std::string id = call.Body<ClaimedGiftRequestDataModel>()->GiftId.value_or("");
  const auto gift = FirstRow(database, "SELECT receiver, claimedAt FROM gifts WHERE id = ?", {id});
  if (!gift) throw Refusal(Status::Refused, "There is no such gift");
  // The receiver comes from the gift and not from the request, so nobody else can claim it or
  // learn whether it has been claimed.
  const Player player = players.Caller(call, TextOf(gift->front()));
  // Tested before the quota, so a repeated claim is answered as such even when the day's claims
  // are used up.
  if (!gift->back().IsNone()) throw Refusal(Status::AlreadyClaimed, "The gift has been claimed");

  const int64_t today = content.Gifts().DayOf(call.now);
  if (player.GiftsClaimedOn(today) >= content.Gifts().claimsPerDay) throw Refusal(Status::Refused, "No more gifts can be claimed today");
  database.Execute("UPDATE gifts SET claimedAt = ? WHERE id = ?", {call.now, id});
  Count(player, today, 0, 1);
  // If this refuses the call, the mark and the count are undone with it, and the gift still waits.
  players.KeepGrant(call, player);
  return JsonAnswer();
}

// A gift is shown for as long as it waits, and on the day on which it was sent or claimed.
void Gifts::Describe(UserSocialModel& user, const Player& viewer, int64_t now) {
  // The two directions use different times. A gift sent yesterday and claimed today is no longer
  // shown to its sender, but its receiver sees it as claimed until the gift day ends.
  const auto isToday = [&](int64_t time) { return content.Gifts().DayOf(time) == content.Gifts().DayOf(now); };
  if (const auto sent = Between(viewer.id, *user.UserId); sent && (!sent->claimedAt || isToday(sent->sentAt))) {
    user.SentGift = std::make_shared<SentGiftModel>();
    user.SentGift->GiftId = sent->id;
    user.SentGift->Claimed = sent->claimedAt.has_value();
    user.SentGift->LastSentTime = isToday(sent->sentAt) ? sent->sentAt : 0;  // the game takes any time but 0 for today
  }
  if (const auto received = Between(*user.UserId, viewer.id); received && (!received->claimedAt || isToday(*received->claimedAt))) {
    user.ReceivedGift = std::make_shared<ReceivedGiftModel>();
    user.ReceivedGift->GiftId = received->id;
    user.ReceivedGift->Claimed = received->claimedAt.has_value();
  }
}

std::optional<Gifts::Gift> Gifts::Between(const std::string& sender, const std::string& receiver) {
  const auto row = FirstRow(database, "SELECT id, sentAt, claimedAt FROM gifts WHERE sender = ? AND receiver = ?", {sender, receiver});
  if (!row) return std::nullopt;
  Gift gift{.id = TextOf((*row)[0]), .sentAt = (*row)[1].AsInteger()};
  if (!(*row)[2].IsNone()) gift.claimedAt = (*row)[2].AsInteger();
  return gift;
}

// The ids must differ, because a player's log-in would match itself in the join. An invitation
// counts in both directions, and one row from any of the three queries is enough.
bool Gifts::AreFriends(const Player& one, const Player& other) {
  return one.id != other.id && FirstRow(database,
                                        "SELECT 1 FROM logins a JOIN logins b USING (provider) WHERE a.player = ?1 AND b.player = ?2 "
                                        "UNION ALL SELECT 1 FROM invitations WHERE invited = ?1 AND inviter = ?2 "
                                        "UNION ALL SELECT 1 FROM invitations WHERE invited = ?2 AND inviter = ?1",
                                        {one.id, other.id});
}

// Both counts share one giftDay, so both are written even if only one grows. Otherwise the other's
// count from an earlier day would pass for one of this day.
void Gifts::Count(const Player& player, int64_t day, int sent, int claimed) {
  database.Execute("UPDATE players SET giftDay = ?, giftsSent = ?, giftsClaimed = ? WHERE id = ?",
                   {day, player.GiftsSentOn(day) + sent, player.GiftsClaimedOn(day) + claimed, player.id});
}

}  // namespace ludo::backend
