#pragma once

#include "data/records/data.h"

namespace ludo {

struct RoomData;

// The player at a glance: who they are, what they own, how far they have come and which match waits for them. Most of the game needs no
// more of `UserData`. A new feature stores its facts of the player there, not here.
struct UserProfile : Data {
  LUDO_RECORD(UserProfile)
  std::string UserId;        // the backend's
  std::string userPublicId;  // made on the device for a new player
  std::string playerName, userAvatarUrl;
  bool isAvatarEmbedded = false;
  std::string referralCode;
  int exp = 0;  // of all levels together
  int coins = 0, gems = 0, level = 0;

  std::shared_ptr<RoomData> lastUnlockedRoom;
  DataList<RoomData> unlockedRooms;
  std::string lastUncompleteRoomId;  // a match to come back to
  std::string unfinishedMatch;       // what is played there, as DataManager::DescribeMatch tells it
  std::string waitingMatch;          // the same two of another match, which waits for the end of this one
  int matchMakingVersion = 0;

  // Matches started and finished.
  int totalMatchesCount = 0, totalMatchesWithFriendsCount = 0, totalMatchesWithBotsCount = 0;
  int finishedMatchesCount = 0, finishedMatchesWithFriendsCount = 0, finishedMatchesWithBotsCount = 0;

  // The public id, or the user id of a player without one.
  const std::string& UserPublicId() const { return userPublicId.empty() ? UserId : userPublicId; }
  bool HasUncompleteGame() const { return !lastUncompleteRoomId.empty(); }
  // Whether a city of this name is unlocked.
  bool IsRoomUlocked(const RoomData& room) const;
};

}  // namespace ludo
