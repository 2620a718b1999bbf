#pragma once

#include <string_view>
#include <vector>

#include "platform/base/math.h"

namespace ludo {

struct LudoGameLogicSetup;
enum class EGameType;

enum class SettingItemType { checkbox, input, dropdown };

// One value of a rule that is a choice between several.
struct CustomRuleOption {
  std::string_view name, picture;
};

// One rule of the rules sandbox, with everything that the page needs for its card. The texts of "Two Dice" have the keys "!!TWO_DICE" and
// "!!TWO_DICE_HINT".
struct CustomRule {
  std::string_view name, picture;
  SettingItemType type;
  // Writes the chosen value into the rules of the match: 1 for a card that is on, a number, or the index of an option.
  void (*set)(LudoGameLogicSetup& rules, int chosen);
  int most = 1;                           // the highest number that can be chosen
  std::vector<CustomRuleOption> options;  // the first one is the default
  // Whether the rule has any effect together with the rules before it in the list. Null when it always has.
  bool (*applies)(const LudoGameLogicSetup& rules, EGameType gameType) = nullptr;
  // The place of a special tile in each arm of the small board. x is the left (-1) or right (1) side, y runs from next to the middle (0) to
  // the end (1).
  Vec2 tile;
};

// All rules of the sandbox, in the order in which the page shows them.
const std::vector<CustomRule>& CustomRules();

}  // namespace ludo
