#pragma once

#include <utility>

namespace ludo {

// Says when something has been so for a while. It must have been looked at all the time: a phone that was asleep, or a screen that was
// left, begins anew.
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
