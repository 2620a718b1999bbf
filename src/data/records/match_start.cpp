#include "data/records/match_start.h"

#include <charconv>
#include <ranges>

#include "data/enums/game_types.h"
#include "data/enums/modes.h"
#include "data/enums/rules.h"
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

LUDO_FIELDS(LudoGameStartData, GameStartData) {
  return {FIELD(matchStartData), FIELD(playerMode), FIELD(gameMode), FIELD(feeMultiplier), FIELD(city)};
}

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

void LudoGameLogicSetup::Init() {
  autoRolls = false;
  firstPlayerDetectionType = ludo::FirstPlayerDetectionType::Random;
  dicePlayType = ludo::DicePlayType::PlayAfterRolls;
  id = ToString();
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

bool LudoGameLogicSetup::HasAutomaticDice() const {
  const auto config = CurrentConfig();
  return !twoDice && automaticDice.value_or(config && config->IsAutomaticDice);
}

std::string LudoGameLogicSetup::AllRules() const {
  const auto flag = [](bool value) { return std::string(value ? "_True" : "_False"); };
  return ToString() + "_" + EnumName(firstPlayerDetectionType) + "_" + EnumName(dicePlayType) + flag(autoRolls) + flag(HasAutomaticDice());
}

std::shared_ptr<LudoGameLogicSetup> LudoGameLogicSetup::FromString(std::string_view text) {
  std::vector<std::string_view> parts;
  for (const auto part : std::views::split(text, '_')) parts.emplace_back(part.begin(), part.end());
  constexpr size_t offeredCount = 13, allCount = 17;
  if (parts.size() != offeredCount && parts.size() != allCount) return nullptr;
  auto number = [&](size_t index) {
    int value = -1;
    std::from_chars(parts[index].data(), parts[index].data() + parts[index].size(), value);
    return value;
  };
  auto flag = [&](size_t index) { return parts[index] == "True"; };
  if (number(1) < 0 || number(1) > MostOfARule) return nullptr;
  for (const size_t count : {6, 7, 8, 9})
    if (number(count) < 0 || number(count) > MostTilesOfAKind) return nullptr;
  if (number(0) != ShortLegTilesCount && number(0) != ClassicLegTilesCount) return nullptr;
  auto setup = std::make_shared<LudoGameLogicSetup>();
  setup->legTilesCount = number(0);
  setup->predeployedTokensCount = number(1);
  setup->noSafeSpots = flag(2);
  setup->twoDice = flag(3);
  setup->withArrows = flag(4);
  setup->captureToHome = flag(5);
  setup->rocketSpotsCount = number(6);
  setup->goldenDiceCount = number(7);
  setup->silverDiceCount = number(8);
  setup->rainbowDiceCount = number(9);
  setup->tileRespawnType = EnumFromName<DynamicTileRespawnType>(parts[10]).value_or(DynamicTileRespawnType::Default);
  setup->earlyVictoryType = EnumFromName<EarlyVictoryRuleType>(parts[11]).value_or(EarlyVictoryRuleType::Default);
  setup->hasBlockers = flag(12);
  setup->Init();
  if (parts.size() == allCount) {
    setup->firstPlayerDetectionType = EnumFromName<ludo::FirstPlayerDetectionType>(parts[13]).value_or(setup->firstPlayerDetectionType);
    setup->dicePlayType = EnumFromName<ludo::DicePlayType>(parts[14]).value_or(setup->dicePlayType);
    setup->autoRolls = flag(15);
    setup->automaticDice = flag(16);
  }
  // Whatever could not be read makes another text.
  return (parts.size() == allCount ? setup->AllRules() : setup->ToString()) == text ? setup : nullptr;
}

GameStartData::GameStartData() : gameType(EGameType::Multiplayer) {}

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

std::string LudoGameStartData::GameModeId() const { return gameMode ? gameMode->id : ""; }
std::string LudoGameStartData::GameModeName() const { return gameMode ? gameMode->displayName : ""; }
std::string LudoGameStartData::RulesId() const { return gameMode ? gameMode->id : logicSetup ? logicSetup->id : ""; }
std::string LudoGameStartData::Rules() const {
  const auto* rules = dynamic_cast<const LudoGameLogicSetup*>(logicSetup.get());
  return rules ? rules->AllRules() : "";
}
std::string LudoGameStartData::FeeMultiplierId() const { return feeMultiplier ? feeMultiplier->id : ""; }

}  // namespace ludo
