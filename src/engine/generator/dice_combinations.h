#pragma once

#include <vector>

#include "platform/base/ordered_map.h"

namespace ludo {

// One way to spend some of the rolled dice on one token.
struct DiceCombination {
  int value = 0;                              // all steps together
  std::vector<int> diceValues;                // the dice spent
  std::vector<DiceCombination> combinations;  // combinations of fewer dice, played on the way to this one; their own lists are empty

  // The order of the dice doesn't count.
  bool IsSame(const DiceCombination& other) const;
};

using DiceCombinations = OrderedMap<int, std::vector<DiceCombination>>;

// All ways to spend some or all of these dice, by their number of steps.
DiceCombinations GetDiceCombinations(const std::vector<int>& diceValues);
// The entry of the list that spends the same dice as `sought`; null when there is none.
const DiceCombination* GetCombination(const std::vector<DiceCombination>& combinations, const DiceCombination& sought);
// Only the numbers of steps, in the same order. Much quicker, if it doesn't matter which dice make them.
std::vector<int> GetDiceSums(const std::vector<int>& diceValues);

}  // namespace ludo
