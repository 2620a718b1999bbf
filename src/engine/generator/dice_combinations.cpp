/*
 * Lists what can be done with a roll by building longer combinations from shorter ones, one die at
 * a time. `GetDiceCombinations` keeps the dice and the stops on the way, `GetDiceSums` only the
 * totals. An empty roll gives an empty result in both.
 */
#include "engine/generator/dice_combinations.h"

#include <algorithm>

namespace ludo {

bool DiceCombination::IsSame(const DiceCombination& other) const {
  return value == other.value && diceValues.size() == other.diceValues.size() &&
         std::ranges::all_of(other.diceValues, [&](int die) { return std::ranges::find(diceValues, die) != diceValues.end(); });
}

// The pointer leads into the caller's list and becomes invalid when that list grows.
const DiceCombination* GetCombination(const std::vector<DiceCombination>& combinations, const DiceCombination& sought) {
  auto found = std::ranges::find_if(combinations, [&](const DiceCombination& entry) { return entry.IsSame(sought); });
  return found == combinations.end() ? nullptr : &*found;
}

static void AddOnce(std::vector<DiceCombination>& list, DiceCombination combination) {
  if (!GetCombination(list, combination)) list.push_back(std::move(combination));
}

static DiceCombination WithDie(const DiceCombination& combination, int die) {
  DiceCombination longer{combination.value + die, combination.diceValues, {}};
  longer.diceValues.push_back(die);
  return longer;
}

DiceCombinations GetDiceCombinations(const std::vector<int>& diceValues) {
  DiceCombinations all;
  // Goes from the last die to the first. Adds each die alone, and added to every combination of the later dice in the list.
  for (auto die = diceValues.rbegin(); die != diceValues.rend(); ++die) {
    // The loop needs a copy, because it adds to `all`. Without the copy, a die could be added to
    // combinations that already contain it.
    const DiceCombinations shorter = all;
    const DiceCombination single{*die, {*die}, {}};
    AddOnce(all[*die], single);
    for (const auto& [sum, combinations] : shorter) {
      for (const DiceCombination& combination : combinations) {
        DiceCombination longer = WithDie(combination, *die);
        // The stops of the longer combination are those of the shorter one, the same with this die
        // added, this die alone, and the shorter one itself. For the dice 2 and 3, the sum 5 gets
        // the stops 2 and 3.
        longer.combinations = combination.combinations;
        for (const DiceCombination& stop : combination.combinations) AddOnce(longer.combinations, WithDie(stop, *die));
        AddOnce(longer.combinations, single);
        AddOnce(longer.combinations, {combination.value, combination.diceValues, {}});
        AddOnce(all[longer.value], std::move(longer));
      }
    }
  }
  return all;
}

std::vector<int> GetDiceSums(const std::vector<int>& diceValues) {
  std::vector<int> sums;
  const auto add = [&](int sum) {
    if (std::ranges::find(sums, sum) == sums.end()) sums.push_back(sum);
  };
  for (auto die = diceValues.rbegin(); die != diceValues.rend(); ++die) {
    // Taken before the die itself is added, so that the die isn't paired with itself. The dice 2
    // and 3 give 3, 2, 5; two fours give 4, 8.
    const size_t shorter = sums.size();
    add(*die);
    for (size_t i = 0; i < shorter; i++) add(sums[i] + *die);
  }
  return sums;
}

}  // namespace ludo
