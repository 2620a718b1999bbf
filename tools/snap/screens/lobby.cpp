// The lobby's own screens.

#include <cstdlib>

#include "data/records/user_profile.h"
#include "data/unfinished_match.h"
#include "lobby/main/game_lobby_controller.h"
#include "lobby/main/lobby_main_view.h"
#include "race/leader_board_manager.h"
#include "snap.h"

namespace ludo {
namespace {

const Snap lobbyFirst("lobby_first", "the lobby as a new player first sees it", [](GameStage& game) {
  // Has to come before Start, which brings the new player in. Set later, it would no longer keep
  // the tutorial away.
  game.SetAbValues({{"skipTutorial", 1}});
  game.Start();
  game.Wait(4);
});
const Snap lobby("lobby", "the lobby of a player who has come some way", [](GameStage& game) {
  game.StartInLobby({.level = 4, .exp = 50, .coins = 12450, .gems = 86, .cities = 2, .items = {{"key_green", 6}}});
  // The lobby starts with level 4 and 50 exp, and the record then goes up to level 5 and 140 exp.
  // The view is opened again afterwards so that it meets the new values; without that it would
  // still show those from the start.
  GameStage::User().level = 5;
  GameStage::User().exp += 90;
  // The leaderboard is filled and joined before the view opens, so the view finds the player
  // already taking part.
  LeaderBoardManager::Instance()->InitData(true, LobbyMainView::FirstLeaderBoardStartDelay);
  LeaderBoardManager::Instance()->JoinLeaderBoard();
  ViewManager::Instance()->Change<LobbyMainView>();
  game.Wait(6.5);
});
const Snap lobbyLast("lobby_last", "the lobby of a rich player in the last city; SNAP_CITIES=3 opens only three", [](GameStage& game) {
  const char* cities = std::getenv("SNAP_CITIES");
  // Without the variable the player gets 10 cities. `stoi` throws if the variable doesn't begin
  // with a number.
  game.StartInLobby({.level = 4, .coins = 12'345'678, .gems = 13'580, .cities = cities ? std::stoi(cities) : 10});
  GameStage::User().level = 48;
  ViewManager::Instance()->Change<LobbyMainView>();
  game.Wait(1);
});
const Snap rewardsShown("rewards", "what the last match has brought", [](GameStage& game) {
  game.StartInLobby({.level = 4});
  game.ComeBackFromMatch({.coins = 540, .gems = 3, .exp = 60, .items = {{GameLobbyController::BlueKeyId, 2}}});
  // This screen and the next differ only in their wait: the rewards still stand at 1.1 and fly at
  // 2.25. Keep the two set-ups alike, or they no longer show the same rewards.
  game.Wait(1.1);
});
const Snap rewardsFlying("rewards_flying", "the same on its way into the counters", [](GameStage& game) {
  game.StartInLobby({.level = 4});
  game.ComeBackFromMatch({.coins = 540, .gems = 3, .exp = 60, .items = {{GameLobbyController::BlueKeyId, 2}}});
  game.Wait(2.25);
});
const Snap matchWaits("match_waits", "a tap on Play while an unfinished match waits", [](GameStage& game) {
  game.StartInLobby({.level = 4});
  // The id marks a match as unfinished. It is set once the lobby is up, so that the tap on Play is
  // what runs into it.
  GameStage::User().lastUncompleteRoomId = "room 7";
  game.Tap("Play");
  game.Wait(1);
});
const Snap matchLost("match_waits_lost", "the same once the way back to it has failed", [](GameStage& game) {
  game.StartInLobby({.level = 4});
  GameStage::User().lastUncompleteRoomId = "room 7";
  // Has to come before the tap, because the answer to Play depends on whether the way back has
  // already failed.
  UnfinishedMatch::ReturnFailed();
  game.Tap("Play");
  game.Wait(1);
});
const Snap matchGivenUp("match_given_up", "whether to give up a match that can't be reached", [](GameStage& game) {
  game.StartInLobby({.level = 4});
  GameStage::User().lastUncompleteRoomId = "room 7";
  UnfinishedMatch::ReturnFailed();
  game.Tap("Play");
  // Goes one step further than match_waits_lost. The path names the dialog, so only a Cancel
  // button inside it is tapped.
  game.Tap("InfoDialog/Cancel");
  game.Wait(1);
});
const Snap profile("profile", "the player's profile", [](GameStage& game) {
  game.StartInLobby({.level = 4, .exp = 50});
  game.Tap("Items/ProfileTab");
  game.Wait(1);
});

}  // namespace
}  // namespace ludo
