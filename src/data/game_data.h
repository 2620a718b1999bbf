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
  // Whether the app runs without the backend.
  static bool& IsOffline();
  // The city that the lobby shows. It can be a locked one. A match has a city of its own.
  static std::shared_ptr<RoomData>& CurrentRoom();
  // The match that runs or is about to start. Each match gets a new object.
  static std::shared_ptr<ludo::GameStartData>& GameStartData();
  // The same match for code that only reads it. Empty when no match is prepared.
  static const LudoGameStartData& Match();
  static std::shared_ptr<GameRewardData>& RewardData();
  // Rewards that the lobby has still to give to the player.
  static DataList<ludo::RewardData>& UserClaimedRewards();

  // Forgets everything that is kept here.
  static void Reset();
  // The entry fee of the prepared match; 0 when none is prepared.
  static int GetGamePrice();
};

}  // namespace ludo
