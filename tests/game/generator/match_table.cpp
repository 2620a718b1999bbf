/*
 * Builds a complete four-seat match in memory, on which tests place tokens, hand out dice and read
 * the generated steps as text. The constructor fills the configuration, seats, states and tokens,
 * then Begin makes the rules and connects the generator to this object, and Clear puts the tokens
 * in their yards. Tests usually arrange the board next and call Turn before they ask the generator
 * for something. The generator works on the same records that the tests change, so an arrangement
 * takes effect at once.
 */
#include "game/generator/match_table.h"

#include <algorithm>

#include "data/enums/game_types.h"
#include "data/enums/match.h"
#include "data/enums/rules.h"
#include "data/enums/tiles.h"
#include "data/game_data.h"
#include "data/records/match_start.h"
#include "data/records/user_data.h"
#include "platform/base/random.h"
#include "platform/record/record_json.h"

namespace ludo {

MatchTable::MatchTable() {
  // A fixed seed makes the random draws, and so the test results, repeatable.
  Random::Seed(7);
  config.gameplayEnjoymentConfig = std::make_shared<GameplayEnjoymentConfig>();
  GameplayEnjoymentConfig& tuning = *config.gameplayEnjoymentConfig;
  // The table starts at round 10, so a start at round 1000 keeps the tie breaker off until a test
  // lowers it. Multipliers of 1 likewise leave the chances of the dice unchanged.
  tuning.TieBreakerStartRoundCount = 1000;
  tuning.TieBreakerBenefitMultiplier = tuning.TieBreakerHighDiceMultiplier = tuning.MatchDebutBenefitMultiplier =
      tuning.MatchDebutHighDiceMultiplier = tuning.SixesDeficiencyMultiplier = 1;
  config.trainingMatchesConfig = std::make_shared<TrainingMatchesConfig>();
  config.trainingMatchesConfig->TrainingMatchesTieBreakerStartRound = 1000;
  config.trainingMatchesConfig->TrainingMatchesHomeEntryDiceWeight = 1;
  config.botDiceWeightModifierConfig = std::make_shared<BotDiceWeightModifierConfig>();
  config.botDiceWeightModifierConfig->SmartBotProbabilityPercent = 100;

  auto gameMode = std::make_shared<GameModeData>();
  gameMode->id = "mode";
  // Shares the fixture's `setup` instead of copying it, so a test that edits `setup` edits this
  // mode as well.
  gameMode->GameLogicSetup = setup;
  config.gameModesData = {gameMode};
  auto playerMode = std::make_shared<PlayerModeData>();
  playerMode->id = "four";
  config.playerModesData = {playerMode};
  // These ids repeat those of the two modes made above. Keep them equal when you rename a mode.
  deactivation->playerModeId = "four";
  deactivation->gameModeId = "mode";
  config.rubberBandingConfigs = {deactivation};
  data.userData = std::make_shared<UserData>();
  auto start = std::make_shared<LudoGameStartData>();
  start->Init(EGameType::Multiplayer, setup, 4);
  start->gameMode = gameMode;
  GameData::GameStartData() = start;

  for (int slot = 0; slot < 4; slot++) {
    const bool isBot = slot > 0;
    // Slot 0 is the person with actor number 1. The bots in slots 1 to 3 get the numbers -1 to -3,
    // which is why events name slot 2 as -2.
    seats.push_back(std::make_shared<PlayerStaticData>("id", isBot ? -slot : 1, slot, "name", "", false, "", "", "", isBot, 1.F, 0));
    states.push_back(std::make_shared<PlayerDynamicData>(slot, 0, 0, true));
    // Position 0 is only provisional. Clear gives each token its own yard tile below.
    for (int id = 0; id < 4; id++) tokens.push_back(std::make_shared<TokenData>(id, slot, 0, ETokenHolderType::Yard));
  }
  // Begin has to come first, because Clear places tokens with the help of `paths`, which Begin
  // creates.
  Begin();
  Clear();
}

// Empties the board only. The turn holder, the players' states and the configuration keep what a
// test has set.
void MatchTable::Clear() {
  dynamicTiles.clear();
  for (const auto& token : tokens) Put(token->PlayerSlotIndex, token->Id, 0);
}

void MatchTable::Begin() {
  auto safeSpots = std::make_shared<SafeSpotsRule>();
  paths = std::make_shared<TokenPathDeterminationRule>();
  paths->Init({}, 4, 4, 6, *safeSpots);
  diceRule = std::make_shared<DiceInitializationRule>();
  // The number is handed over here, so a later change of twoDice has no effect on this rule until
  // Begin runs again.
  diceRule->Init(setup->twoDice ? 2 : 1);
  if (setup->dicePlayType == DicePlayType::PlayEachRoll) {
    turnRule = std::make_shared<TurnPlayEachRoll>();
  } else {
    turnRule = std::make_shared<TurnPlayAfterAllRolls>();
  }
  auto capture = std::make_shared<CaptureRewardRule>();
  capture->Init(setup->captureToHome);
  auto respawn = std::make_shared<TileRespawnRule>();
  respawn->Init(*setup);
  auto finish = std::make_shared<GameFinishRule>();
  finish->Init(setup->earlyVictoryType == EarlyVictoryRuleType::OneToken ? 1 : 0);
  auto rainbow = std::make_shared<RainbowDiceRule>();
  auto golden = std::make_shared<GoldenDiceRule>();
  auto rocket = std::make_shared<RocketTilesRule>();
  auto silver = std::make_shared<SilverDiceRule>();
  rainbow->Init(setup->rainbowDiceCount);
  golden->Init(setup->goldenDiceCount);
  rocket->Init(setup->rocketSpotsCount);
  rocket->SetMoveCountRange(3, 8);
  silver->Init(setup->silverDiceCount);
  // This one object fills all six provider roles, so the generator's questions and updates end up
  // in the fixture's own records.
  generator.InitRules(*this, *this, *this, *this, *this, *this,
                      {.Setup = setup,
                       .DiceInitializationRule = diceRule,
                       .TurnPlayRule = turnRule,
                       .GameFinishRule = finish,
                       .TokenPathDeterminationRule = paths,
                       .CaptureRewardRule = capture,
                       .TileRespawnRule = respawn,
                       .FunctionalTilesRules = {rainbow, golden, rocket, silver}});
}

// The steps serve directly as the index into the seat's path and aren't checked, so they must lie
// within it.
std::shared_ptr<TileData> MatchTable::Tile(int slot, int steps) const { return paths->GetPlayerPath(slot)[static_cast<size_t>(steps)]; }

void MatchTable::Put(int slot, int tokenId, int steps) {
  // Yard places are separate for each token, so 0 steps are looked up by token id and not on the
  // path.
  const auto tile = steps == 0 ? paths->GetPlayerTokenSlots(slot)[static_cast<size_t>(tokenId)] : Tile(slot, steps);
  const auto token = GetPlayerToken(slot, tokenId);
  token->PositionId = tile->PositionId;
  token->TileType = tile->TileType;
}

// The tile comes from the path of `way`, but the token still belongs to `slot`, for which the same
// tile usually has another number of steps. There is no case for the yard here, so `steps` should
// be at least 1.
void MatchTable::PutOnWayOf(int way, int steps, int slot, int tokenId) {
  const auto tile = Tile(way, steps);
  GetPlayerToken(slot, tokenId)->PositionId = tile->PositionId;
  GetPlayerToken(slot, tokenId)->TileType = tile->TileType;
}

// Adds a tile without looking for one already there, so a second call for the same place leaves
// two records until Clear.
void MatchTable::PutTile(int slot, int steps, BoardTileActionType type, int value) {
  const auto tile = Tile(slot, steps);
  dynamicTiles.push_back(std::make_shared<DynamicTileData>(tile->PositionId, tile->TileType, type, value));
}

// Counts on the token's own way, even if PutOnWayOf placed it by another seat's. A token 3 tiles
// from home gives 57 - 3 = 54.
int MatchTable::StepsOf(int slot, int tokenId) {
  const auto token = GetPlayerToken(slot, tokenId);
  if (token->TileType == ETokenHolderType::Yard) return 0;
  return 57 - paths->GetDistanceFromHome(slot, token->PositionId, token->TileType);
}

// Starts with a new turn holder, so anything set on the old one, such as SixDiceCount, must be set
// again after this call.
void MatchTable::Turn(int slot, const std::vector<int>& dice, const std::vector<DiceType>& rolls) {
  turnHolder = std::make_shared<TurnHolderPlayerData>(slot);
  for (int die : dice) turnHolder->UnusedDices.push_back(std::make_shared<DiceResultData>(DiceType::Default, die, ERollType::NewRoll));
  // Limited to the dice given, since the subtraction below would otherwise reach before the start
  // of the list.
  const auto thrown = std::min(dice.size(), static_cast<size_t>(diceRule->DiceCount));
  // Only the last dice count as just rolled. With {4, 2} and a DiceCount of 1, that is the 2. Both
  // lists share the same die records.
  turnHolder->LastRolledDice.assign(turnHolder->UnusedDices.end() - static_cast<ptrdiff_t>(thrown), turnHolder->UnusedDices.end());
  for (DiceType type : rolls) turnHolder->DiceRolls.push_back(std::make_shared<DiceData>(type, ERollType::NewRoll));
}

// Needs a preceding Turn, whose seat owns the token, and a die for which a target exists, because
// the result is dereferenced unchecked.
Steps MatchTable::Move(int tokenId, int die) {
  const auto token = GetPlayerToken(turnHolder->PlayerSlotIndex, tokenId);
  const auto target = paths->GetResultTile(token->PlayerSlotIndex, *token, die);
  return generator.GenerateTokenMoveStepForChosenToken(0, tokenId, die, *target, ETokenMoveType::Normal, ETokenMoveCause::Choose);
}

std::string MatchTable::Text(const Steps& steps) {
  std::string text;
  int64_t last = -1;
  for (const auto& step : steps) {
    // Also checks that step numbers rise strictly, beginning at 0 or more. A failure is reported,
    // but the text is still completed.
    EXPECT_GT(step->Number, last);
    last = step->Number;
    if (!text.empty()) text += ", ";
    if (auto* diceThrow = dynamic_cast<DiceThrowStep*>(step.get())) {
      text += "throw";
      for (int value : diceThrow->Values) text += " " + std::to_string(value);
    } else if (auto* move = dynamic_cast<TokenMoveStep*>(step.get())) {
      const int distance = paths->GetDistanceFromHome(move->PlayerSlotIndex, move->ResultPositionId, move->ResultTileType);
      // A distance of 45 is written as 12. A negative distance is written as 0, the number that
      // stands for the yard.
      text += "move " + std::to_string(move->TokenId) + " to " + std::to_string(distance < 0 ? 0 : 57 - distance);
    } else if (auto* capture = dynamic_cast<TokenCaptureStep*>(step.get())) {
      text += "capture " + std::to_string(capture->TargetPlayerSlotIndex) + "/" + std::to_string(capture->TargetTokenId);
    } else if (auto* use = dynamic_cast<DynamicTileUseStep*>(step.get())) {
      text += "use " + EnumName(use->Type);
    } else if (auto* add = dynamic_cast<DynamicTileAddStep*>(step.get())) {
      text += "add " + EnumName(add->Type);
    } else {
      // Catches whatever has no branch above, so a new kind of step reads as "end" until it gets
      // its own.
      text += "end";
    }
  }
  return text;
}

// With neither rolls nor dice left, the result is a bare "|".
std::string MatchTable::Owed() {
  std::string text;
  for (const auto& roll : turnHolder->DiceRolls) text += EnumName(roll->RollType) + " ";
  text += "|";
  for (const auto& die : turnHolder->UnusedDices) text += " " + std::to_string(die->Value);
  return text;
}

std::vector<int> MatchTable::GetActivePlayersSlotsIndices() {
  std::vector<int> active;
  for (const auto& state : states)
    if (state->Place < 0) active.push_back(state->SlotIndex);
  return active;
}
bool MatchTable::IsRubberBandingEnabled() {
  return std::ranges::any_of(states, [](const auto& state) { return state->RubberBandingActive; });
}
int MatchTable::GetGameCaptureCount() {
  int count = 0;
  for (const auto& state : states) count += state->CaptureCount;
  return count;
}

// The round trip through JSON yields a separate record, so a pointer to the old turn holder no
// longer sees changes.
void MatchTable::UpdateTurnHolder() { turnHolder = ReadRecord<TurnHolderPlayerData>(WriteJson(*turnHolder)); }
// Tokens fetched before this call are stale afterwards and must be fetched again.
void MatchTable::UpdateTokens() {
  for (auto& token : tokens) token = std::make_shared<TokenData>(*token);
}
void MatchTable::UpdatePlayerDynamic() {
  for (auto& state : states) state = std::make_shared<PlayerDynamicData>(*state);
}

}  // namespace ludo
