#pragma once

#include "core/singletons/mono_singleton.h"

namespace ludo {

// Brings the app back to its loading scene as if it had just started: by itself after more than an hour in the background, and when the
// player changes accounts. It survives its own restarts. Loading makes it, since nothing else in normal play asks for it.
class RestartManager : public AManager<RestartManager> {
 public:
  bool OutlivesRestart() const override { return true; }
  static constexpr int restartTimeInSeconds = 3600;
  // While one of these is set, going to the background and coming back are only reported: the store's own screen is open, or an account
  // is being replaced.
  inline static AppStatic<bool> ignoreHomeMode, ignoreDuringAcountSync;

  void OnInstanceCreated() override;
  void OnAppPause(bool isPaused) override;
  void OnAppQuit() override;

  void RestartApp();
  // Keeps what the running match is about.
  void RestartAppWithoutResetData();
  // Ends the app-wide managers and the database. The next use of one makes it anew.
  void ClearManagers();
  // Empties the device of everything that the game has stored there, and starts it anew.
  void ForgetAll();

 private:
  static void StorePlayTime();
};

}  // namespace ludo
