#pragma once

#include <utility>

namespace ludo {

// Says when something has been wrong for too long. Only what is looked at again and again can be: a phone that was asleep, or a screen that
// was left, begins anew.
class Patience {
 public:
  explicit Patience(double seconds) : seconds(seconds) {}

  bool IsOver(double now, bool isWrong) {
    constexpr double pause = 0.5;
    if (!isWrong || now > std::exchange(lookedAt, now) + pause) since = now;
    return now > since + seconds;
  }

 private:
  double seconds, since = 0, lookedAt = -1e9;
};

}  // namespace ludo
