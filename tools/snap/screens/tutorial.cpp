// What a new player meets: the tutorial, the choice of name and picture, and the first levels.

#include <cstdlib>

#include "core/localisation/localization_service.h"
#include "data/records/user_profile.h"
#include "snap.h"
#include "support/tutorial_player.h"

namespace ludo {
namespace {

// Plays the tutorial from the launch up to `step` and stops there. Values for variants must be set
// before this call, because it starts the game.
void ShowTutorialStep(GameStage& app, const std::string& step, double seconds = 1) {
  app.Start();
  TutorialPlayer(app).PlayToStep(step);
  app.Wait(seconds);
}

const Snap tutorialLobby("tutorial_lobby", "the welcome at the first launch", [](GameStage& app) { ShowTutorialStep(app, "welcome", 4); });
const Snap tutorialSettings("tutorial_settings", "the way to log in, open at the first launch", [](GameStage& app) {
  ShowTutorialStep(app, "welcome", 4);
  app.TapAndWait("TopBar/Settings");
});
// The variable is read when the snap is played, so another step needs no rebuild.
const Snap tutorialMatch("tutorial_match", "the first roll; SNAP_STEP chooses another step",
                         [](GameStage& app) { ShowTutorialStep(app, std::getenv("SNAP_STEP") ? std::getenv("SNAP_STEP") : "rollSix"); });
const Snap tutorialWay("tutorial_way", "the way home", [](GameStage& app) { ShowTutorialStep(app, "wayHome", 3); });
const Snap tutorialToken("tutorial_token", "the variant in which tokens are tapped", [](GameStage& app) {
  // Set before ShowTutorialStep starts the game, since the variant shapes the tutorial from its
  // beginning.
  app.SetAbValues({{"skipTutorial", 1}});
  ShowTutorialStep(app, "capture");
});
const Snap tutorialWelcome("tutorial_welcome", "the variant that begins in the match", [](GameStage& app) {
  app.SetAbValues({{"skipTutorial", 0}});
  ShowTutorialStep(app, "welcome");
});
const Snap tutorialCity("tutorial_city", "the last step", [](GameStage& app) {
  app.Start();
  TutorialPlayer player(app);
  player.declines = true;
  // Plays only until the match could be started. Its end is then supplied by ComeBackFromMatch
  // with 200 coins, and the same player object goes on to the last step.
  player.PlayUntil([&] { return app.IsShown("SelectModeView/Start"); });
  app.ComeBackFromMatch({.coins = 200});
  player.PlayToStep("firstCity");
  app.Wait(2);
});

// No wait after the tap, so that the gift is caught as it sets off.
const Snap firstGift("first_gift", "the first city's gift begins to fly in", [](GameStage& app) {
  tutorialCity.play(app);
  app.Tap("Ok");
});

const Snap userInfo("user_info", "the first choice of name and picture", [](GameStage& app) {
  app.StartInLobby({.name = "Guest_4821", .hasChosenName = false});
  app.Tap("LobbyMainView/PlayerInfo");
  app.Wait(1);
});

// Starts one level lower and comes back from a match with just the experience that is missing. For
// level 4, the player begins at 3 and gains the sum needed for 4 minus what he already has, so
// exactly one level is gained.
void GainLevel(GameStage& app, int level) {
  app.StartInLobby({.level = level - 1});
  app.ComeBackFromMatch({.exp = DataManager::Instance()->GetExpSumToReachLevel(level) - app.User().exp});
  app.WaitFor("LevelUpDialog/Level");
}

const Snap levelUp("level_up", "a level with a new mode and rewards", [](GameStage& app) {
  GainLevel(app, 4);
  // The line to continue appears at the end of the animation, however many rewards there are, so
  // it is a better mark than a fixed time.
  app.WaitFor(LocalizationService::TapToContinue);
  app.Wait(0.6);
});
const Snap levelUpPlain("level_up_plain", "a level with rewards only", [](GameStage& app) {
  GainLevel(app, 39);
  app.WaitFor(LocalizationService::TapToContinue);
  app.Wait(0.6);
});
const Snap levelUpBurst("level_up_burst", "the star explodes", [](GameStage& app) {
  GainLevel(app, 4);
  // Doesn't wait for the line to continue: the burst comes before it.
  app.Wait(2);
});

}  // namespace
}  // namespace ludo
