#pragma once

#include <vector>

#include "platform/base/ordered_map.h"

namespace ludo {

// One way to spend some of the rolled dice on one token.
struct DiceCombination {
  int value = 0;                              // all steps together
  std::vector<int> diceValues;                // the dice spent
  std::vector<DiceCombination> combinations;  // the smaller combinations that lead there, without their own; none for a single die

  // The order of the dice doesn't count.
  bool IsSame(const DiceCombination& other) const;
};

using DiceCombinations = OrderedMap<int, std::vector<DiceCombination>>;

// By the number of steps, all ways to make it with these dice.
DiceCombinations GetDiceCombinations(const std::vector<int>& diceValues);
// The entry of a list that spends these dice; null when there is none.
const DiceCombination* GetCombination(const std::vector<DiceCombination>& combinations, const DiceCombination& sought);
// Only the numbers of steps, in the same order: far quicker when the way there doesn't matter.
std::vector<int> GetDiceSums(const std::vector<int>& diceValues);

}  // namespace ludo
