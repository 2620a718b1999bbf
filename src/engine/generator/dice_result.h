#pragma once

#include <string>

namespace ludo {

enum class DiceType;

// A die as a seat's panel shows it.
struct DiceResult {
  int Value = 0;
  DiceType Type{};

  friend bool operator==(const DiceResult&, const DiceResult&) = default;
  // "DiceResult { Value = 6, Type = Golden }"
  std::string ToString() const;
};

// A roll that a seat keeps for later.
struct DiceRoll {
  bool Bonus = false;
  DiceType Type{};
};

}  // namespace ludo
