#pragma once

#include <utility>

namespace ludo {

// Tells whether a condition has held for so many seconds without a break. It must be asked in every frame. After a gap, as when the phone
// was asleep, the time begins anew.
class Patience {
 public:
  explicit Patience(double seconds) : seconds(seconds) {}

  bool IsOver(double now, bool isSo) {
    constexpr double pause = 0.5;
    if (!isSo || now > std::exchange(lookedAt, now) + pause) since = now;
    return now > since + seconds;
  }

 private:
  double seconds, since = 0, lookedAt = -1e9;
};

}  // namespace ludo
