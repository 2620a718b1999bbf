#pragma once

#include <memory>

#include "core/singletons/mono_singleton.h"
#include "core/util/timer.h"

namespace ludo {

// Watches the time until the next daily gift and counts the time the player has played. Both live in the player's record; loading starts
// them once the player is there.
class TimerService : public AService<TimerService> {
 public:
  // Raised each second until the gift is ready.
  Event<> onDailyGiftTimeChanged;
  Event<> onDailyGiftReady;

  void InitAllTimers();
  // Starts to follow the countdown. To be called again after the player has taken a gift.
  void SetUpDailyGiftTimer();
  void SetInGameTimer();

 private:
  void WatchDailyGift();
  void CountPlayTime();

  std::unique_ptr<Timer> dailyGiftTimer, inGameTimer;
};

}  // namespace ludo
