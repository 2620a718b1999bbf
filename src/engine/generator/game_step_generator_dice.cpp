/*
 * Rolls a dice value whose chances follow the state of the match. Values that are not excluded
 * start with equal weights. Each tile that a value lets one of the roller's tokens reach then
 * changes its weight and sets flags on it. Changes to the whole set follow for the first action,
 * for training matches and for rubber banding, and they read those flags, so the order of the
 * passes matters. Finally one value is drawn by weight. A simpler path ignores the match and picks
 * at random from the values left after exclusion.
 */
#include <algorithm>

#include "data/data_manager.h"
#include "data/enums/match.h"
#include "data/enums/tiles.h"
#include "data/records/config_data.h"
#include "engine/generator/board_outlook.h"
#include "engine/generator/game_step_generator.h"
#include "platform/base/errors.h"
#include "platform/base/random.h"
#include "services/util/util.h"

namespace ludo {

// What the weights of the dice depend on: how far the match has come, and who rolls.
struct GameStepGenerator::MatchPhase {
  GameplayEnjoymentConfig tuning;
  // A factor of 1 is neutral, so entering the home changes nothing unless the training
  // configuration sets another weight.
  float homeEntryWeight = 1;
  bool isBot = false, isTraining = false, isTieBreaker = false, isDebut = false;
};

// The draw gives a zero-based index, so index 5 becomes a six, and a negative index leads to a
// plain random roll. The rubber banding type is an output that the weight calculation sets anew
// for each roll.
int GameStepGenerator::CalculateAlteredDice(int actionNumber, int diceRollNumber, ERubberBandingType& rubberBandingType,
                                            const std::vector<int>& exceptNumbers) {
  const DiceWeights weights = CalculateDiceWeights(actionNumber, diceRollNumber, rubberBandingType, exceptNumbers);
  std::array<float, 6> chances{};
  std::ranges::transform(weights, chances.begin(), &AlteredDiceWeight::Weight);
  const int drawn = Util::CalculatePossibilityByWeight(chances);
  return drawn < 0 ? GetRandomDiceValue() : drawn + 1;
}

// Excluding 2 and 5 leaves 1, 3, 4 and 6 to pick from. If all six values are excluded,
// ChooseRandomValue gets an empty list and throws.
int GameStepGenerator::GetRandomDiceValue(const std::vector<int>& exceptNumbers) {
  std::vector<int> values{1, 2, 3, 4, 5, 6};
  std::erase_if(values, [&](int value) { return std::ranges::find(exceptNumbers, value) != exceptNumbers.end(); });
  return ChooseRandomValue(values);
}

int GameStepGenerator::ChooseRandomValue(const std::vector<int>& values) {
  if (values.empty()) throw ArgumentError("There is no value to choose from");
  return Random::Pick(values);
}

// Collected once per calculation, so that the loop over dice values and tokens need not ask the
// providers again. A seat that cannot be found counts as not being a bot.
GameStepGenerator::MatchPhase GameStepGenerator::PhaseOf(int slot) {
  const auto seat = playerStateProvider->GetPlayerStatic(slot);
  const ConfigData& config = *DataManager::Instance()->configData;
  MatchPhase phase;
  if (config.gameplayEnjoymentConfig) {
    phase.tuning = *config.gameplayEnjoymentConfig;
  } else {  // without a configuration, these factors change nothing
    phase.tuning.TieBreakerBenefitMultiplier = phase.tuning.TieBreakerHighDiceMultiplier = phase.tuning.MatchDebutBenefitMultiplier =
        phase.tuning.MatchDebutHighDiceMultiplier = phase.tuning.SixesDeficiencyMultiplier = 1;
  }
  phase.isBot = seat && seat->IsBot;
  phase.isTraining = gameInfoProvider->IsTrainingMatch();
  const int round = networkGameRoomState->GetGameRound();
  // Both round limits are inclusive. With a debut end of 2 and a tie-breaker start of 8, rounds up
  // to 2 are debut, rounds from 8 on are tie-breaker and rounds 3 to 7 are neither. Limits that
  // overlap set both flags. A training match without its own configuration uses the general
  // limits.
  if (phase.isTraining && config.trainingMatchesConfig) {
    phase.homeEntryWeight = config.trainingMatchesConfig->TrainingMatchesHomeEntryDiceWeight;
    phase.isTieBreaker = round >= config.trainingMatchesConfig->TrainingMatchesTieBreakerStartRound;
    phase.isDebut = round <= config.trainingMatchesConfig->TrainingMatchesDebutEndRound;
  } else {
    phase.isTieBreaker = round >= phase.tuning.TieBreakerStartRoundCount;
    phase.isDebut = round <= phase.tuning.MatchDebutLastRoundCount;
  }
  return phase;
}

GameStepGenerator::DiceWeights GameStepGenerator::CalculateDiceWeights(int actionNumber, int diceRollNumber,
                                                                       ERubberBandingType& rubberBandingType,
                                                                       const std::vector<int>& exceptNumbers) {
  DiceWeights weights;
  // Six equal shares of 100. An excluded value keeps the default weight of its struct.
  for (int value = 1; value <= 6; value++)
    if (std::ranges::find(exceptNumbers, value) == exceptNumbers.end()) weights[static_cast<size_t>(value) - 1].Weight = 16.666666F;
  const float baseWeight = weights[0].Weight;

  const int slot = GetTurnHolder()->PlayerSlotIndex;
  const MatchPhase phase = PhaseOf(slot);
  const TokenList tokens = playerStateProvider->GetPlayerTokens(slot);
  BoardOutlook board = LookAtBoard();
  // The last place belongs to the value being weighed, the places before it to dice already rolled
  // but not spent. With an unused 3 and the candidate 4 the list is {3, 4}, so a landing that
  // needs both dice is credited to the 4.
  std::vector<int> dice = GetUnusedDiceValues();
  dice.push_back(0);
  for (int value = 1; value <= 6; value++) {
    AlteredDiceWeight& weight = weights[static_cast<size_t>(value) - 1];
    dice.back() = value;
    for (const auto& token : tokens) {
      for (const auto& tile : GetLandingTiles(*token, dice)) ApplyCombinationDiceWeightChanges(weight, *token, *tile, phase, board);
      // A single six only brings the token out of the yard.
      if (token->TileType == ETokenHolderType::Yard && dice.size() == 1 && value == 6)
        if (const auto& start = TokenPathDeterminationRule->GetPlayerStartTile(slot))
          ApplyCombinationDiceWeightChanges(weight, *token, *start, phase, board);
    }
  }

  // The training changes overwrite some weights outright, so they come after the high dice
  // multipliers, which would otherwise scale those fixed values.
  if (actionNumber == 1) ApplyHighDiceWeightChanges(weights, tokens, phase);
  if (phase.isTraining) ApplyTrainingChanges(weights, phase, baseWeight);
  ApplyRubberBandingChanges(weights, slot, diceRollNumber, rubberBandingType);
  return weights;
}

// The dice come by value because a token in the yard uses up one six here, while the caller keeps
// working with its own list. With {6, 4} such a token enters at the start tile and moves on from
// there with the 4. Without a six it has no landing.
std::vector<std::shared_ptr<TileData>> GameStepGenerator::GetLandingTiles(const TokenData& token, std::vector<int> diceValues) {
  const BaseTileData* from = &token;
  if (token.TileType == ETokenHolderType::Yard) {
    const auto six = std::ranges::find(diceValues, 6);
    if (six == diceValues.end()) return {};
    diceValues.erase(six);
    from = TokenPathDeterminationRule->GetPlayerStartTile(token.PlayerSlotIndex).get();
    if (!from) return {};
  }
  std::vector<std::shared_ptr<TileData>> landings;
  for (int sum : GetDiceSums(diceValues)) {
    const TileSpan path = TokenPathDeterminationRule->GetMovePath(token.PlayerSlotIndex, from->PositionId, from->TileType, sum);
    // A shorter path means that the dice lead beyond the home.
    if (sum > 0 && path.size() == static_cast<size_t>(sum)) landings.push_back(path.back());
  }
  return landings;
}

// Runs many times for the same dice value, once per token and landing tile. The flags only ever
// switch on, and the "Applied" flags make each multiplier count once: with a factor of 2, a weight
// of 16 becomes 32 even if three tokens qualify.
void GameStepGenerator::ApplyCombinationDiceWeightChanges(AlteredDiceWeight& weight, const TokenData& token, const TileData& tile,
                                                          const MatchPhase& phase, BoardOutlook& board) {
  const TokenData* captured = board.CheckCaptureToken(&tile);
  const DynamicTileData* dynamicTile = board.GetDynamicTileFromTile(&tile);
  const bool isSafeOrStack = tile.IsSafe || board.CanFormStack(&tile);
  weight.CanCapture |= captured != nullptr;
  weight.CanReachFunctionalTile |=
      dynamicTile && dynamicTile->Type != BoardTileActionType::None && dynamicTile->Type != BoardTileActionType::BoardReward;
  weight.CanBotBeAheadRealPlayer |= phase.isBot && board.CanBotBeAheadRealPlayer(token.PlayerSlotIndex, &tile);
  weight.CanEnterHome |= tile.TileType == ETokenHolderType::Home;
  // A token that leaves the yard does not count here, although its safe landing does earn the
  // debut benefit below, which tests isSafeOrStack directly.
  weight.SafeOrStackOnBoard |= isSafeOrStack && token.TileType != ETokenHolderType::Yard;

  if (phase.isTieBreaker && !weight.TieBreakerBenefitApplied) {
    const bool entersHome = weight.CanEnterHome && !weight.HomeEnterBenefitApplied;
    if (entersHome || weight.CanCapture || weight.SafeOrStackOnBoard) {
      weight.HomeEnterBenefitApplied |= entersHome;
      weight.TieBreakerCaptureApplied = weight.CanCapture;
      weight.TieBreakerBenefitApplied = true;
      weight.Weight *= phase.tuning.TieBreakerBenefitMultiplier;
    }
  }
  if (phase.isDebut && !weight.MatchDebutBenefitApplied && (dynamicTile || isSafeOrStack)) {
    weight.MatchDebutBenefitApplied = true;
    weight.Weight *= phase.tuning.MatchDebutBenefitMultiplier;
  }
  // Each opponent changes the weight of a dice value once, however many of their tokens it could
  // capture. The slot is recorded even if the seat is not found, and the training changes later
  // look at this list.
  if (phase.isBot && captured && std::ranges::find(weight.ConsideredPlayers, captured->PlayerSlotIndex) == weight.ConsideredPlayers.end()) {
    weight.ConsideredPlayers.push_back(captured->PlayerSlotIndex);
    if (const auto victim = playerStateProvider->GetPlayerStatic(captured->PlayerSlotIndex))
      weight.Weight *= victim->GetBotDiceWeightModifier();
  }
  // Shares its flag with the tie-breaker benefit: a home entry already rewarded there is not
  // multiplied a second time here.
  if (phase.isTraining && weight.CanEnterHome && !weight.HomeEnterBenefitApplied) {
    weight.HomeEnterBenefitApplied = true;
    weight.Weight *= phase.homeEntryWeight;
  }
}

// Called only for the first action of a turn.
void GameStepGenerator::ApplyHighDiceWeightChanges(DiceWeights& weights, const TokenList& tokens, const MatchPhase& phase) {
  // The index starts at 3, so a debut without any benefit raises the values 4, 5 and 6. If some
  // value did get the debut benefit, the tie-breaker branch is still tried, and it raises only the
  // six.
  if (phase.isDebut && std::ranges::none_of(weights, &AlteredDiceWeight::MatchDebutBenefitApplied)) {
    for (size_t i = weights.size() / 2; i < weights.size(); i++) weights[i].Weight *= phase.tuning.MatchDebutHighDiceMultiplier;
  } else if (phase.isTieBreaker && std::ranges::none_of(weights, &AlteredDiceWeight::TieBreakerBenefitApplied)) {
    weights[5].Weight *= phase.tuning.TieBreakerHighDiceMultiplier;
  }
  // Comes on top of the changes above, so a six can be multiplied twice. An empty token list
  // passes this test too.
  if (std::ranges::all_of(
          tokens, [](const auto& token) { return token->TileType == ETokenHolderType::Home || token->TileType == ETokenHolderType::Yard; }))
    weights[5].Weight *= phase.tuning.SixesDeficiencyMultiplier;
}

void GameStepGenerator::ApplyTrainingChanges(DiceWeights& weights, const MatchPhase& phase, float baseWeight) {
  if (!phase.isBot) {
    // New players are spared the penalty for the third six.
    if (LeftSixDiceBeforePenalty() <= 1) weights[5].Weight = 0;
    return;
  }
  // Replaces the weight instead of scaling it, so all multipliers collected so far are dropped.
  // With a reduced value of 0.5 and a base weight of 16, the result is 8.
  if (const auto& bots = DataManager::Instance()->configData->botDiceWeightModifierConfig) {
    for (AlteredDiceWeight& weight : weights)
      if (weight.TieBreakerCaptureApplied || !weight.ConsideredPlayers.empty()) weight.Weight = bots->ReducedValue * baseWeight;
  }
  // In the very first match bots walk into the player's reach whenever they can.
  if (IsPlayersFirstMatch() && std::ranges::any_of(weights, &AlteredDiceWeight::CanBotBeAheadRealPlayer)) {
    // Runs only if at least one value brings a bot ahead of a player. Without that condition every
    // weight would become 0 and nothing would be left to draw.
    for (AlteredDiceWeight& weight : weights)
      if (!weight.CanBotBeAheadRealPlayer) weight.Weight = 0;
  }
}

}  // namespace ludo
