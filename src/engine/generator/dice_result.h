#pragma once

#include <string>

#include "data/match_enums.h"

namespace ludo {

// A die as a seat's panel shows it.
struct DiceResult {
  int Value = 0;
  DiceType Type = DiceType::Default;

  friend bool operator==(const DiceResult&, const DiceResult&) = default;
  // "DiceResult { Value = 6, Type = Golden }"
  std::string ToString() const { return "DiceResult { Value = " + std::to_string(Value) + ", Type = " + EnumName(Type) + " }"; }
};

// A roll that a seat keeps for later.
struct DiceRoll {
  bool Bonus = false;
  DiceType Type = DiceType::Default;
};

}  // namespace ludo
