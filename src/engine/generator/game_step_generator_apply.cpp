/*
 * Writes finished steps into the room's records and publishes each change, so that the next steps
 * can be made from the new state. Steps are applied strictly in list order, since a throw adds the
 * dice that a later move spends, and a move or capture changes the tokens that later steps read.
 * Throws, arrivals at home, captures and silver dice tiles also add rolls that the turn holder is
 * owed. Moves and captures work out the rubber banding flag of the seats they touch.
 */
#include <algorithm>

#include "data/enums/match.h"
#include "data/enums/tiles.h"
#include "engine/generator/game_step_generator.h"
#include "engine/rules/match_rules.h"
#include "engine/rules/token_path_determination_rule.h"
#include "services/util/util.h"

namespace ludo {

// Publishing a change replaces records of the room, above all the turn holder. So the functions below fetch their records again after each
// publication.
void GameStepGenerator::ApplySteps(const Steps& steps) {
  for (const auto& step : steps) {
    if (const auto* diceThrow = dynamic_cast<const DiceThrowStep*>(step.get())) {
      ApplyDiceThrow(*diceThrow);
    } else if (const auto* move = dynamic_cast<const TokenMoveStep*>(step.get())) {
      ApplyTokenMove(*move);
    } else if (const auto* capture = dynamic_cast<const TokenCaptureStep*>(step.get())) {
      ApplyTokenCapture(*capture);
    } else if (const auto* use = dynamic_cast<const DynamicTileUseStep*>(step.get())) {
      ApplyDynamicTileUse(*use);
    } else if (const auto* add = dynamic_cast<const DynamicTileAddStep*>(step.get())) {
      ApplyDynamicTileAdd(*add);
    } else if (dynamic_cast<const TurnEndStep*>(step.get())) {
      GetTurnHolder()->TurnEnded = true;
      roomActionsHandler->UpdateTurnHolder();
    }
  }
}

void GameStepGenerator::AddOwedRoll(ERollType rollType) {
  GetTurnHolder()->DiceRolls.push_back(std::make_shared<DiceData>(DiceType::Default, rollType));
  roomActionsHandler->UpdateTurnHolder();
}

void GameStepGenerator::ApplyDiceThrow(const DiceThrowStep& step) {
  const auto turnHolder = GetTurnHolder();
  // A rerolled throw replaces the last one. If that one was all sixes it raised the count, so one
  // is taken back here; otherwise it left the count at 0, and the guard keeps it from going
  // negative.
  if (step.Rerolled && turnHolder->SixDiceCount > 0) turnHolder->SixDiceCount--;
  bool hasBonus = false;
  // Several dice thrown together count once, and only if all of them show 6: 6 and 6 add one, 6
  // and 3 set the count back to 0.
  if (std::ranges::all_of(step.Values, [](int value) { return value == 6; })) {
    turnHolder->SixDiceCount++;
    hasBonus = !CheckDicePenalty();
  } else {
    turnHolder->SixDiceCount = 0;
  }
  auto& owed = turnHolder->DiceRolls;
  if (!step.Rerolled) {
    // One owed roll of this die type is used up, but not by a reroll. The bonus is pushed only
    // afterwards, so it can't be the one erased here.
    const auto thrown = std::ranges::find_if(owed, [&](const auto& roll) { return roll->Type == step.Type; });
    if (thrown != owed.end()) owed.erase(thrown);
  }
  if (hasBonus) owed.push_back(std::make_shared<DiceData>(DiceType::Default, ERollType::After6));

  auto& unused = turnHolder->UnusedDices;
  // The last throw's dice were appended at the end, so a reroll cuts that many from the tail:
  // unused 4, 6 after a throw of 6 becomes 4. The minimum stops the unsigned size from wrapping
  // when fewer dice are left.
  if (step.Rerolled) unused.resize(unused.size() - std::min(unused.size(), turnHolder->LastRolledDice.size()));
  turnHolder->LastRolledDice.clear();
  for (int value : step.Values)
    turnHolder->LastRolledDice.push_back(std::make_shared<DiceResultData>(step.Type, value, ERollType::NewRoll));
  unused.insert(unused.end(), turnHolder->LastRolledDice.begin(), turnHolder->LastRolledDice.end());
  // Published once at the end, because `owed` and `unused` refer into the record that publishing
  // replaces.
  roomActionsHandler->UpdateTurnHolder();
}

int GameStepGenerator::LeftSixDiceBeforePenalty() { return Util::SixDiceMaxCount - GetTurnHolder()->SixDiceCount; }

bool GameStepGenerator::CheckDicePenalty() {
  return LeftSixDiceBeforePenalty() <= 0 && HasSixesPenalty(gameInfoProvider->IsTutorialMatch());
}

void GameStepGenerator::ApplyTokenMove(const TokenMoveStep& step) {
  if (const auto token = playerStateProvider->GetPlayerToken(step.PlayerSlotIndex, step.TokenId)) {
    token->PositionId = step.ResultPositionId;
    token->TileType = step.ResultTileType;
    roomActionsHandler->UpdateTokens();
  }
  // Scores must see the token's new position, so this follows the change above.
  ApplyRubberBanding(step.PlayerSlotIndex);
  // Only normal moves pay with a die, and they pay one: after a move of 6 with 6, 6 unused, one 6
  // stays.
  if (step.MoveType == ETokenMoveType::Normal && step.UsedDiceValue != 0) {
    auto& unused = GetTurnHolder()->UnusedDices;
    const auto spent = std::ranges::find_if(unused, [&](const auto& die) { return die->Value == step.UsedDiceValue; });
    if (spent != unused.end()) unused.erase(spent);
    roomActionsHandler->UpdateTurnHolder();
  }
  const auto& home = TokenPathDeterminationRule->GetPlayerHomeTile(step.PlayerSlotIndex);
  if (step.MoveType != ETokenMoveType::Straight && home && home->PositionId == step.ResultPositionId &&
      home->TileType == step.ResultTileType)
    AddOwedRoll(ERollType::AfterHome);
}

void GameStepGenerator::ApplyTokenCapture(const TokenCaptureStep& step) {
  // The slot is looked up before the token moves. Without a free slot or a token nothing moves,
  // but the capturer still gets its credit and its roll.
  const auto yardSlot =
      TokenPathDeterminationRule->GetFirstFreeYardSlot(step.TargetPlayerSlotIndex, GetBusyYardSlots(step.TargetPlayerSlotIndex));
  const auto captured = playerStateProvider->GetPlayerToken(step.TargetPlayerSlotIndex, step.TargetTokenId);
  if (captured && yardSlot) {
    captured->PositionId = yardSlot->PositionId;
    captured->TileType = yardSlot->TileType;
    roomActionsHandler->UpdateTokens();
  }
  ApplyRubberBanding(step.TargetPlayerSlotIndex);
  if (const auto capturer = playerStateProvider->GetPlayerDynamic(step.PlayerSlotIndex)) {
    capturer->IsHomeOpen = true;
    capturer->CaptureCount++;
  }
  // This call also publishes the capturer's two fields set above, so it must come after them.
  ApplyRubberBanding(step.PlayerSlotIndex);
  AddOwedRoll(ERollType::AfterCapture);
}

void GameStepGenerator::ApplyDynamicTileUse(const DynamicTileUseStep& step) {
  DynamicTileList tiles = networkGameRoomState->GetAllDynamicTiles();
  const auto used =
      std::ranges::find_if(tiles, [&](const auto& tile) { return tile->PositionId == step.PositionId && tile->TileType == step.TileType; });
  if (used != tiles.end()) {
    tiles.erase(used);
    roomActionsHandler->UpdateDynamicTiles(std::move(tiles));
  }
  if (step.Type == BoardTileActionType::SilverDice) AddOwedRoll(ERollType::SilverDice);
}

void GameStepGenerator::ApplyDynamicTileAdd(const DynamicTileAddStep& step) {
  DynamicTileList tiles = networkGameRoomState->GetAllDynamicTiles();
  // The derived kinds are tested first, because a plain tile record would lose their extra field.
  if (const auto* reward = dynamic_cast<const BoardRewardAddStep*>(&step)) {
    tiles.push_back(std::make_shared<BoardRewardData>(step.PositionId, step.TileType, step.Type, step.Value, reward->RewardType));
  } else if (const auto* item = dynamic_cast<const LeaderboardRewardAddStep*>(&step)) {
    tiles.push_back(
        std::make_shared<LeaderboardRewardTileData>(step.PositionId, step.TileType, step.Type, step.Value, item->ObjectiveType));
  } else {
    tiles.push_back(std::make_shared<DynamicTileData>(step.PositionId, step.TileType, step.Type, step.Value));
  }
  roomActionsHandler->UpdateDynamicTiles(std::move(tiles));

  std::vector<int> remaining = networkGameRoomState->GetRemainingDynamicTiles();
  // The tile kind serves as index: with 2, 0, 1 left, adding kind 0 leaves 1, 0, 1. A count at 0
  // or a kind beyond the list changes nothing.
  const auto kind = static_cast<size_t>(step.Type);
  if (kind < remaining.size() && remaining[kind] > 0) remaining[kind]--;
  roomActionsHandler->UpdateRemainingDynamicTiles(std::move(remaining));
}

void GameStepGenerator::ApplyRubberBanding(int playerSlotIndex) {
  int playerScore = 0, opponentsMaxScore = 0;
  GetScores(playerSlotIndex, playerScore, opponentsMaxScore);
  if (const auto seat = playerStateProvider->GetPlayerDynamic(playerSlotIndex))
    seat->RubberBandingActive =
        RubberBandingLogicActive(playerSlotIndex) && CheckRubberBandingEnabledForPlayer(playerSlotIndex, playerScore, opponentsMaxScore);
  roomActionsHandler->UpdatePlayerDynamic();
}

}  // namespace ludo
