#pragma once

#include "data/records/data.h"

namespace ludo {

struct RoomData;

// The player at a glance: who they are, what they own, how far they have come and which match waits for them. Most of the game needs no
// more of the player than this. A new feature stores its facts of the player in `UserData`, not here.
struct UserProfile : Data {
  LUDO_RECORD(UserProfile)
  std::string UserId;        // the id that the backend has given to the player
  std::string userPublicId;  // made on the device for a new player
  std::string playerName, userAvatarUrl;
  bool isAvatarEmbedded = false;
  std::string referralCode;
  int exp = 0;  // the sum over all levels
  int coins = 0, gems = 0, level = 0;

  std::shared_ptr<RoomData> lastUnlockedRoom;
  DataList<RoomData> unlockedRooms;
  std::string lastUncompleteRoomId;  // the room of a match to which the player can go back
  std::string unfinishedMatch;       // the description of that match, made by DataManager::DescribeMatch
  std::string waitingMatch;          // room and description of another match, which waits until this one is over
  int matchMakingVersion = 0;

  // How many matches the player has started and finished.
  int totalMatchesCount = 0, totalMatchesWithFriendsCount = 0, totalMatchesWithBotsCount = 0;
  int finishedMatchesCount = 0, finishedMatchesWithFriendsCount = 0, finishedMatchesWithBotsCount = 0;

  // The public id, or the user id of a player without one.
  const std::string& UserPublicId() const { return userPublicId.empty() ? UserId : userPublicId; }
  bool HasUncompleteGame() const { return !lastUncompleteRoomId.empty(); }
  // Whether a city of this name is unlocked.
  bool IsRoomUlocked(const RoomData& room) const;
};

}  // namespace ludo
