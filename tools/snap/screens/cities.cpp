// The way through the cities.

#include "data/records/config_data.h"
#include "lobby/cities/room_unlock_dialog.h"
#include "lobby/main/game_lobby_controller.h"
#include "snap.h"

namespace ludo {
namespace {

// Shared by several screens and therefore const. A screen that needs another city changes a copy.
const PreparedPlayer traveller{.level = 9, .coins = 12450, .gems = 86, .cities = 5, .items = {{"key_saffron", 7}, {"key_clay", 3}}};

// Four blue keys in store and one from the match make five. The return from the match has to bring
// the last one, because city_unlock then waits for the chest that this sets off.
void WinTheLastKey(GameStage& game) {
  game.StartInLobby({.level = 2, .items = {{GameLobbyController::BlueKeyId, 4}}});
  game.ComeBackFromMatch({.items = {{GameLobbyController::BlueKeyId, 1}}});
}

const Snap cities("cities", "the carousel, with cities that are open ahead", [](GameStage& game) {
  PreparedPlayer player = traveller;
  player.city = "timbuktu";
  game.StartInLobby(player);
  game.Wait(3);
});
const Snap cityLocked("city_locked", "the next city, with the keys that it costs", [](GameStage& game) {
  game.StartInLobby(traveller);
  game.Drag("RoomSelection/Scroll", {0, -420}, 1.5);
  game.Wait(1);
});
const Snap cityUnlock("city_unlock", "a new city has burst its lock", [](GameStage& game) {
  WinTheLastKey(game);
  game.WaitFor("RoomUnlock/Chest");
  // The time counts from the moment the chest appears, not from the return to the lobby, so a
  // slower start doesn't shift the picture.
  game.Wait(0.75);
});
const Snap firstCity("first_city", "the first city has built itself up", [](GameStage& game) {
  game.StartInLobby({.items = {{GameLobbyController::BlueKeyId, 1}}});
  // Here no match brings the key. The player already owns it, and the controller is asked directly
  // to show the unlocking.
  GameLobbyController::Instance()->ShowLocationUnlock();
  game.Wait(6.6);
});
const Snap cityRewards("city_rewards", "what a city costs and gives", [](GameStage& game) {
  game.StartInLobby(traveller);
  game.Tap("CityInfo");
  game.Wait(1);
});
const Snap cityKeys("city_keys", "the keys that the next city costs", [](GameStage& game) {
  game.StartInLobby(traveller);
  game.Tap("KeyBar");
  game.Wait(1);
});
const Snap cityDialog("city_dialog", "the dialog that announces a city", [](GameStage& game) {
  game.StartInLobby(traveller);
  // Index 4 is the fifth room of the configuration. The dialog is opened by hand, after the lobby
  // has started, since both the dialog manager and the configuration are needed.
  DialogManager::Instance()->Show<RoomUnlockDialog>(RoomUnlockDialog::ConstructParameters(game.Config().roomsData[4]));
  game.Wait(1.3);
});

}  // namespace
}  // namespace ludo
