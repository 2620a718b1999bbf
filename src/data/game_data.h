#pragma once

#include "data/records/data.h"

namespace ludo {

struct GameRewardData;
struct GameStartData;
struct LudoGameStartData;
struct RewardData;
struct RoomData;

// What one screen leaves for the next: the set-up screen fills it, the match reads it and adds its rewards, the lobby shows them.
// Everything can be read and assigned: `GameData::CurrentRoom() = room`.
class GameData {
 public:
  // The app started without the backend.
  static bool& IsOffline();
  // The city that the lobby shows, also one that is locked. A match has its own.
  static std::shared_ptr<RoomData>& CurrentRoom();
  // The match that runs or is about to start; replaced for each.
  static std::shared_ptr<ludo::GameStartData>& GameStartData();
  // The same for code that only reads it. An empty one when no match is prepared.
  static const LudoGameStartData& Match();
  static std::shared_ptr<GameRewardData>& RewardData();
  // Rewards that the lobby has still to give to the player.
  static DataList<ludo::RewardData>& UserClaimedRewards();

  // Forgets all of it.
  static void Reset();
  // The entry fee of the prepared match; 0 when none is prepared.
  static int GetGamePrice();
};

}  // namespace ludo
