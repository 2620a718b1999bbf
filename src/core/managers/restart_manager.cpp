/*
 * Restarts the game on request, or when the app comes back after too long a pause. A pause saves
 * the player's data and the current time; the return compares that time with the clock. A restart
 * ends the listed singletons in a fixed order, closes the database between two groups of them,
 * makes the startup service again and loads the `Loading` scene. Play time is stored both on a
 * pause and on quitting.
 */
#include "core/managers/restart_manager.h"

#include "core/managers/asset_manager.h"
#include "core/managers/bezier_animations_manager.h"
#include "core/managers/effects_manager.h"
#include "core/managers/gameplay_events_manager.h"
#include "core/managers/sound_manager.h"
#include "core/managers/startup_service.h"
#include "core/managers/timer_service.h"
#include "core/managers/vfx_manager.h"
#include "core/singletons/coroutine_runner.h"
#include "core/ui/dialog_manager.h"
#include "core/ui/popup_manager.h"
#include "core/ui/toast_message_manager.h"
#include "core/ui/view_manager.h"
#include "core/util/time_stamp.h"
#include "data/cheat_manager.h"
#include "data/data_manager.h"
#include "data/embedded_data_manager.h"
#include "data/game_data.h"
#include "data/records/user_data.h"
#include "lobby/leaderboard/leader_board_manager.h"
#include "lobby/tutorial/tutorial_manager.h"
#include "net/chat/network_chat_service.h"
#include "net/images/asset_management_service.h"
#include "persistence/accounts/deferred_deep_linking_manager.h"
#include "persistence/accounts/social_handle_manager.h"
#include "persistence/cache/cache_service.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/base/guard.h"
#include "services/ab_tests/ab_test_manager.h"
#include "services/analytics/analytic_events.h"
#include "services/analytics/analytics_service.h"
#include "services/attribution/mmp_service.h"
#include "services/cloud/ab_test_service.h"
#include "services/error_reporting/error_reporting_service.h"
#include "services/push/notification_service.h"
#include "services/startup/profile_manager.h"

namespace ludo {

void RestartManager::OnInstanceCreated() {
  AManager::OnInstanceCreated();
  // Gives the first return a starting point from this run. Otherwise a return without a stored
  // pause would be measured against a time from an earlier run.
  PreferenceManager::SetAppPausedTime(static_cast<double>(TimeStamp::SecondUTC()));
}

void RestartManager::OnAppPause(bool isPaused) {
  AnalyticEvents::SendEvent(isPaused ? AnalyticEvents::AppPaused : AnalyticEvents::AppResumed);
  // While either flag is set, a pause saves nothing and a return doesn't restart. The analytics
  // event has been sent by then in both cases.
  if (*ignoreHomeMode || *ignoreDuringAcountSync) return;
  const auto now = static_cast<double>(TimeStamp::SecondUTC());
  if (isPaused) {
    DataManager::Instance()->SaveUserData();
    PreferenceManager::SetAppPausedTime(now);
    return StorePlayTime();
  }
  std::optional<double> pausedAt = PreferenceManager::GetAppPausedTime();
  if (!pausedAt) Log::Error("The time at which the app was paused can't be read.");
  // An unreadable time counts as 0, which makes the pause as long as `now` itself, so this error
  // leans towards a restart.
  if (now - pausedAt.value_or(0) > restartTimeInSeconds) RestartApp();
}

void RestartManager::OnAppQuit() {
  StorePlayTime();
  AManager::OnAppQuit();
}

// Until the player is loaded, the stored time is the true one.
void RestartManager::StorePlayTime() {
  // `InstanceIfAny` is used so that storing the time doesn't make a data manager as a side effect.
  const DataManager* data = DataManager::InstanceIfAny();
  if (data && data->userData && data->userData->userDataInited) PreferenceManager::SetInGameTime(data->userData->InGameTime);
}

void RestartManager::RestartApp() {
  RestartAppWithoutResetData();
  GameData::Reset();
}

void RestartManager::RestartAppWithoutResetData() {
  AnalyticEvents::SendEvent(AnalyticEvents::GameRestarted);
  ClearManagers();
  StartupService::Instance();  // as at the program's start: it must be there before anybody has a wish for the lobby
  Scenes::Load("Loading");
}

namespace {

// Destroys the objects of the listed singletons. The fold over the comma operator runs from left
// to right, so the order of the list is the order of ending. `InstanceIfAny` skips a class without
// an instance, where `Instance` would make one only to destroy it.
template <class... T>
void End() {
  (
      [] {
        if (T* one = T::InstanceIfAny()) one->Object().DestroyNow();
      }(),
      ...);
}

}  // namespace

// The lists alone decide who ends here, since `End` doesn't ask `OutlivesRestart`. This class must
// stay out of them: ending it would destroy the object whose method is still running.
void RestartManager::ClearManagers() {
  Scenes::End();  // what the rest of this frame brings would make it ask those who are gone
  // Ending one may bring another back, so some come twice.
  End<TimerService, SoundManager, DialogManager, ToastMessageManager, DataManager, EmbeddedDataManager, CoroutineRunner,
      AssetManagementService, ErrorReportingService, NotificationService, AssetManager, ViewManager, PopupManager, StartupService,
      ToastMessageManager, EffectsManager, BezierAnimationsManager, MMPService, TimerService, TutorialManager, ABTestManager, ViewManager,
      ABTestService, AnalyticsService>();
  Guarded("Closing the database", CacheService::CloseConnection);  // one that can't be used must not leave the restart half done
  End<NetworkChatService, CheatManager, GameplayEventsManager, VFXManager, SocialHandleManager, DeferredDeepLinkingManager, ProfileManager,
      LeaderBoardManager>();
}

}  // namespace ludo
