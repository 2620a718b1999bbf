#pragma once

#include <algorithm>

namespace ludo {

// Two ordered bounds, both included.
template <class T>
struct Range {
  T Start{}, End{};

  Range() = default;
  Range(T start, T end) : Start(std::min(start, end)), End(std::max(start, end)) {}
  // Whether the two ranges have a value in common; ranges that only touch do.
  bool Intersect(const Range& other) const { return other.Start <= End && Start <= other.End; }
  friend bool operator==(const Range&, const Range&) = default;
};

// A range and how likely it is among others.
template <class T>
struct RangeChance {
  float Weight = 0;
  ludo::Range<T> Range;
};

}  // namespace ludo
