#pragma once

#include <string_view>
#include <vector>

#include "platform/base/math.h"

namespace ludo {

struct LudoGameLogicSetup;
enum class EGameType;

enum class SettingItemType { checkbox, input, dropdown };

// One of several values of a rule.
struct CustomRuleOption {
  std::string_view name, picture;
};

// One rule of the rules sandbox: all that its page needs for a card. The player reads the texts "!!TWO_DICE" and "!!TWO_DICE_HINT" for
// "Two Dice".
struct CustomRule {
  std::string_view name, picture;
  SettingItemType type;
  // Writes what was chosen into the rules of the match: 1 for a card that is on, a number, or the place of an option.
  void (*set)(LudoGameLogicSetup& rules, int chosen);
  int most = 1;                           // of a number
  std::vector<CustomRuleOption> options;  // the first one is how it usually is
  // Whether it changes anything beside the rules before it. None: always.
  bool (*applies)(const LudoGameLogicSetup& rules, EGameType gameType) = nullptr;
  // Of a special tile: its place in each arm of the small board, on the left (-1) or right (1) side, from next to the middle (0) to the end
  // (1).
  Vec2 tile;
};

// In the order of the page.
const std::vector<CustomRule>& CustomRules();

}  // namespace ludo
