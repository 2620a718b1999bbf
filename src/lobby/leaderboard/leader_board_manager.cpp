/*
 * Adds points to the player's own row, and changes nothing without a started race or a row.
 */
#include "lobby/leaderboard/leader_board_manager.h"

#include "data/data_manager.h"

namespace ludo {

void LeaderBoardManager::UpdateOwnerScore(int score) {
  DataManager* data = DataManager::Instance();
  if (!data || !data->HasValidStartedLeaderBoard()) return;
  if (auto row = CurrentLeaderBoard->GetPlayerData()) row->Point += score;
}

}  // namespace ludo
