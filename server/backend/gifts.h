#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "server/backend/call.h"
#include "server/backend/players.h"

namespace ludo::backend {

// Gifts among friends: one to each friend in a gift day, within the day's quotas for sending and claiming. A gift waits until it is
// claimed. If the friend sends another one before that, it replaces the first. Two players are friends if both have a log-in at the same
// provider, or one has invited the other.
class Gifts {
 public:
  Gifts(Database& database, const BackendContent& content, Players& players) : database(database), content(content), players(players) {}

  HttpResponse Send(const Call& call);
  HttpResponse Claim(const Call& call);

  // Fills in the latest gifts between this friend and the player who is looking at the list of friends.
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
