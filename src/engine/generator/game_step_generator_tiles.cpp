/*
 * Chooses places for the special tiles of the board and describes them as tile data or as steps to
 * send. One shared routine lets the rules of the tile kinds take turns, and it updates the busy
 * tiles and counts after each placement so that the next rule sees the result. The starting layout
 * returns the tiles themselves, while later additions become numbered steps. Tutorial tiles skip
 * this search, since a script fixes their places.
 */
#include <algorithm>

#include "data/enums/tiles.h"
#include "data/records/tutorial_data.h"
#include "engine/generator/game_step_generator.h"
#include "engine/rules/functional_tile_kinds.h"

namespace ludo {

// The list of busy tiles is also an output: each newly chosen place is appended to it.
GameStepGenerator::DynamicTileList GameStepGenerator::GenerateFunctionalTiles(const std::vector<int>& activePlayersSlotIndices,
                                                                              const TokenList& allTokens,
                                                                              std::vector<std::shared_ptr<BaseTileData>>& busyTiles,
                                                                              bool initial) {
  return LayFunctionalTiles(activePlayersSlotIndices, allTokens, busyTiles, networkGameRoomState->GetRemainingDynamicTiles(), initial);
}

// `remaining` tells for each kind how many tiles may still be added in this match.
GameStepGenerator::DynamicTileList GameStepGenerator::LayFunctionalTiles(const std::vector<int>& activePlayersSlotIndices,
                                                                         const TokenList& allTokens,
                                                                         std::vector<std::shared_ptr<BaseTileData>>& busyTiles,
                                                                         std::vector<int> remaining, bool initial) {
  // Kinds are used as indices into both lists, so the lists share one length, capped at the number
  // of enum members. A kind beyond the end cannot be placed at all.
  remaining.resize(std::min(remaining.size(), EnumMembers<BoardTileActionType>().size()));
  std::vector<int> onBoard(remaining.size());
  for (const auto& tile : busyTiles) {
    const auto* dynamicTile = dynamic_cast<const DynamicTileData*>(tile.get());
    if (dynamicTile && static_cast<size_t>(dynamicTile->Type) < onBoard.size()) onBoard[static_cast<size_t>(dynamicTile->Type)]++;
  }
  TokenList activeTokens;
  std::ranges::copy_if(allTokens, std::back_inserter(activeTokens), [&](const auto& token) {
    return std::ranges::find(activePlayersSlotIndices, token->PlayerSlotIndex) != activePlayersSlotIndices.end();
  });

  // The kinds take turns, one tile each, until no kind can place another.
  DynamicTileList placed;
  // Returns false once a rule is finished, which removes it from the rounds below. The counts are
  // kept up to date here because onBoard is filled only once, before the first round.
  const auto placeOne = [&](FunctionalTilesRule& rule) {
    const auto kind = static_cast<size_t>(rule.FunctionalType());
    if (kind >= remaining.size()) return false;
    const auto tile =
        rule.GetNextFunctionalTile(activePlayersSlotIndices, activeTokens, busyTiles, placed, onBoard[kind], remaining[kind], initial);
    if (!tile) return false;
    placed.push_back(rule.CreateFunctionalTileData(*tile));
    busyTiles.push_back(tile);
    onBoard[kind]++;
    // The initial layout does not use up the allowance. The list is a local copy, so the room's
    // own numbers stay as they are in either case.
    if (!initial && remaining[kind] > 0) remaining[kind]--;
    return true;
  };
  // Works on a copy of the list, so dropping a rule here leaves the member untouched for the next
  // call. If A can place two tiles and B one, the order is A, B, A. B drops out in the second
  // round and A in the third, which ends the loop.
  for (DataList<FunctionalTilesRule> rules = FunctionalTilesRules; !rules.empty();)
    std::erase_if(rules, [&](const auto& rule) { return !placeOne(*rule); });
  return placed;
}

Steps GameStepGenerator::GenerateDynamicTileAddSteps(const DynamicTileList& usedDynamicTiles,
                                                     const std::vector<std::shared_ptr<BaseTileData>>& blockedTiles) {
  return GetDynamicTileAddSteps(usedDynamicTiles, blockedTiles, networkGameRoomState->GetRemainingDynamicTiles());
}

Steps GameStepGenerator::GetDynamicTileAddSteps(const DynamicTileList& usedDynamicTiles,
                                                const std::vector<std::shared_ptr<BaseTileData>>& blockedTiles,
                                                std::vector<int> remaining) {
  // The room still lists the used tiles, although their places are free now.
  std::vector<std::shared_ptr<BaseTileData>> busyTiles = networkGameRoomState->GetAllBusyTiles();
  // If the room lists places 5, 9 and 12, the tile on 9 was used and 14 is blocked, then 5, 12 and
  // 14 are busy and a new tile may appear on 9 again.
  std::erase_if(busyTiles, [&](const auto& tile) {
    return std::ranges::any_of(usedDynamicTiles, [&](const auto& used) { return used->IsSamePlace(*tile); });
  });
  busyTiles.insert(busyTiles.end(), blockedTiles.begin(), blockedTiles.end());

  Steps steps;
  for (const auto& tile : LayFunctionalTiles(networkGameRoomState->GetActivePlayersSlotsIndices(), networkGameRoomState->GetAllTokens(),
                                             busyTiles, std::move(remaining), false)) {
    // Numbers are drawn in placement order, so the ids follow the order of the returned steps.
    const int64_t number = roomActionsHandler->GenerateNextStepId();
    // The two reward kinds carry an extra field that the plain step has no room for, so they are
    // told apart by their data class before the general case.
    if (const auto* reward = dynamic_cast<const BoardRewardData*>(tile.get())) {
      steps.push_back(
          std::make_shared<BoardRewardAddStep>(number, tile->PositionId, tile->TileType, tile->Type, tile->Value, reward->RewardType));
    } else if (const auto* item = dynamic_cast<const LeaderboardRewardTileData*>(tile.get())) {
      steps.push_back(std::make_shared<LeaderboardRewardAddStep>(number, tile->PositionId, tile->TileType, tile->Type, tile->Value,
                                                                 item->ObjectiveType));
    } else {
      steps.push_back(std::make_shared<DynamicTileAddStep>(number, tile->PositionId, tile->TileType, tile->Type, tile->Value));
    }
  }
  return steps;
}

// Neither limits nor busy places are checked here. An entry whose kind has no rule in this match
// is skipped, so the result can be shorter than the script.
GameStepGenerator::DynamicTileList GameStepGenerator::GenerateTutorialFunctionalTiles(
    const DataList<TutorialFunctionalTileData>& scripted) {
  DynamicTileList tiles;
  for (const auto& script : scripted) {
    const auto rule =
        std::ranges::find_if(FunctionalTilesRules, [&](const auto& kind) { return kind->FunctionalType() == script->functionalType; });
    if (rule == FunctionalTilesRules.end()) continue;
    // Board rewards need the reward type from the script, which the general creation call does not
    // accept.
    if (auto* rewards = dynamic_cast<BoardRewardRule*>(rule->get())) {
      tiles.push_back(rewards->CreateFunctionalTileData(script->positionId, script->tileType, script->rewardType));
    } else {
      tiles.push_back((*rule)->CreateFunctionalTileData(script->positionId, script->tileType));
    }
  }
  return tiles;
}

}  // namespace ludo
