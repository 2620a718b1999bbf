#pragma once

#include "core/singletons/mono_singleton.h"

namespace ludo {

// Brings the app back to its loading scene as if it had just started: by itself after more than an hour in the background, and when the
// player changes accounts. It survives its own restarts. The loading scene creates it, because no other code would do so in time.
class RestartManager : public AManager<RestartManager> {
 public:
  bool OutlivesRestart() const override { return true; }
  static constexpr int restartTimeInSeconds = 3600;
  // While one of these is set, the app doesn't restart after a long time in the background, because the store's own screen is open or an
  // account is being replaced. Pauses are then only reported to analytics.
  inline static AppStatic<bool> ignoreHomeMode, ignoreDuringAcountSync;

  // Set before a restart that is to bring fresh data from the backend. The next run then waits for the backend's answers, however slow they
  // are. With the data stored on the device, that run would be out of date again, and would have to restart for the same reason.
  inline static AppStatic<bool> isForBackend;

  void OnInstanceCreated() override;
  void OnAppPause(bool isPaused) override;
  void OnAppQuit() override;

  void RestartApp();
  // Restarts the app, but keeps the data of the running match.
  void RestartAppWithoutResetData();
  // Destroys the app-wide managers and closes the database. The next use of a manager makes it anew.
  void ClearManagers();
  // Deletes everything that the game has stored on the device, and restarts the game.
  void ForgetAll();

 private:
  static void StorePlayTime();
};

}  // namespace ludo
