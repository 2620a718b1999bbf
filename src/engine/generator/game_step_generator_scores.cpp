/*
 * Decides whether the dice should help a player who is behind or hold back one who leads, and
 * changes the dice weights accordingly. The score of a seat is the sum of its tokens' path scores
 * plus bonuses, and the roller's score is compared with the best opponent's. Several gates come
 * first: round and capture limits, the kind of match, the number of the roll and how near the end
 * is. Only then are weights raised by a fixed bonus or multiplied by a penalty.
 */
#include <algorithm>
#include <numeric>

#include "data/data_manager.h"
#include "data/enums/match.h"
#include "data/enums/rules.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "data/records/match_start.h"
#include "engine/generator/game_step_generator.h"
#include "engine/rules/token_path_determination_rule.h"

namespace ludo {

// Looked up by player mode and game mode of the current match. The callers handle a null result,
// which they turn into a limit of 0.
static std::shared_ptr<RubberBandingConfig> GetDeactivation() {
  return DataManager::Instance()->GetRubberBandingConfig(GameData::Match().playerMode, GameData::Match().GameModeId());
}

// The static default object gives the returned reference a valid target when the configuration has
// no such section.
static const BotDiceWeightModifierConfig& GetTuning() {
  static const BotDiceWeightModifierConfig none;
  const auto& tuning = DataManager::Instance()->configData->botDiceWeightModifierConfig;
  return tuning ? *tuning : none;
}

bool GameStepGenerator::IsOneTokenVictory() const { return Setup->earlyVictoryType == EarlyVictoryRuleType::OneToken; }

bool GameStepGenerator::HasTokenInFinishColumn(int playerSlotIndex) {
  return std::ranges::any_of(playerStateProvider->GetPlayerTokens(playerSlotIndex),
                             [](const auto& token) { return token->TileType == ETokenHolderType::Finish; });
}

// Path scores of 10, 20, 0 and 5 give 35, and an open home with a bonus of 15 would raise this to
// 50. The home bonus applies only in matches with blockers, the finish column bonus only where one
// token wins.
int GameStepGenerator::GetPlayerScore(int playerSlotIndex) {
  const std::vector<int> way =
      TokenPathDeterminationRule->GetTokensPathScores(playerSlotIndex, playerStateProvider->GetPlayerTokens(playerSlotIndex));
  int score = std::accumulate(way.begin(), way.end(), 0);
  const auto seat = playerStateProvider->GetPlayerDynamic(playerSlotIndex);
  if (Setup->hasBlockers && seat && seat->IsHomeOpen) score += GetTuning().RubberBandingOpenHomeBonusScore;
  if (IsOneTokenVictory() && HasTokenInFinishColumn(playerSlotIndex)) score += GetTuning().RubberBandingFinishColumnBonusScore;
  return score;
}

// With 30 points for the given seat and 50 and 40 for the others, the results are 30 and 50. A
// seat that is not among the active ones gets 0, and so does the opponents' maximum if nobody else
// is active.
void GameStepGenerator::GetScores(int playerSlotIndex, int& playerScore, int& opponentsMaxScore) {
  playerScore = opponentsMaxScore = 0;
  for (int slot : networkGameRoomState->GetActivePlayersSlotsIndices()) {
    if (slot == playerSlotIndex) {
      playerScore = GetPlayerScore(slot);
    } else {
      opponentsMaxScore = std::max(opponentsMaxScore, GetPlayerScore(slot));
    }
  }
}

int GameStepGenerator::GetRubberBandingDisableRoundNumber() {
  const auto deactivation = GetDeactivation();
  return deactivation ? deactivation->deactivationTurnNumber : 0;
}

int GameStepGenerator::GetRubberBandingDisableCaptureNumber() {
  const auto deactivation = GetDeactivation();
  return deactivation ? deactivation->deactivationCaptureNumber : 0;
}

// The two limits read 0 in opposite ways. A round limit of 0 is already reached in round 0, so a
// missing configuration switches rubber banding off, while a capture limit of 0 means that
// captures do not matter.
bool GameStepGenerator::CanRubberBandingBeActivated() {
  if (networkGameRoomState->GetGameRound() >= GetRubberBandingDisableRoundNumber()) return false;
  const int captures = GetRubberBandingDisableCaptureNumber();
  if (captures != 0 && networkGameRoomState->GetGameCaptureCount() >= captures) return false;
  if (gameInfoProvider->IsTutorialMatch()) return false;
  return !IsOneTokenVictory() || std::ranges::count_if(networkGameRoomState->GetActivePlayersSlotsIndices(), [&](int slot) {
                                   return HasTokenInFinishColumn(slot);
                                 }) < RubberBandingDisableFinishColumnReachedPlayersCount;
}

// In training matches bots get no help from the dice, whereas human players do.
bool GameStepGenerator::RubberBandingLogicActive(int playerSlotIndex) {
  if (gameInfoProvider->IsTrainingMatch()) {
    const auto seat = playerStateProvider->GetPlayerStatic(playerSlotIndex);
    if (seat && seat->IsBot) return false;
  }
  return CanRubberBandingBeActivated();
}

// The penalty for leading is left out of a player's first training match.
bool GameStepGenerator::ReverseRubberBandingLogicActive(int /*playerSlotIndex*/) {
  if (gameInfoProvider->IsTrainingMatch() && IsPlayersFirstMatch()) return false;
  return CanRubberBandingBeActivated();
}

bool GameStepGenerator::ShouldRubberBandingBeUsed(int playerSlotIndex, int diceRollNumber, int playerScore, int opponentsMaxScore) {
  if (IsOneTokenVictory() && HasTokenInFinishColumn(playerSlotIndex)) return false;
  return diceRollNumber <= GetTuning().RubberBandingDiceThrowNumber &&
         CheckRubberBandingEnabledForPlayer(playerSlotIndex, playerScore, opponentsMaxScore);
}

bool GameStepGenerator::ShouldReverseRubberBandingBeUsed(int playerSlotIndex, int diceRollNumber, int playerScore, int opponentsMaxScore) {
  return diceRollNumber <= GetTuning().RubberBandingDiceThrowNumber &&
         CheckReverseRubberBandingEnabledForPlayer(playerSlotIndex, playerScore, opponentsMaxScore);
}

// Two thresholds keep the help from flickering. With 30 to enable and 10 to disable, a gap of 31
// starts it, it continues down to a gap of 10, and 9 ends it. A gap of exactly 30 does not start
// it.
bool GameStepGenerator::CheckRubberBandingEnabledForPlayer(int playerSlotIndex, int playerScore, int opponentsMaxScore) {
  const auto gap = static_cast<float>(opponentsMaxScore - playerScore);
  if (gap > GetTuning().RubberBandingEnableScoreDifference) return true;
  // A seat that the dice already help keeps this help until it has caught up further.
  const auto seat = playerStateProvider->GetPlayerDynamic(playerSlotIndex);
  return seat && seat->RubberBandingActive && gap >= GetTuning().RubberBandingDisableScoreDifference;
}

// A tie counts as leading, so the penalty can apply at equal scores.
bool GameStepGenerator::CheckReverseRubberBandingEnabledForPlayer(int /*playerSlotIndex*/, int playerScore, int opponentsMaxScore) {
  return opponentsMaxScore <= playerScore && networkGameRoomState->IsRubberBandingEnabled();
}

// Must be the last change of the weights, because it can make a six possible again that an earlier change has ruled out.
void GameStepGenerator::ApplyRubberBandingChanges(DiceWeights& weights, int turnHolderSlotIndex, int diceRollNumber,
                                                  ERubberBandingType& rubberBandingType) {
  rubberBandingType = ERubberBandingType::Off;
  if (!CanRubberBandingBeActivated()) return;
  int playerScore = 0, opponentsMaxScore = 0;
  GetScores(turnHolderSlotIndex, playerScore, opponentsMaxScore);
  const BotDiceWeightModifierConfig& tuning = GetTuning();
  AlteredDiceWeight& six = weights[5];
  if (RubberBandingLogicActive(turnHolderSlotIndex) &&
      ShouldRubberBandingBeUsed(turnHolderSlotIndex, diceRollNumber, playerScore, opponentsMaxScore)) {
    rubberBandingType = ERubberBandingType::Positive;
    for (AlteredDiceWeight& weight : weights)
      if (&weight == &six || weight.CanCapture || weight.CanReachFunctionalTile) weight.Weight += tuning.RubberBandingBonusWeight;
  }
  // With positive score thresholds this cannot follow the help above, because it needs a gap of
  // zero or less. If both did apply, the reported type would be Negative.
  if (ReverseRubberBandingLogicActive(turnHolderSlotIndex) &&
      ShouldReverseRubberBandingBeUsed(turnHolderSlotIndex, diceRollNumber, playerScore, opponentsMaxScore)) {
    rubberBandingType = ERubberBandingType::Negative;
    for (AlteredDiceWeight& weight : weights) {
      // Home entry is tested first, so its coefficient replaces the general one. With coefficients
      // of 0.5 and 0.8, a weight of 20 that both enters home and captures becomes 10, not 8.
      if (weight.CanEnterHome) {
        weight.Weight *= tuning.ReverseRubberBandingHomeEnterPenaltyCoef;
      } else if (&weight == &six || weight.CanCapture || weight.CanReachFunctionalTile || weight.SafeOrStackOnBoard) {
        weight.Weight *= tuning.ReverseRubberBandingPenaltyCoef;
      }
    }
  }
}

}  // namespace ludo
