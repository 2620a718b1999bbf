#pragma once

#include <memory>

#include "core/singletons/mono_singleton.h"
#include "core/util/timer.h"

namespace ludo {

// Watches the time until the next daily gift and counts the time the player has played. Both live in the player's record; loading starts
// them once the player is there.
class TimerService : public AService<TimerService> {
 public:
  // Raised each second while the gift's time runs down.
  Event<> onDailyGiftTimeChanged;
  // Raised when it is there.
  Event<> onDailyGiftReady;

  void InitAllTimers();
  // Follows the countdown to its end, as after a gift was taken.
  void SetUpDailyGiftTimer();
  void SetInGameTimer();

 private:
  void WatchDailyGift();
  void CountPlayTime();

  std::unique_ptr<Timer> dailyGiftTimer, inGameTimer;
};

}  // namespace ludo
