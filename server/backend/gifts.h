#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "server/backend/call.h"
#include "server/backend/players.h"

namespace ludo::backend {

// Gifts among friends: one to each friend in a gift day, within the day's quotas for sending and claiming. A gift waits until it is
// claimed, and no second one piles up behind it. Friends are those with a log-in at the same provider, and an inviter and the invited.
class Gifts {
 public:
  Gifts(Database& database, const BackendContent& content, Players& players) : database(database), content(content), players(players) {}

  HttpResponse Send(const Call& call);
  HttpResponse Claim(const Call& call);

  // Fills in what is under way between a friend and the player who looks at them.
  void Describe(UserSocialModel& user, const Player& viewer, int64_t now);

 private:
  struct Gift {
    std::string id;
    int64_t sentAt = 0;
    std::optional<int64_t> claimedAt;
  };
  std::optional<Gift> Between(const std::string& sender, const std::string& receiver);
  bool AreFriends(const Player& one, const Player& other);
  void Count(const Player& player, int64_t day, int sent, int claimed);

  Database& database;
  const BackendContent& content;
  Players& players;
};

}  // namespace ludo::backend
