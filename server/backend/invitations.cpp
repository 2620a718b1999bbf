#include "server/backend/invitations.h"

#include "data/models/social_models.h"
#include "server/backend/backend_content.h"
#include "server/backend/backend_core.h"
#include "server/backend/schema.h"

namespace ludo::backend {
namespace {
// The most invited players in a list, and the most among whom they are chosen: those who followed first. Without the second limit, a list
// would take the longer the more players have followed.
constexpr size_t MaxListedInvitations = 200, MaxRankedInvitations = 5000;
}  // namespace

HttpResponse Invitations::Submit(const Call& call) {
  const auto request = call.Body<SubmitInvitationRequestDataModel>();
  const Player invited = players.Caller(call, Call::CheckedId(request->UserId, "userId"));
  const auto inviter = FirstRow(database, "SELECT id FROM players WHERE referralCode = ? AND id != ?",
                                {Call::CheckedId(request->ReferralCode, "referralCode"), invited.id});
  if (!inviter) throw Refusal(Status::Refused, "No other player has this code");
  database.Execute("INSERT OR IGNORE INTO invitations (invited, inviter) VALUES (?, ?)", {invited.id, inviter->front()});
  return JsonAnswer();
}

// The list begins with the players for whom the inviter has not been paid yet, the most experienced first. So strangers who follow the
// invitation and never play don't push friends out of the list. If more rewards are due than it can show, a claim makes room for the next.
HttpResponse Invitations::List(const Call& call) {
  const Player inviter = players.Caller(call, call.Id("userId"));
  InvitationUserModel answer;
  answer.ReferralUsers = answer.ReferralUsers.Empty();
  size_t bytes = 0;
  for (const Database::Row& row :
       database.QueryRows("WITH first AS (SELECT invited, isClaimed FROM invitations WHERE inviter = ? ORDER BY isClaimed, rowid LIMIT ?) "
                          "SELECT invited, isClaimed FROM first JOIN players ON id = invited ORDER BY isClaimed, level DESC LIMIT ?",
                          {inviter.id, MaxRankedInvitations, MaxListedInvitations})) {
    const Player invited = players.Find(TextOf(row[0])).value();
    bytes += invited.SocialBytes();
    if (bytes > BackendCore::MaxBodyBytes) break;
    std::shared_ptr<UserSocialModel> user = invited.SocialModel();
    user->Claimed = IntOf(row[1]);
    gifts.Describe(*user, inviter, call.now);
    answer.ReferralUsers.push_back(std::move(user));
  }
  return JsonText(WriteJson(answer));
}

HttpResponse Invitations::Claim(const Call& call) {
  const auto request = call.Body<ClaimInvitationRequestDataModel>();
  if (request->Users.empty() || request->Users.size() > MaxListedInvitations)
    throw Refusal(Status::BadRequest, "\"targetUserId\" names nobody, or too many");
  for (const std::string& id : request->Users) {
    const auto invited =
        FirstRow(database, "SELECT isClaimed, level, inviter FROM invitations JOIN players ON id = invited WHERE invited = ?", {id});
    if (!invited) throw Refusal(Status::Refused, "Nobody has invited this player");
    const Player inviter = players.Caller(call, TextOf(invited->back()));  // refuses the call if another player sent it
    if (IntOf((*invited)[1]) < content.ReferralLevel()) throw Refusal(Status::Refused, "No reward is due for this player");
    if ((*invited)[0].AsFlag()) throw Refusal(Status::AlreadyClaimed, "The reward has been claimed");
    database.Execute("UPDATE invitations SET isClaimed = 1 WHERE invited = ?", {id});
    players.KeepGrant(call, inviter);
  }
  return JsonAnswer();
}

}  // namespace ludo::backend
