/*
 * Holds the rules and start data of a match, and turns the rules into text and back. One list of
 * rule fields drives this: Init copies by it, RulesWith writes by it and FromString reads by it.
 * AllRules settles the automatic dice by the current configuration before it writes, so the reader
 * needn't consult its own. LudoGameStartData combines the rules with the mode, city and stake to
 * give ids, the price and journal names.
 */
#include "data/records/match_start.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "data/enums/game_types.h"
#include "data/enums/modes.h"
#include "data/enums/rules.h"
#include "data/models/mode_models.h"
#include "data/records/building.h"
#include "platform/base/log.h"
#include "platform/record/describe.h"
#include "platform/record/record_json.h"

namespace ludo {

LUDO_FIELDS(GameLogicSetupData, Data) { return {}; }

// RuleFields picks the rules from this list. A number, flag or enum added here therefore becomes
// part of the rules text and of the ids made from it, and the order here affects that text.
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
          FIELD(automaticDice),
          FIELD(gameboardRewardsData),
          FIELD(leaderboardObjectiveData),
          FIELD(winnerChest)};
}

LUDO_FIELDS(GameStartData, Data) { return {FIELD(gameType), FIELD(logicSetup), FIELD(playersCount)}; }

LUDO_FIELDS(LudoGameStartData, GameStartData) {
  return {FIELD(matchStartData), FIELD(playerMode), FIELD(gameMode), FIELD(feeMultiplier), FIELD(city)};
}

namespace {

// The fields of LudoGameLogicSetup that are rules: numbers, flags and choices.
const std::vector<const Field*>& RuleFields() {
  static const std::vector<const Field*> rules = [] {
    std::vector<const Field*> found;
    // Leaves out texts and the reward records, which aren't rules.
    for (const Field& field : LudoGameLogicSetup::Class().Fields())
      if (field.type->kind == FieldKind::Scalar && static_cast<const ScalarType&>(*field.type).scalar != ScalarKind::Text)
        found.push_back(&field);
    return found;
  }();
  return rules;
}

std::string RuleText(const Field& rule, const LudoGameLogicSetup& setup) { return WriteJson(*rule.type, rule.In(setup), JsonForm::Keyed); }

}  // namespace

// Matches the model's fields to the rules by key, so a rule that the model lacks keeps its value.
// The casts are unchecked: a model field that shares its key with a rule must be a scalar too.
void LudoGameLogicSetup::Init(const GameLogicSetupDataModel& model) {
  id = Text(model.Id);
  for (const Field* told : model.GetClass().JsonFields())
    for (const Field* rule : RuleFields())
      if (rule->key == std::string_view(told->key))
        static_cast<const ScalarType&>(*rule->type).Set(rule->In(*this), static_cast<const ScalarType&>(*told->type).Get(told->In(model)));
}

void LudoGameLogicSetup::Init() {
  autoRolls = false;
  firstPlayerDetectionType = ludo::FirstPlayerDetectionType::Random;
  dicePlayType = ludo::DicePlayType::PlayAfterRolls;
  // Comes last, because the id is made from the rules set above. It ignores automaticDice, so
  // setups that differ only there share an id.
  id = RulesWith(AutomaticDiceType::AsConfigured);
}

std::shared_ptr<Data> LudoGameLogicSetup::Clone() const {
  auto copy = std::static_pointer_cast<LudoGameLogicSetup>(Data::Clone());
  // The copy refers to the record that the configuration now holds under this id, not to a
  // duplicate of the rewards.
  copy->gameboardRewardsData =
      gameboardRewardsData ? FindConfigured(&ConfigData::gameboardRewardsDataList, gameboardRewardsData->id) : nullptr;
  return copy;
}

// Not a full account of the rules: autoRolls, automaticDice, twoTokenVictory,
// firstPlayerDetectionType and dicePlayType are left out, so setups that differ only in these give
// the same text.
std::string LudoGameLogicSetup::ToString() const {
  auto number = [](int value) { return std::to_string(value) + "_"; };
  auto flag = [](bool value) { return std::string(value ? "True_" : "False_"); };
  return number(legTilesCount) + number(predeployedTokensCount) + flag(noSafeSpots) + flag(twoDice) + flag(withArrows) +
         flag(captureToHome) + number(rocketSpotsCount) + number(goldenDiceCount) + number(silverDiceCount) + number(rainbowDiceCount) +
         EnumName(tileRespawnType) + "_" + EnumName(earlyVictoryType) + (hasBlockers ? "_True" : "_False");
}

// An explicit On or Off overrides the configuration, and a missing configuration counts as off.
// With two dice the result is false in either case.
bool LudoGameLogicSetup::HasAutomaticDice() const {
  const auto config = CurrentConfig();
  const bool isOn =
      automaticDice == AutomaticDiceType::AsConfigured ? config && config->IsAutomaticDice : automaticDice == AutomaticDiceType::On;
  return isOn && !twoDice;
}

std::string LudoGameLogicSetup::AllRules() const { return RulesWith(HasAutomaticDice() ? AutomaticDiceType::On : AutomaticDiceType::Off); }

