/*
 * Runs two independent timers on the player's record. One reports the countdown to the daily gift
 * and ends when the gift is ready. The other adds to the play time and has analytics check it,
 * until the last configured day has passed. Player and configuration must be loaded before the
 * first tick.
 */
#include "services/startup/timer_service.h"

#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "data/records/user_data.h"
#include "services/analytics/analytic_events.h"
#include "services/util/util.h"

namespace ludo {

void TimerService::InitAllTimers() {
  SetUpDailyGiftTimer();
  SetInGameTimer();
}

void TimerService::SetUpDailyGiftTimer() {
  // The assignment destroys the timer of an earlier call, so a repeated setup leaves just one.
  dailyGiftTimer = std::make_unique<Timer>(1.0F, true, false, -1.0F);
  dailyGiftTimer->onTick.Add({this, [this](float) { WatchDailyGift(); }});
  dailyGiftTimer->Start();
}

void TimerService::WatchDailyGift() {
  onDailyGiftTimeChanged.Raise();
  if (DataManager::Instance()->userData->DailyGiftRemainingTime() > 0) return;
  // Disposed before the event, because a listener may set up the next countdown, and disposing
  // afterwards would hit that new timer.
  dailyGiftTimer->Dispose();
  onDailyGiftReady.Raise();
}

void TimerService::SetInGameTimer() {
  inGameTimer = std::make_unique<Timer>(1.0F, true, false, -1.0F);
  inGameTimer->onTick.Add({this, [this](float) { CountPlayTime(); }});
  inGameTimer->Start();
}

void TimerService::CountPlayTime() {
  DataManager& data = *DataManager::Instance();
  const auto& milestones = data.configData->MMPEventsData;
  const bool hasLastDay = milestones && !milestones->DayXReached.empty();
  // With the days 1, 3 and 7, counting ends once 7 days have passed since the first launch.
  // Without configured days it goes on.
  if (hasLastDay && Util::CheckIsXDayPassed(milestones->DayXReached.back())) {
    AnalyticEvents::CheckTimerEvents(data.userData->InGameTime);
    inGameTimer->Dispose();
    return;
  }
  // A late tick, as after the background, counts as one second too.
  data.userData->InGameTime += 1;
  AnalyticEvents::CheckTimerEvents(data.userData->InGameTime);
}

}  // namespace ludo
