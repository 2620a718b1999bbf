#pragma once

#include <algorithm>
#include <cstdint>

namespace ludo {

// Limits how much a client may have: `Units` a second, and up to `AtOnce` at a time after a pause. Times are in microseconds.
template <int64_t Units, int64_t AtOnce>
class Allowance {
 public:
  // Takes so many units. If there aren't enough left, takes nothing and returns false.
  bool Take(int64_t now, size_t units) {
    const int64_t until = std::max(busyUntil, now) + static_cast<int64_t>(units) * Share;
    if (until - now > AtOnce * Share) return false;
    busyUntil = until;
    return true;
  }
  // Charges units that the client has had already, even if that makes a debt. Nothing can be taken until the debt is paid off.
  void Owe(int64_t now, size_t units) { busyUntil = std::max(busyUntil, now) + static_cast<int64_t>(units) * Share; }
  // Whether there is no debt, so that the client needn't wait.
  bool HasLeft(int64_t now) const { return busyUntil - now <= AtOnce * Share; }
  // Whether the whole allowance is there again. The object can then be replaced by a new one.
  bool IsWhole(int64_t now) const { return busyUntil <= now; }

 private:
  static constexpr int64_t Share = 1'000'000 / Units;
  int64_t busyUntil = 0;
};

}  // namespace ludo
