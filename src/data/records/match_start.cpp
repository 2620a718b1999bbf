#include "data/records/match_start.h"

#include "data/models/mode_models.h"
#include "data/records/building.h"
#include "platform/record/describe.h"

namespace ludo {

LUDO_FIELDS(GameLogicSetupData, Data) { return {}; }

LUDO_FIELDS(LudoGameLogicSetup, GameLogicSetupData) {
  return {FIELD(legTilesCount),
          FIELD(predeployedTokensCount),
          FIELD(noSafeSpots),
          FIELD(rocketSpotsCount),
          FIELD(twoDice),
          FIELD(goldenDiceCount),
          FIELD(silverDiceCount),
          FIELD(rainbowDiceCount),
          FIELD(withArrows),
          FIELD(captureToHome),
          FIELD(autoRolls),
          FIELD(twoTokenVictory),
          FIELD(firstPlayerDetectionType),
          FIELD(dicePlayType),
          FIELD(tileRespawnType),
          FIELD(earlyVictoryType),
          FIELD(hasBlockers),
          FIELD(gameboardRewardsData),
          FIELD(leaderboardObjectiveData),
          FIELD(winnerChest)};
}

LUDO_FIELDS(GameStartData, Data) { return {FIELD(gameType), FIELD(logicSetup), FIELD(playersCount)}; }

LUDO_FIELDS(LudoGameStartData, GameStartData) { return {FIELD(matchStartData)}; }

void LudoGameLogicSetup::Init(const GameLogicSetupDataModel& model) {
  id = Text(model.Id);
  legTilesCount = model.LegTilesCount;
  predeployedTokensCount = model.PredeployedTokensCount;
  noSafeSpots = model.NoSafeSpots;
  rocketSpotsCount = model.RocketSpotsCount;
  twoDice = model.TwoDice;
  goldenDiceCount = model.GoldenDiceCount;
  silverDiceCount = model.SilverDiceCount;
  rainbowDiceCount = model.RainbowDiceCount;
  withArrows = model.WithArrows;
  captureToHome = model.CaptureToHome;
  autoRolls = model.AutoRolls;
  twoTokenVictory = model.TwoTokenVictory;
  firstPlayerDetectionType = static_cast<FirstPlayerDetectionType>(model.FirstPlayerDetectionType);
  dicePlayType = static_cast<DicePlayType>(model.DicePlayType);
  tileRespawnType = static_cast<DynamicTileRespawnType>(model.TileRespawnType);
  earlyVictoryType = static_cast<EarlyVictoryRuleType>(model.EarlyVictoryType);
  hasBlockers = model.HasBlockers;
}

void LudoGameLogicSetup::Init(int legTiles, int predeployedTokens, bool withoutSafeSpots, bool withTwoDice, bool arrows,
                              bool isCaptureToHome, int rocketSpots, int goldenDice, int silverDice, int rainbowDice,
                              DynamicTileRespawnType tileRespawn, EarlyVictoryRuleType earlyVictory, bool blockers,
                              std::shared_ptr<GameboardRewardsData> gameboardRewards,
                              std::shared_ptr<LeaderboardObjectiveData> leaderboardObjective) {
  legTilesCount = legTiles;
  predeployedTokensCount = predeployedTokens;
  noSafeSpots = withoutSafeSpots;
  twoDice = withTwoDice;
  withArrows = arrows;
  captureToHome = isCaptureToHome;
  rocketSpotsCount = rocketSpots;
  goldenDiceCount = goldenDice;
  silverDiceCount = silverDice;
  rainbowDiceCount = rainbowDice;
  tileRespawnType = tileRespawn;
  earlyVictoryType = earlyVictory;
  hasBlockers = blockers;
  gameboardRewardsData = std::move(gameboardRewards);
  leaderboardObjectiveData = std::move(leaderboardObjective);
  autoRolls = false;
  firstPlayerDetectionType = ludo::FirstPlayerDetectionType::Random;
  dicePlayType = ludo::DicePlayType::PlayAfterRolls;
}

std::shared_ptr<Data> LudoGameLogicSetup::Clone() const {
  auto copy = std::static_pointer_cast<LudoGameLogicSetup>(Data::Clone());
  copy->gameboardRewardsData =
      gameboardRewardsData ? FindConfigured(&ConfigData::gameboardRewardsDataList, gameboardRewardsData->id) : nullptr;
  return copy;
}

std::string LudoGameLogicSetup::ToString() const {
  auto number = [](int value) { return std::to_string(value) + "_"; };
  auto flag = [](bool value) { return std::string(value ? "True_" : "False_"); };
  return number(legTilesCount) + number(predeployedTokensCount) + flag(noSafeSpots) + flag(twoDice) + flag(withArrows) +
         flag(captureToHome) + number(rocketSpotsCount) + number(goldenDiceCount) + number(silverDiceCount) + number(rainbowDiceCount) +
         EnumName(tileRespawnType) + "_" + EnumName(earlyVictoryType) + (hasBlockers ? "_True" : "_False");
}

void GameStartData::Init(EGameType type, std::shared_ptr<GameLogicSetupData> setup, int players) {
  gameType = type;
  logicSetup = std::move(setup);
  playersCount = players;
}

void LudoGameStartData::Init(EGameType type, std::shared_ptr<GameLogicSetupData> setup, int players,
                             std::shared_ptr<AMatchStartData> start) {
  GameStartData::Init(type, std::move(setup), players);
  matchStartData = std::move(start);
}

}  // namespace ludo
