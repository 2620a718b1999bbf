// What a new player meets: the tutorial, the choice of name and picture, and the first levels.

#include "persistence/prefs/preference_manager.h"
#include "services/localisation/localization_service.h"
#include "snap.h"
#include "support/tutorial_player.h"

namespace ludo {
namespace {

void ShowTutorialStep(GameStage& app, const std::string& step, double seconds = 1) {
  app.Start();
  TutorialPlayer(app).PlayToStep(step);
  app.Wait(seconds);
}

const Snap tutorialLobby("tutorial_lobby", "the welcome at the first launch", [](GameStage& app) { ShowTutorialStep(app, "welcome", 4); });
const Snap tutorialMatch("tutorial_match", "the first roll", [](GameStage& app) { ShowTutorialStep(app, "rollSix"); });
const Snap tutorialWay("tutorial_way", "the way home", [](GameStage& app) { ShowTutorialStep(app, "wayHome", 3); });
const Snap tutorialCity("tutorial_city", "the last step", [](GameStage& app) { ShowTutorialStep(app, "firstCity", 2); });

const Snap userInfo("user_info", "the first choice of name and picture", [](GameStage& app) {
  app.StartInLobby({.name = "Guest_4821", .hasChosenName = false});
  app.Tap("LobbyMainView/PlayerInfo");
  app.Wait(1);
});

void GainLevel(GameStage& app, int level) {
  app.StartInLobby({.level = level - 1});
  app.ComeBackFromMatch({.exp = DataManager::Instance()->GetExpSumToReachLevel(level) - app.User().exp});
  app.WaitFor("LevelUpDialog/Level");
}

const Snap levelUp("level_up", "a level with a new mode and rewards", [](GameStage& app) {
  GainLevel(app, 4);
  app.WaitFor(LocalizationService::TapToContinue);
  app.Wait(0.6);
});
const Snap levelUpBurst("level_up_burst", "the star explodes", [](GameStage& app) {
  GainLevel(app, 4);
  app.Wait(2);
});

// TEMP
const Snap tutFilm("tut_film", "", [](GameStage& app) {
  if (getenv("V")) app.SetAbValues({{"skipTutorial", atoi(getenv("V"))}});
  app.Start();
  TutorialPlayer player(app);
  int n = 0;
  std::string last;
  player.PlayUntil([&] {
    std::string s = player.Step();
    if (last == "goHome" && app.IsInLobby()) {
      last = "";
      app.ComeBackFromMatch({.coins = 1000, .exp = 16, .items = {{"6576c8dd79a6044862b3f740", 1}}});
    }
    if (s == "cityAppears")
      for (int i = 0; i < 5; i++) {
        app.Wait(1);
        app.SavePicture("/tmp/tutorial/g" + std::to_string(i) + ".png");
      }
    if (s != last && !s.empty()) {
      last = s;
      printf("%.1f %s\n", Time::Now(), s.c_str());
      for (int i = 0; i < (s == "welcome" || s == "wayHome" || s == "cityAppears" ? 150 : 36) && player.Step() == s; i++) app.Frames();
      char name[99];
      snprintf(name, 99, "/tmp/tutorial/f%02d.png", n++);
      if (player.Step() == s) app.SavePicture(name);
    }
    return s == (getenv("END") ? getenv("END") : "firstCity");
  });
});
const Snap luFilm("lu_film", "", [](GameStage& app) {
  GainLevel(app, atoi(getenv("L")));
  int n = 0;
  for (double t : {0.35, 0.9, 0.45, 0.4, 1.9, 1.2, 1.0, 1.2, 0.9, 0.35, 0.3, 1.5}) {
    app.Wait(t);
    char name[99];
    snprintf(name, 99, "/tmp/tutorial/l%02d.png", n++);
    app.SavePicture(name);
  }
});
const Snap tutJ("tut_j", "", [](GameStage& app) {
  app.clock->SetFrameMicros(100'000);
  app.Start();
  TutorialPlayer(app).PlayUntil([] { return testing::Test::HasFailure(); });
});
// END TEMP

}  // namespace
}  // namespace ludo
