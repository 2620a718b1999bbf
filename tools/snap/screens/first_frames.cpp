// Each of these ends with the very first frame of a scene or page. A strip then shows the ten frames that follow: snap lobby_opens OUT.png
// 540 960 10

#include "platform/object/scenes.h"
#include "services/consent/gdpr_consent_checker.h"
#include "snap.h"

namespace ludo {
namespace {

// Stops as soon as the scene with this name is the active one and adds no wait of its own. Any
// wait after it would lose the first frame. A scene that doesn't come within the limit of 60 ends
// the wait with its name in the message.
void RunInto(GameStage& game, const std::string& scene) {
  game.WaitUntil([&] { return Scenes::ActiveName() == scene; }, 60, "the scene " + scene);
}

const Snap firstLobby("lobby_opens_first", "the first frame of the lobby at the first launch", [](GameStage& game) {
  // The test value and the consent have to be in place before Launch, since the way to the lobby
  // is decided during the launch.
  game.SetAbValues({{"skipTutorial", 1}});
  LocalConsentService::Remember(true);
  game.Launch();
  RunInto(game, "MainScreen");
});
const Snap laterLobby("lobby_opens", "the first frame of the lobby at a later launch", [](GameStage& game) {
  // Prepare and Launch are called one by one here, so that RunInto can stop right at the change of
  // scene.
  game.Prepare({.level = 4, .cities = 3});
  game.Launch();
  RunInto(game, "MainScreen");
});
const Snap lobbyAgain("lobby_opens_again", "the first frame of the lobby after a match", [](GameStage& game) {
  game.StartInLobby({.level = 4, .cities = 3});
  game.ComeBackFromMatch({.coins = 300});
});
const Snap matchOpens("match_opens", "the first frame of a match", [](GameStage& game) {
  game.StartInLobby({.level = 4, .cities = 3});
  game.StartMatch();
});
const Snap roomOpens("room_opens", "the first frame of a friends' room", [](GameStage& game) {
  game.StartInLobby({.level = 12, .cities = 4});
  game.Tap("FriendsAndLocal");
  // Lets the page with the Create button settle before the tap. This wait does no harm, because
  // the frame that counts comes only after the next tap.
  game.Wait(1);
  game.Tap("Create");
  RunInto(game, "Ludo");
});
const Snap setupOpens("setup_opens", "the first frame of the online set-up", [](GameStage& game) {
  game.StartInLobby({.level = 12, .cities = 4});
  // The tap is the last step on purpose. The page that it opens is caught as it begins.
  game.Tap("Play");
});
const Snap friendsOpens("friends_setup_opens", "the first frame of the set-up with friends", [](GameStage& game) {
  game.StartInLobby({.level = 12, .cities = 4});
  game.Tap("FriendsAndLocal");
});
const Snap shopOpens("shop_opens", "the first frame of the shop", [](GameStage& game) {
  game.StartInLobby({.level = 5, .cities = 3});
  game.Tap("ShopTab");
});

}  // namespace
}  // namespace ludo
