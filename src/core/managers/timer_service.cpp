#include "core/managers/timer_service.h"

#include <algorithm>
#include <cmath>

#include "core/util/util.h"
#include "data/data_manager.h"
#include "data/game_data.h"
#include "lobby/navigation/navigation_bar.h"
#include "persistence/cache/grant_ledger.h"
#include "services/analytics/analytic_events.h"

namespace ludo {

void TimerService::InitAllTimers() {
  // The backend still offers a gift of whose claim it never heard. Offline the countdown is the device's own, and the day is unknown.
  if (!GameData::IsOffline() && DataManager::Instance()->userData->DailyGiftRemainingTime <= 0 &&
      GrantLedger::Has(GrantLedger::TodaysGift()))
    CountDownToTomorrowsGift();
  else
    SetUpDailyGiftTimer();
  SetInGameTimer();
}

void TimerService::SetUpDailyGiftTimer() {
  dailyGiftTimer = std::make_unique<Timer>(1.0F, true, false, DataManager::Instance()->userData->DailyGiftRemainingTime);
  dailyGiftTimer->onTick.Add({this, [this](float seconds) {
                                DataManager::Instance()->userData->DailyGiftRemainingTime -= seconds;
                                onDailyGiftTimeChanged.Raise();
                              }});
  dailyGiftTimer->onComplete.Add([] {
    if (NavigationBar* bar = NavigationBar::Instance()) bar->UpdateFeaturesState();
  });
  // The backend's countdown, which takes the place of this one on the way, may be the longer.
  dailyGiftTimer->onComplete.Add({this, [this] {
                                    if (DataManager::Instance()->userData->DailyGiftRemainingTime > 0)
                                      CallLater(0, {this, &TimerService::SetUpDailyGiftTimer});
                                  }});
  dailyGiftTimer->Start();
}

void TimerService::CountDownToTomorrowsGift() {
  const double seconds = std::max(1.0, std::trunc(Util::GetRemainingTimeInSecondsTillEndOfDay()));
  DataManager::Instance()->userData->DailyGiftRemainingTime = static_cast<float>(seconds);
  SetUpDailyGiftTimer();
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
