#pragma once

#include <algorithm>
#include <cstdint>

namespace ludo {

// How much a client may have: so many units a second, of which so many can be saved up. Times are microseconds.
template <int64_t Units, int64_t AtOnce>
class Allowance {
 public:
  // False, and nothing is taken, when there isn't enough left.
  bool Take(int64_t now, size_t units) {
    const int64_t until = std::max(busyUntil, now) + static_cast<int64_t>(units) * Share;
    if (until - now > AtOnce * Share) return false;
    busyUntil = until;
    return true;
  }
  // For what has been had already: the debt is paid off before anything else can be taken.
  void Owe(int64_t now, size_t units) { busyUntil = std::max(busyUntil, now) + static_cast<int64_t>(units) * Share; }
  // Whether the debt is not yet so large that anything has to wait.
  bool HasLeft(int64_t now) const { return busyUntil - now <= AtOnce * Share; }
  // Whether it is as good as new.
  bool IsWhole(int64_t now) const { return busyUntil <= now; }

 private:
  static constexpr int64_t Share = 1'000'000 / Units;
  int64_t busyUntil = 0;
};

}  // namespace ludo
