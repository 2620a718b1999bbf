#include "data/records/user_profile.h"

#include "data/records/building.h"
#include "data/records/rooms.h"
#include "platform/record/describe.h"

namespace ludo {

// The fields that the built-in player has. Loading makes the real player anew.
LUDO_FIELDS(UserProfile, Data) {
  return {FIELD(playerName), FIELD(userAvatarUrl), FIELD(isAvatarEmbedded), FIELD(exp),          FIELD(coins),
          FIELD(gems),       FIELD(level),         FIELD(lastUnlockedRoom), FIELD(unlockedRooms)};
}

bool UserProfile::IsRoomUlocked(const RoomData& room) const {
  return FindFirst(unlockedRooms, [&](const RoomData& unlocked) { return unlocked.roomName == room.roomName; }) != nullptr;
}

}  // namespace ludo
