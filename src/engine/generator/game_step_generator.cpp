/*
 * Turns the state of the room into steps: dice throws, token moves with all that follows from
 * them, and turn ends. `GenerateOneStep` picks the next action of the turn holder, and
 * `GenerateTurnSteps` repeats it and applies each result, so that the next action sees it. Moves
 * go through `AddMoveSteps`, which adds captures, used functional tiles and the end of the game to
 * one list. Until that list is applied, the room still shows the board before the move, and
 * several methods here depend on that. `InitRules` has to be called first, and a turn must have
 * begun.
 */
#include "engine/generator/game_step_generator.h"

#include <algorithm>

#include "data/cheat_manager.h"
#include "data/enums/match.h"
#include "data/enums/rules.h"
#include "data/enums/tiles.h"
#include "engine/generator/board_outlook.h"
#include "engine/rules/functional_tiles_rule.h"
#include "engine/rules/match_rules.h"
#include "engine/seats/seat.h"
#include "platform/base/random.h"
#include "services/error_reporting/error_reporting_service.h"

namespace ludo {

// Keeps only pointers to the providers, so they have to outlive the use of this generator.
void GameStepGenerator::InitRules(IPlayersProvider& players, IPlayerStateProvider& playerState, IGameInfoProvider& gameInfo,
                                  IRoomState& roomState, IRoomActionsHandler& roomActions, ITileInfoProvider& tileInfo,
                                  const MatchRules& rules) {
  playersProvider = &players;
  playerStateProvider = &playerState;
  gameInfoProvider = &gameInfo;
  networkGameRoomState = &roomState;
  roomActionsHandler = &roomActions;
  tileInfoProvider = &tileInfo;
  // The rules are copied before the loop, because the loop hands the new path rule to the
  // functional tiles.
  static_cast<MatchRules&>(*this) = rules;
  for (const auto& rule : FunctionalTilesRules) rule->InitRules(TokenPathDeterminationRule);
}

// Throws instead of returning null, so the callers use the result without a check.
std::shared_ptr<TurnHolderPlayerData> GameStepGenerator::GetTurnHolder() {
  auto turnHolder = networkGameRoomState->GetTurnHolder();
  if (!turnHolder) throw InvalidOperationError("No turn has begun yet");
  return turnHolder;
}

std::vector<int> GameStepGenerator::GetUnusedDiceValues() {
  std::vector<int> values;
  for (const auto& die : GetTurnHolder()->UnusedDices) values.push_back(die->Value);
  return values;
}

BoardOutlook GameStepGenerator::LookAtBoard() {
  return {*networkGameRoomState, *playerStateProvider, *TokenPathDeterminationRule, GetTurnHolder()->PlayerSlotIndex};
}

// --- rolls ---

Steps GameStepGenerator::GenerateRollDiceStep(float stepPlayDelay, int actionNumber, int diceRollNumber, int predefinedValue,
                                              bool rerolled) {
  const auto turnHolder = GetTurnHolder();
  std::optional<DiceType> thrown;
  std::vector<int> exceptNumbers;
  if (rerolled) {
    // A reroll repeats the last throw, and only while its die is unspent. It keeps the type and
    // excludes the old value: after a 4, `exceptNumbers` is {4}.
    if (turnHolder->IsLastThrowUnspent()) {
      thrown = turnHolder->UnusedDices.back()->Type;
      exceptNumbers = {turnHolder->UnusedDices.back()->Value};
    }
  } else {
    const auto isOwed = [&](DiceType type) {
      return std::ranges::any_of(turnHolder->DiceRolls, [&](const auto& roll) { return roll->Type == type; });
    };
    // A seat that is owed both types throws the golden one first.
    if (isOwed(DiceType::Golden)) {
      thrown = DiceType::Golden;
    } else if (isOwed(DiceType::Default)) {
      thrown = DiceType::Default;
    }
  }
  // Nothing is owed, or the die to reroll has been spent. Without a type no step can be built, so
  // the problem is reported and the action is given up.
  if (!thrown) {
    const std::string problem = "Default Dice Count Is Empty: [Rerolled : " + std::string(rerolled ? "True" : "False") +
                                ", TurnHolder : " + turnHolder->ToString() + "]";
    ErrorReportingService::Notify(problem);
    throw InvalidOperationError(problem);
  }

  std::vector<int> values;
  auto rubberBandingType = ERubberBandingType::Off;
  for (int i = 0; i < DiceInitializationRule->DiceCount; i++)
    values.push_back(RollDice(*thrown, actionNumber, diceRollNumber, predefinedValue, exceptNumbers, rubberBandingType));
  return {std::make_shared<DiceThrowStep>(roomActionsHandler->GenerateNextStepId(), turnHolder->PlayerSlotIndex, stepPlayDelay, *thrown,
                                          values, rerolled, rubberBandingType)};
}

// A die of another type than `Default` gives 6, whatever else is passed. For a default die, a
// positive predefined value comes before chance and is capped, so 9 becomes 6, while 0 means that
// there is none. The reset at the top matters because the caller passes the same variable for each
// die of a throw.
int GameStepGenerator::RollDice(DiceType type, int actionNumber, int diceRollNumber, int predefinedValue,
                                const std::vector<int>& exceptNumbers, ERubberBandingType& rubberBandingType) {
  rubberBandingType = ERubberBandingType::Off;
  if (type != DiceType::Default) return 6;
  if (predefinedValue > 0) return std::min(predefinedValue, 6);
  return CalculateAlteredDice(actionNumber, diceRollNumber, rubberBandingType, exceptNumbers);
}

// --- moves and what follows from them ---

Steps GameStepGenerator::GenerateTokenMoveStepForChosenToken(float stepPlayDelay, int chosenTokenId, int chosenDiceValue,
                                                             const TileData& resultTile, ETokenMoveType moveType,
                                                             ETokenMoveCause moveCause) {
  Steps steps;
  const int slot = GetTurnHolder()->PlayerSlotIndex;
  const auto& home = TokenPathDeterminationRule->GetPlayerHomeTile(slot);
  // Replaces only the target and the move type; the token, the dice value and the cause stay as
  // chosen. A seat without a home tile makes its normal move.
  if (home && IsWinForced(slot)) {
    // This is written to the seat at once, before the steps are generated, and not by a step.
    if (const auto seat = playerStateProvider->GetPlayerDynamic(slot)) seat->IsHomeOpen = true;
    roomActionsHandler->UpdatePlayerDynamic();
    AddMoveSteps(steps, stepPlayDelay, chosenTokenId, chosenDiceValue, *home, ETokenMoveType::Straight, moveCause);
  } else {
    AddMoveSteps(steps, stepPlayDelay, chosenTokenId, chosenDiceValue, resultTile, moveType, moveCause);
  }
  return steps;
}

// Whether the debugging aid is on that takes every move of this seat straight home.
bool GameStepGenerator::IsWinForced(int playerSlotIndex) {
  if (!CheatManager::Instance()->CheatsEnabled()) return false;
  const Seat* seat = playersProvider->GetPlayerBySlotIndex(playerSlotIndex);
  return seat && seat->GetPlayerWinToggleIsOn();
}

// Adds the move first and then its consequences, in this order: capture, functional tile, end of
// the game. A rocket calls this method again through `AddDynamicTileUseSteps`, so one move can
// become a chain in the same list.
void GameStepGenerator::AddMoveSteps(Steps& steps, float stepPlayDelay, int tokenId, int diceValue, const TileData& resultTile,
                                     ETokenMoveType moveType, ETokenMoveCause moveCause) {
  steps.push_back(std::make_shared<TokenMoveStep>(roomActionsHandler->GenerateNextStepId(), GetTurnHolder()->PlayerSlotIndex, stepPlayDelay,
                                                  tokenId, resultTile.PositionId, resultTile.TileType, diceValue, moveType, moveCause));
  const auto tile = TokenPathDeterminationRule->GetTileDataByPosition(resultTile.PositionId, resultTile.TileType);
  // A place that the path rule doesn't know gets the move alone, without consequences.
  if (!tile) return;
  AddCaptureSteps(steps, tokenId, *tile);
  AddDynamicTileUseSteps(steps, tokenId, *tile);
  if (tile->TileType == ETokenHolderType::Home) AddEndGameSteps(steps, tokenId);
}

void GameStepGenerator::AddCaptureSteps(Steps& steps, int tokenId, const TileData& tile) {
  // The arriving token must not be on the tile in the room yet. Otherwise `CheckCaptureToken`
  // would count two tokens there and find nothing to capture.
  const BoardOutlook board = LookAtBoard();
  const TokenData* captured = board.CheckCaptureToken(&tile);
  if (!captured) return;
  const int slot = GetTurnHolder()->PlayerSlotIndex;
  const int capturedSlot = captured->PlayerSlotIndex, capturedId = captured->Id;
  steps.push_back(std::make_shared<TokenCaptureStep>(roomActionsHandler->GenerateNextStepId(), slot, tokenId, capturedSlot, capturedId));
  const auto& home = TokenPathDeterminationRule->GetPlayerHomeTile(slot);
  // With `CaptureToHome`, the capturing token goes on to its home. This move spends no die, hence
  // the value 0. It doesn't pass through `AddMoveSteps`, so the end of the game has to be checked
  // here.
  if (!CaptureRewardRule->CaptureToHome || !home) return;
  steps.push_back(std::make_shared<TokenMoveStep>(roomActionsHandler->GenerateNextStepId(), slot, 0.F, tokenId, home->PositionId,
                                                  home->TileType, 0, ETokenMoveType::Straight, ETokenMoveCause::Capture));
  AddEndGameSteps(steps, tokenId);
}

void GameStepGenerator::AddDynamicTileUseSteps(Steps& steps, int tokenId, const TileData& tile) {
  DynamicTileList onBoard = networkGameRoomState->GetAllDynamicTiles();
  const auto found = std::ranges::find_if(onBoard, [&](const auto& dynamicTile) { return dynamicTile->IsSamePlace(tile); });
  if (found == onBoard.end()) return;
  const auto used = *found;
  // One action uses each tile only once. Otherwise a rocket that leads around the board and back to its own tile would go on for ever.
  if (std::ranges::any_of(steps, [&](const auto& step) {
        const auto* earlier = dynamic_cast<const DynamicTileUseStep*>(step.get());
        return earlier && earlier->PositionId == used->PositionId && earlier->TileType == used->TileType;
      }))
    return;
  const int slot = GetTurnHolder()->PlayerSlotIndex;
  // Has to be in the list before the rocket's move is added, because the check above looks for it
  // there. If rocket A leads to rocket B and B back to A, the list gets use A, move to B, use B,
  // move to A, and then the chain stops.
  steps.push_back(std::make_shared<DynamicTileUseStep>(roomActionsHandler->GenerateNextStepId(), used->PositionId, used->TileType,
                                                       used->Type, used->Value, slot));
  if (used->Type == BoardTileActionType::Rocket) {
    // The rocket's own value takes the place of a die, and the flight starts without delay. If the
    // value leads to no tile, the token stays where it is, but the rocket still counts as used.
    if (const auto target = TokenPathDeterminationRule->GetResultTile(slot, tile, used->Value))
      AddMoveSteps(steps, 0, tokenId, used->Value, *target, ETokenMoveType::Rocket, ETokenMoveCause::FunctionalTile);
  }
  // With other respawn types, the used tile gets no replacement here.
  if (!TileRespawnRule->CheckType(DynamicTileRespawnType::Default)) return;

  // The room doesn't know these steps yet. If a rocket has carried the token onto another functional tile, they already contain a
  // replacement for that tile. So block all places that they occupy. Otherwise a place could get two tiles, or a tile could appear under
  // the token that has just arrived.
  DynamicTileList usedTiles;
  std::vector<std::shared_ptr<BaseTileData>> blockedTiles;
  std::vector<int> remaining = networkGameRoomState->GetRemainingDynamicTiles();
  for (const auto& step : steps) {
    if (auto use = std::dynamic_pointer_cast<DynamicTileUseStep>(step)) {
      usedTiles.push_back(std::make_shared<DynamicTileData>(use->PositionId, use->TileType, use->Type, use->Value));
      blockedTiles.push_back(std::make_shared<BaseTileData>(use->PositionId, use->TileType));
    } else if (auto add = std::dynamic_pointer_cast<DynamicTileAddStep>(step)) {
      blockedTiles.push_back(std::make_shared<DynamicTileData>(add->PositionId, add->TileType, add->Type, add->Value));
      // The type serves as the index into `remaining`. Replacements that are already in the list
      // are subtracted, because the room hasn't counted them: with 2 remaining and one in the
      // list, 1 is left. The checks keep the index inside the list and the count from falling
      // below zero.
      const auto kind = static_cast<size_t>(add->Type);
      if (kind < remaining.size() && remaining[kind] > 0) remaining[kind]--;
    } else if (auto move = std::dynamic_pointer_cast<TokenMoveStep>(step)) {
      // Blocks the target of each move in the list, including stops that the token has already
      // left again.
      blockedTiles.push_back(std::make_shared<BaseTileData>(move->ResultPositionId, move->ResultTileType));
    }
  }
  for (auto& step : GetDynamicTileAddSteps(usedTiles, blockedTiles, std::move(remaining))) steps.push_back(std::move(step));
}

void GameStepGenerator::AddEndGameSteps(Steps& steps, int tokenId) {
  const int slot = GetTurnHolder()->PlayerSlotIndex;
  const TokenList tokens = playerStateProvider->GetPlayerTokens(slot);
  // The room does not yet count the token that is just arriving.
  const int tokensInHome = static_cast<int>(playerStateProvider->GetPlayerTokensInHome(slot).size()) + 1;
  // With four tokens, two of them at home and one arriving, the rule gets 4 and 3. As long as it
  // doesn't call the seat finished, nothing is added.
  if (!GameFinishRule->CheckPlayerFinished(static_cast<int>(tokens.size()), tokensInHome)) return;

  const auto slots = TokenPathDeterminationRule->GetAllFreeYardSlots(slot, GetBusyYardSlots(slot));
  auto free = slots.begin();
  // Sends the seat's other tokens on normal and finish tiles back to the yard; those in the yard
  // or at home stay. The arriving token is left out by its id, because the room still shows it at
  // its old place. Each move takes the next free slot, since the room won't show a slot as taken
  // before the steps are applied. When the slots run out, the remaining tokens stay where they
  // are.
  for (const auto& token : tokens) {
    if (token->Id == tokenId || (token->TileType != ETokenHolderType::Normal && token->TileType != ETokenHolderType::Finish)) continue;
    if (free == slots.end()) break;
    steps.push_back(std::make_shared<TokenMoveStep>(roomActionsHandler->GenerateNextStepId(), slot, 0.F, token->Id, (*free)->PositionId,
                                                    (*free)->TileType, 0, ETokenMoveType::Straight, ETokenMoveCause::Choose));
    ++free;
  }
}

std::vector<int> GameStepGenerator::GetBusyYardSlots(int playerSlotIndex) {
  std::vector<int> busy;
  for (const auto& token : playerStateProvider->GetPlayerTokensInYard(playerSlotIndex)) busy.push_back(token->PositionId);
  return busy;
}

// --- automatic play ---

Steps GameStepGenerator::GenerateOneStep(ELudoMoveType& resultType, int actionNumber, int diceRollNumber, int predefinedDiceValue,
                                         float minDelay, float maxDelay, float reactionDelay) {
  // Set before the first return, so that a turn end also reports `NoMove`.
  resultType = ELudoMoveType::NoMove;
  const auto turnHolder = GetTurnHolder();
  // With nothing to throw and nothing to spend, the turn is over.
  if (turnHolder->DiceRolls.empty() && turnHolder->UnusedDices.empty()) return {GenerateTurnEndStep(turnHolder->PlayerSlotIndex)};

  // A negative limit selects the default one. The reaction delay is a lower bound: with 3 seconds
  // and a thinking time of 1.5, the step waits 3; with -1 it has no effect on a thinking time of
  // zero or more.
  const float thinking = Random::Float(minDelay < 0 ? StepPlayMinDelay : minDelay, maxDelay < 0 ? StepPlayMaxDelay : maxDelay);
  const float delay = std::max(reactionDelay, thinking);
  resultType =
      tileInfoProvider->GetMoveType(static_cast<int>(turnHolder->DiceRolls.size()), static_cast<int>(turnHolder->UnusedDices.size()));
  switch (resultType) {
    case ELudoMoveType::TokenMove:
      return GenerateTokenMoveStep(delay);
    case ELudoMoveType::DiceRoll:
      return GenerateRollDiceStep(delay, actionNumber, diceRollNumber, predefinedDiceValue, false);
    case ELudoMoveType::NoMove:
      break;
  }
  // Dice or rolls are left, but there is no action for them. The empty list makes
  // `GenerateTurnSteps` stop.
  return {};
}

Steps GameStepGenerator::GenerateTokenMoveStep(float stepPlayDelay) {
  const int slot = GetTurnHolder()->PlayerSlotIndex;
  const PlayableTiles available = tileInfoProvider->GetAvailableTilesToPlay();
  // One tile with one dice value leaves nothing to choose, so `ChooseTokenToMove` is skipped. The
  // token goes to the last tile of its path.
  if (available.size() == 1 && available.begin()->second.size() == 1) {
    const auto& [tile, values] = *available.begin();
    const auto token = playerStateProvider->GetPlayerTokenInTile(slot, tile->PositionId, tile->TileType);
    const TileSpan path = TokenPathDeterminationRule->GetMovePath(slot, tile->PositionId, tile->TileType, values.front());
    // The only possible move needs no delay for thinking.
    if (token && !path.empty())
      return GenerateTokenMoveStepForChosenToken(0, token->Id, values.front(), *path.back(), ETokenMoveType::Normal,
                                                 ETokenMoveCause::Choose);
  } else if (!available.empty()) {
    const auto move = ChooseTokenToMove(available);
    if (move && move->Tile)
      return GenerateTokenMoveStepForChosenToken(stepPlayDelay, move->Token->Id, move->Value, *move->Tile, ETokenMoveType::Normal,
                                                 ETokenMoveCause::Choose);
  }
  // Reached when no tile can be played, when the choice gives no token with a target, or when the
  // single move has no token or no path. Dice that can't be spent therefore end the turn.
  return {GenerateTurnEndStep(slot)};
}

std::shared_ptr<AStep> GameStepGenerator::GenerateTurnEndStep(int playerSlotIndex) {
  return std::make_shared<TurnEndStep>(roomActionsHandler->GenerateNextStepId(), playerSlotIndex);
}

// The steps must have been applied before this call, because the rolls and dice that are left are
// read from the room. Returns null if the turn goes on, has already ended or included no move, and
// in a tutorial match.
std::shared_ptr<AStep> GameStepGenerator::GenerateTurnEndAfter(const Steps& applied) {
  const auto isMove = [](const auto& step) { return std::dynamic_pointer_cast<TokenMoveStep>(step) != nullptr; };
  if (gameInfoProvider->IsTutorialMatch() || std::ranges::none_of(applied, isMove)) return nullptr;
  const auto turnHolder = GetTurnHolder();
  if (turnHolder->TurnEnded || !turnHolder->DiceRolls.empty() || !turnHolder->UnusedDices.empty()) return nullptr;
  return GenerateTurnEndStep(turnHolder->PlayerSlotIndex);
}

Steps GameStepGenerator::GenerateTurnSteps() {
  Steps turn;
  // `actionNumber` counts every round, `diceRollNumber` only goes up after a throw. For throw,
  // move, throw, the actions are 1, 2, 3 and the roll numbers passed are 1, 2, 2.
  for (int actionNumber = 1, diceRollNumber = 1;; actionNumber++) {
    ELudoMoveType type;
    // 0 means no predefined dice value, and each -1 leaves the delay to the defaults.
    const Steps steps = GenerateOneStep(type, actionNumber, diceRollNumber, 0, -1, -1, -1);
    if (type == ELudoMoveType::DiceRoll) diceRollNumber++;
    // Must come before the next round, which reads the room again. Otherwise the same roll would
    // still be owed, and the loop would throw it again and again.
    ApplySteps(steps);
    turn.insert(turn.end(), steps.begin(), steps.end());
    // Also stop when no more steps come, even if no step has ended the turn. Otherwise this loop would never end.
    if (steps.empty() || std::dynamic_pointer_cast<TurnEndStep>(steps.back())) return turn;
  }
}

}  // namespace ludo
