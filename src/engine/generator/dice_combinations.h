#pragma once

#include <vector>

#include "platform/base/ordered_map.h"

namespace ludo {

// One way to spend some of the rolled dice on one token.
struct DiceCombination {
  int value = 0;                              // all steps together
  std::vector<int> diceValues;                // the dice spent
  std::vector<DiceCombination> combinations;  // the stops on the way: combinations of fewer of these dice, with empty lists

  // The order of the dice doesn't count.
  bool IsSame(const DiceCombination& other) const;
};

using DiceCombinations = OrderedMap<int, std::vector<DiceCombination>>;

// All ways to spend some or all of these dice, by their number of steps.
DiceCombinations GetDiceCombinations(const std::vector<int>& diceValues);
// The entry of the list that spends the same dice as `sought`; null when there is none.
const DiceCombination* GetCombination(const std::vector<DiceCombination>& combinations, const DiceCombination& sought);
// The keys of `GetDiceCombinations`, in the same order. This is much quicker when it doesn't matter which dice make up a sum.
std::vector<int> GetDiceSums(const std::vector<int>& diceValues);

}  // namespace ludo
