/*
 * Defines the rules of the sandbox as one table, in which each row joins the look of a card with a
 * function that writes its value into the match's rules. Other code walks the table by index, and
 * some rows look at values that earlier rows have written, so the order of the rows matters.
 */
#include "screens/setup/custom_rules.h"

#include "data/enums/game_types.h"
#include "data/records/match_start.h"

namespace ludo {

namespace {

using Rules = LudoGameLogicSetup;

// Makes a plain function for one member, which fits the `set` pointer of a rule. The cast turns
// the number into the member's own type: 0 or 1 into a bool, or the index of an option into an
// enum value.
template <auto Member>
void Set(Rules& rules, int chosen) {
  rules.*Member = static_cast<std::remove_reference_t<decltype(rules.*Member)>>(chosen);
}

// Any value but 0 means the short track.
void SetTrack(Rules& rules, int isShort) { rules.legTilesCount = isShort ? Rules::ShortLegTilesCount : Rules::ClassicLegTilesCount; }

bool HasSpecialTiles(const Rules&, EGameType gameType) { return gameType != EGameType::VersusAI; }

// Reads the four counts, so they must already be set when this is called.
bool HasAnySpecialTile(const Rules& rules, EGameType) {
  return rules.rocketSpotsCount + rules.rainbowDiceCount + rules.goldenDiceCount + rules.silverDiceCount > 0;
}

}  // namespace

// The table is built on the first call and shared by all callers, so references to its rows stay
// valid.
const std::vector<CustomRule>& CustomRules() {
  using enum SettingItemType;
  constexpr int mostTokens = 3;  // there are no more safe tiles on which tokens could start
  constexpr int mostTiles = Rules::MostOfARule;
  // Both lists are in the order of their enums.
  static const std::vector<CustomRuleOption> EarlyVictoryDict{
      {"Default", "rules/home_4"}, {"One Token", "rules/home_1"}, {"Two Token", "rules/home_2"}};
  static const std::vector<CustomRuleOption> DynamicTileRespawnTypeDict{
      {"Default", "rules/tiles_at_once"}, {"After turn", "rules/tiles_each_turn"}, {"No spawn", "rules/tiles_once"}};
  // Rows with a place at the end are drawn as tiles on the small board. The last row has to follow
  // the four counts, because HasAnySpecialTile depends on them: with all four at 0 it doesn't
  // apply.
  static const std::vector<CustomRule> rules{
      {"Short Track", "rules/short_track", checkbox, &SetTrack},
      {"Predeployed Tokens Count", "rules/tokens_out", input, &Set<&Rules::predeployedTokensCount>, mostTokens},
      {"Two Dice", "hints/two_dice", checkbox, &Set<&Rules::twoDice>},
      {"Capture To Home", "hints/capture", checkbox, &Set<&Rules::captureToHome>},
      {"No Safe Spots", "rules/no_safe", checkbox, &Set<&Rules::noSafeSpots>},
      {"Arrows", "ui/pointer_arrow", checkbox, &Set<&Rules::withArrows>},
      {"Rocket Tiles Count", "items/rocket", input, &Set<&Rules::rocketSpotsCount>, mostTiles, {}, &HasSpecialTiles, {-1, 0.35F}},
      {"Rainbow Dice Count", "items/rainbow_die", input, &Set<&Rules::rainbowDiceCount>, mostTiles, {}, &HasSpecialTiles, {1, 0}},
      {"Golden Dice Count", "items/golden_die", input, &Set<&Rules::goldenDiceCount>, mostTiles, {}, &HasSpecialTiles, {1, 1}},
      {"Silver Dice Count", "items/silver_die", input, &Set<&Rules::silverDiceCount>, mostTiles, {}, &HasSpecialTiles, {-1, 1}},
      {"Early Victory", "ui/trophy", dropdown, &Set<&Rules::earlyVictoryType>, 1, EarlyVictoryDict},
      {"Dynamic Tiles Spawn", "items/rocket", dropdown, &Set<&Rules::tileRespawnType>, 1, DynamicTileRespawnTypeDict, &HasAnySpecialTile}};
  return rules;
}

}  // namespace ludo
