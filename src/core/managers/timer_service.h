#pragma once

#include <memory>

#include "core/singletons/mono_singleton.h"
#include "core/util/timer.h"

namespace ludo {

// Counts the time until the next daily gift and the time the player has played. Both counts live in the player's record; loading starts
// them once the player is there.
class TimerService : public AService<TimerService> {
 public:
  // Raised each second while the gift's time runs down.
  Event<> onDailyGiftTimeChanged;

  void InitAllTimers();
  // Starts the countdown anew from the time that remains, as after a gift was taken.
  void SetUpDailyGiftTimer();
  // Sets the time that remains to the rest of the server's day, and starts the countdown.
  void CountDownToTomorrowsGift();
  void SetInGameTimer();

 private:
  void CountPlayTime();

  std::unique_ptr<Timer> dailyGiftTimer, inGameTimer;
};

}  // namespace ludo
