/*
 * Sends the app into the background or restarts it from a dialog, and checks what is kept, what is
 * reset and what stops running. The fixture loads a busy play scene, and the loading scene holds
 * only a picture, so the active scene's name tells whether a restart took place. Saved preferences
 * must survive a restart, while data in memory starts afresh.
 */
#include "services/startup/restart_manager.h"

#include "core/managers/startup_service.h"
#include "core/ui/dialog_manager.h"
#include "core/ui/info_dialog.h"
#include "data/data_manager.h"
#include "data/game_data.h"
#include "data/records/user_data.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/scene/camera.h"
#include "platform/ui/canvas.h"
#include "services/startup/timer_service.h"
#include "support/ui_driver.h"

namespace ludo {
namespace {

// Keeps a scene busy with a routine that never ends.
struct Restless : Component {
  // Static, so the count can still be read when the scene and its component are gone.
  inline static AppStatic<int> frames;
  void OnStart() override { StartRoutine(GoOn()); }
  Routine GoOn() {
    for (;; ++*frames) co_yield NextFrame();
  }
};

class RestartTest : public AppTest {
 protected:
  RestartTest() {
    Scenes::Register("Loading", [](SceneObject& root) { root.AddChild("Loading picture"); });
    Scenes::Register("Play", [](SceneObject& root) {
      root.AddChild("Camera").Add<Camera>();
      InfoDialog::Build(Canvas::New(root).Object());
      root.AddChild("Restless").Add<Restless>();
    });
    // The result isn't used; the call makes sure that the manager exists before the app is
    // suspended.
    RestartManager::Instance();
    Scenes::Load("Play");
    Frames(2);
  }
  void SpendInBackground(double seconds) {
    engine.SetSuspended(true);
    // A frame runs while suspended, so that the pause is handled before the clock jumps. The clock
    // counts microseconds, and two hours are 7.2 billion of them, too many for 32 bits.
    Frames();
    clock->Advance(static_cast<int64_t>(seconds * 1e6));
    engine.SetSuspended(false);
    Frames(3);
  }
};

TEST_F(RestartTest, APauseBeforeThePlayerIsLoadedKeepsThePlayTime) {
  // The user data isn't marked as loaded here, so the pause must not write its play time over the
  // stored 5000.
  PreferenceManager::SetInGameTime(5000);
  SpendInBackground(1);
  EXPECT_EQ(PreferenceManager::GetInGameTime(), 5000);
}

TEST_F(RestartTest, EndsWhatRanAndKeepsWhatWasSaved) {
  DataManager::Instance()->userData->InGameTime = 100;
  TimerService::Instance()->InitAllTimers();
  Wait(2.5);
  EXPECT_EQ(DataManager::Instance()->userData->InGameTime, 102);
  // From here on a pause may store the play time, and the 102 seconds counted so far are what the
  // store holds after the restart.
  DataManager::Instance()->userData->userDataInited = true;
  SpendInBackground(1);
  PreferenceManager::SetMusicOn(false);
  GameData::IsOffline() = true;
  // The restart is started by a button of a dialog, which the restart destroys.
  int framesBefore = 0;
  const auto restart = [&] {
    RestartManager::Instance()->RestartApp();
    // Read after the restart call, so that any later frame of the old routine shows as a
    // difference.
    framesBefore = *Restless::frames;
  };
  DialogManager::Instance()->Show<InfoDialog>(InfoDialog::ConstructParameters("Restart?", "", "Yes", restart, "No", nullptr));
  Wait(1);
  Tap("Yes");

  EXPECT_EQ(Scenes::ActiveName(), "Loading");
  EXPECT_FALSE(GameData::IsOffline());
  EXPECT_FALSE(PreferenceManager::IsMusicOn());
  EXPECT_EQ(PreferenceManager::GetInGameTime(), 102);
  Wait(3);
  EXPECT_EQ(*Restless::frames, framesBefore) << "the old scene goes on without its managers";
  EXPECT_EQ(DataManager::Instance()->userData->InGameTime, 0) << "a timer of the old life still counts";
  // The next match can already choose the lobby's next view, and that choice must be kept.
  StartupService::Instance()->SetNextView("ShopView");
  Frames(2);
  EXPECT_EQ(StartupService::Instance()->nextView, "ShopView");
  // The message is only built on failure, so front() isn't called on an empty list.
  EXPECT_TRUE(errors.empty()) << errors.front();
}

TEST_F(RestartTest, ComesAfterMoreThanAnHourInTheBackground) {
  const struct {
    const char* when;
    double seconds;
    bool isBuying, restarts;
  } cases[] = {{"a short break", 600, false, false},
               {"just within the hour", 3599, false, false},
               {"two hours in the store's screen", 7200, true, false},
               {"across midnight", 75 * 60, false, true}};
  clock->SetUtc(clock->Utc() + int64_t{22} * 3600 * 1'000'000);
  for (const auto& one : cases) {
    SCOPED_TRACE(one.when);
    *RestartManager::ignoreHomeMode = one.isBuying;
    SpendInBackground(one.seconds);
    EXPECT_EQ(Scenes::ActiveName(), one.restarts ? "Loading" : "Play");
  }
}

}  // namespace
}  // namespace ludo
