#include "services/startup/restart_manager.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>

#include "core/managers/startup_service.h"
#include "core/util/time_stamp.h"
#include "data/data_manager.h"
#include "data/game_data.h"
#include "data/records/user_data.h"
#include "persistence/cache/cache_service.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/base/guard.h"
#include "platform/device/device.h"
#include "services/analytics/analytic_events.h"

namespace ludo {

void RestartManager::OnInstanceCreated() {
  AManager::OnInstanceCreated();
  PreferenceManager::SetAppPausedTime(static_cast<double>(TimeStamp::SecondUTC()));
}

void RestartManager::OnAppPause(bool isPaused) {
  AnalyticEvents::SendEvent(isPaused ? AnalyticEvents::AppPaused : AnalyticEvents::AppResumed);
  if (*ignoreHomeMode || *ignoreDuringAcountSync) return;
  const auto now = static_cast<double>(TimeStamp::SecondUTC());
  if (isPaused) {
    DataManager::Instance()->SaveUserData();
    PreferenceManager::SetAppPausedTime(now);
    return StorePlayTime();
  }
  std::optional<double> pausedAt = PreferenceManager::GetAppPausedTime();
  if (!pausedAt) Log::Error("The time at which the app was paused can't be read.");
  if (now - pausedAt.value_or(0) > restartTimeInSeconds) RestartApp();
}

void RestartManager::OnAppQuit() {
  StorePlayTime();
  AManager::OnAppQuit();
}

// The play time in memory is valid only after the player has been loaded. Until then the stored time must stay.
void RestartManager::StorePlayTime() {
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
  StartupService::Instance();  // as at the program's start: it must exist before the first `SetNextView`
  Scenes::Load("Loading");
}

void RestartManager::ClearManagers() {
  Scenes::End();  // otherwise the scene would use the destroyed managers in the rest of this frame
  const auto next = [] {
    const auto all = Scenes::Kept().GetAllInChildren<ASingleton>();
    const auto one = std::ranges::find_if(all, [](const ASingleton* one) { return !one->OutlivesRestart(); });
    return one == all.end() ? nullptr : *one;
  };
  while (ASingleton* one = next()) one->Object().DestroyNow();     // destroying one may create another one again
  Guarded("Closing the database", CacheService::CloseConnection);  // an unusable database must not stop the restart halfway
}

// The folder can be chosen on the command line, so one that is plainly not the game's own is left alone. Links are removed, not followed.
static void EmptyDataFolder() {
  namespace fs = std::filesystem;
  std::error_code error;
  const fs::path folder = fs::canonical(Device::DataFolder(), error);
  if (error) return;
  const char* home = std::getenv("HOME");
  if (folder == folder.root_path() || (home && fs::equivalent(folder, home, error)))
    return Log::Error("The data folder " + folder.string() + " is not the game's own and is not emptied.");
  const std::vector<fs::directory_entry> entries(fs::directory_iterator(folder, error), {});
  for (const fs::directory_entry& entry : entries) {
    fs::remove_all(entry.path(), error);
    if (error) Log::Error("Can't delete " + entry.path().string() + ": " + error.message());
  }
}

// The database is closed first. Otherwise a write that is still under way could create its file again.
void RestartManager::ForgetAll() {
  DataManager::Instance()->ResetDB();
  ClearManagers();
  EmptyDataFolder();
  PreferenceManager::DeleteAll();
  GameData::Reset();
  StartupService::Instance();  // must exist before the first `SetNextView`
  Scenes::Load("Loading");
}

}  // namespace ludo
