/*
 * Keeps one shared State in which the screens hand the match, the city and the rewards on to each
 * other. The accessors return references into it, so assigning through them changes what the next
 * reader sees.
 */
#include "data/game_data.h"

#include "data/records/match_rewards.h"
#include "data/records/match_start.h"
#include "data/records/rooms.h"
#include "platform/base/app_static.h"

namespace ludo {

namespace {

struct State {
  bool isOffline = false;
  std::shared_ptr<RoomData> currentRoom;
  std::shared_ptr<GameStartData> gameStartData;
  std::shared_ptr<GameRewardData> rewardData;
  DataList<RewardData> userClaimedRewards;
};
AppStatic<State> state;

}  // namespace

bool& GameData::IsOffline() { return state->isOffline; }
std::shared_ptr<RoomData>& GameData::CurrentRoom() { return state->currentRoom; }
std::shared_ptr<ludo::GameStartData>& GameData::GameStartData() { return state->gameStartData; }

// The cast gives null for an empty pointer and also for start data of another type. Both cases
// return the static empty record, so callers need no null check.
const LudoGameStartData& GameData::Match() {
  static const LudoGameStartData none;
  const auto* match = dynamic_cast<const LudoGameStartData*>(GameStartData().get());
  return match ? *match : none;
}

std::shared_ptr<GameRewardData>& GameData::RewardData() { return state->rewardData; }
DataList<ludo::RewardData>& GameData::UserClaimedRewards() { return state->userClaimedRewards; }

// Releases this class's share of each record. A reference from Match can dangle afterwards if
// nobody else holds that match.
void GameData::Reset() { *state = {}; }

int GameData::GetGamePrice() { return Match().Price(); }

}  // namespace ludo