std::string LudoGameLogicSetup::RulesWith(AutomaticDiceType dice) const {
  LudoGameLogicSetup told = *this;
  told.automaticDice = dice;
  // A default setup to compare with. FromString fills the gaps from the same defaults, so changing
  // a default in the struct changes what existing texts mean. A setup with only default rules
  // gives "{}".
  const LudoGameLogicSetup usual;
  std::string text;
  for (const Field* rule : RuleFields())
    if (const std::string value = RuleText(*rule, told); value != RuleText(*rule, usual))
      text += (text.empty() ? "\"" : ",\"") + std::string(rule->key) + "\":" + value;
  return "{" + text + "}";
}

namespace {

JsonTree ReadRules(std::string_view text) {
  try {
    return ParseJson(text);
  } catch (const DataError&) {
    // An empty tree isn't an object, so FromString returns null for damaged text.
    return {};
  }
}

// Reads the value of one rule. Ignores a value that only another version of the game knows.
void ReadRule(const Field& rule, LudoGameLogicSetup& setup, const JsonTree& value) {
  const auto& type = static_cast<const ScalarType&>(*rule.type);
  // Kept so that an enum number without a member can be undone below.
  const Scalar before = type.Get(rule.In(setup));
  try {
    ReadJson(type, rule.In(setup), JsonValue(value), JsonForm::Keyed);
  } catch (const DataError& error) {
    Log::Warning(std::string("Left out the rule ") + rule.key + ": " + error.what());
  }
  const int64_t number = type.Get(rule.In(setup)).AsInteger();
  if (!type.members.empty() && !FindEnumNumber(type.members, number)) type.Set(rule.In(setup), before);
  // Limits plain numbers only, as enums have members: 40 becomes 12 and -3 becomes 0.
  if (type.members.empty() && type.scalar == ScalarKind::Integer)
    type.Set(rule.In(setup), std::clamp<int64_t>(number, 0, LudoGameLogicSetup::MostTilesOfAKind));
}

}  // namespace

std::shared_ptr<LudoGameLogicSetup> LudoGameLogicSetup::FromString(std::string_view text) {
  const JsonTree rules = ReadRules(text);
  if (!rules.is_object()) return nullptr;
  auto setup = std::make_shared<LudoGameLogicSetup>();
  for (const Field* rule : RuleFields())
    if (const auto told = rules.find(rule->key); told != rules.end()) ReadRule(*rule, *setup, *told);
  // A text without a leg count fails here too, because the default of 0 is neither board.
  if (setup->legTilesCount != ShortLegTilesCount && setup->legTilesCount != ClassicLegTilesCount) return nullptr;
  // Tighter than the general limit in ReadRule: 9 tokens pass there but become 4 here.
  setup->predeployedTokensCount = std::min(setup->predeployedTokensCount, MostOfARule);
  // Made after the limits, so the id tells the rules as accepted and equals the one that Init()
  // gives for the same rules.
  setup->id = setup->RulesWith(AutomaticDiceType::AsConfigured);
  return setup;
}

// Defined here because the header only declares EGameType, without its members.
GameStartData::GameStartData() : gameType(EGameType::Multiplayer) {}

void GameStartData::Init(EGameType type, std::shared_ptr<GameLogicSetupData> setup, int players) {
  gameType = type;
  logicSetup = std::move(setup);
  playersCount = players;
}

// Leaves the player mode, game mode, stake and city as they are; they are set separately.
void LudoGameStartData::Init(EGameType type, std::shared_ptr<GameLogicSetupData> setup, int players,
                             std::shared_ptr<AMatchStartData> start) {
  GameStartData::Init(type, std::move(setup), players);
  matchStartData = std::move(start);
}

// For a table "room-ab7", CostOf with "reroll" gives "prize-ab7/reroll", and this cuts it back to
// "prize-ab7". A prize's own name has no slash and gives an empty text.
std::string LudoGameStartData::PrizeOfCost(const std::string& name) {
  const size_t end = name.find('/');
  return name.starts_with(PrizeOf("")) && end != std::string::npos ? name.substr(0, end) : "";
}

std::string LudoGameStartData::GameModeId() const { return gameMode ? gameMode->id : ""; }
std::string LudoGameStartData::GameModeName() const { return gameMode ? gameMode->displayName : ""; }
std::string LudoGameStartData::RulesId() const { return gameMode ? gameMode->id : logicSetup ? logicSetup->id : ""; }
std::string LudoGameStartData::Rules() const {
  // The cast gives null both without a setup and for a setup of another kind.
  const auto* rules = dynamic_cast<const LudoGameLogicSetup*>(logicSetup.get());
  return rules ? rules->AllRules() : "";
}
std::string LudoGameStartData::FeeMultiplierId() const { return feeMultiplier ? feeMultiplier->id : ""; }

// A match by the player's own rules has no prize and costs nothing.
int LudoGameStartData::Price() const {
  // A city fee of 100 with a multiplier of 5 costs 500, and without a stake 100.
  return city && gameMode ? city->minEntryFee * (feeMultiplier ? feeMultiplier->multiplierCoef : 1) : 0;
}

}  // namespace ludo
