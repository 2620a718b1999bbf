/*
 * Decides which player a log-in at a provider belongs to, and finds the friends behind a list of
 * social ids. Sync and Overwrite first find the calling player and then go through LoginToBind, so
 * neither moves a log-in that the token doesn't prove. Sync binds a free log-in or reports who has
 * it, and Overwrite settles that conflict by moving the binding. What they share is the `player`
 * column of the table `logins`, which UsersBySocial just reads.
 */
#include "server/backend/accounts.h"

#include <set>

#include "data/models/social_models.h"
#include "server/backend/backend_core.h"
#include "server/backend/gifts.h"
#include "server/backend/players.h"
#include "server/backend/repeats.h"
#include "server/backend/schema.h"

namespace ludo::backend {

HttpResponse Accounts::Sync(const Call& call) {
  const Player player = players.Caller(call, call.Id("userId"));
  const Logins::Login login = LoginToBind(call, player);
  // An old answer is repeated only while it is true: the log-in may belong to another player by now.
  if (login.player == player.id) return repeats.Given(call).value_or(JsonAnswer({{"isFirstTime", 0}}));
  // The answer is kept for a repeat of this request. By then the log-in belongs to the caller, so
  // the check above finds the kept isFirstTime 1 instead of falling back to 0.
  if (login.player.empty()) {
    return repeats.Answer(call, [&](const Call&) {
      database.Execute("UPDATE logins SET player = ? WHERE socialId = ?", {player.id, login.socialId});
      players.KeepGrant(call, player);
      return JsonAnswer({{"isFirstTime", 1}});
    });
  }

  // If the log-in names a player who can't be found, value() throws, and BackendCore::Handle
  // answers with a fault.
  const Player other = players.Find(login.player).value();
  players.Admit(call, other);
  SyncDataModel conflict;
  conflict.User = other.SocialModel();
  conflict.User->Provider = login.provider;
  conflict.User->SocialId = login.socialId;
  return JsonText(WriteJson(conflict), Status::Duplicate);
}

HttpResponse Accounts::Overwrite(const Call& call) {
  const Player player = players.Caller(call, call.Id("userId"));
  const std::string loser = call.Id("selectedUserId");
  const Logins::Login login = LoginToBind(call, player);
  if (login.player == player.id) return JsonAnswer();
  // The device names the player who is to lose the log-in. If it has passed to a third player
  // meanwhile, nothing changes.
  if (login.player != loser) throw Refusal(Status::Refused, "The log-in is not bound to the selected player");
  players.AdmitNobody(loser);
  database.Execute("UPDATE logins SET player = ? WHERE socialId = ?", {player.id, login.socialId});
  return JsonAnswer();
}

HttpResponse Accounts::UsersBySocial(const Call& call) {
  // For each provider, the game sends the social ids of the friends at all providers.
  constexpr size_t MaxSocialIds = 5 * Logins::MaxFriends;
  const auto request = call.Body<SocialUserRequestDataModel>();
  const Player player = players.Caller(call, Call::CheckedId(request->UserId, "userId"));
  const std::string provider = Logins::CheckedProvider(request->Provider);
  if (request->SocialIds.size() > MaxSocialIds) throw Refusal(Status::BadRequest, "There are too many social ids");

  SocialUserModel answer;
  answer.Users = answer.Users.Empty();
  if (SocialIdOf(player, provider).empty()) return JsonText(WriteJson(answer));
  std::set<std::string> asked;
  size_t bytes = 0;
  for (const std::string& socialId : request->SocialIds) {
    // A repeated id would list the same friend twice and use up the limits below.
    if (!asked.insert(socialId).second) continue;
    const auto bound = FirstRow(database, "SELECT player FROM logins WHERE socialId = ? AND provider = ? AND player != ?",
                                {socialId, provider, player.id});
    if (!bound) continue;
    const Player other = players.Find(TextOf(bound->front())).value();
    bytes += other.SocialBytes();
    // The friend at hand is counted in `bytes` before this check, so the one who would exceed the
    // limit is left out. The list ends there, even if a later friend were small enough, and the
    // shortened answer is still a success.
    if (answer.Users.size() == Logins::MaxFriends || bytes > BackendCore::MaxBodyBytes) break;
    std::shared_ptr<UserSocialModel> user = other.SocialModel();
    user->Provider = provider;
    user->SocialId = socialId;
    gifts.Describe(*user, player, call.now);
    answer.Users.push_back(std::move(user));
  }
  return JsonText(WriteJson(answer));
}

Logins::Login Accounts::LoginToBind(const Call& call, const Player& player) {
  const std::string provider = Logins::CheckedProvider(call.Field("provider")), socialId = call.Id("socialId");
  Logins::Login login = logins.Proven(call);
  if (login.provider != provider || login.socialId != socialId) throw Refusal(Status::Forbidden, "The token is of another log-in");
  const std::string bound = SocialIdOf(player, provider);
  // Finding the same log-in here is no conflict, so a repeated Sync or Overwrite gets through to
  // its own check.
  if (!bound.empty() && bound != socialId) throw Refusal(Status::Refused, "The player is bound to another log-in of this provider");
  return login;
}

// Empty if the player has no log-in at this provider, and both callers rely on that.
std::string Accounts::SocialIdOf(const Player& player, const std::string& provider) {
  const auto row = FirstRow(database, "SELECT socialId FROM logins WHERE player = ? AND provider = ?", {player.id, provider});
  return row ? TextOf(row->front()) : "";
}

}  // namespace ludo::backend
