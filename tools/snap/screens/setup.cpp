// The screens on which a match is set up.

#include "snap.h"

namespace ludo {
namespace {

void OpenSetup(GameStage& game, const std::string& button, int level) {
  game.StartInLobby({.level = level, .coins = 12450, .cities = level > 4 ? 4 : 1});
  game.Tap(button);
  game.Wait(0.5);
}

void RaiseStake(GameStage& game, int steps) {
  for (int i = 0; i < steps; i++) game.Tap("Stakes/Plus");
}

const Snap setupSnap("setup", "the online set-up with a high stake", [](GameStage& game) {
  OpenSetup(game, "Play", 12);
  RaiseStake(game, 3);
  game.Wait(1.5);
});

const Snap setupStepSnap("setup_step", "the moment of a step to the highest stake", [](GameStage& game) {
  OpenSetup(game, "Play", 15);
  game.Tap("FourPlayers");
  RaiseStake(game, 4);
  game.Wait(0.15);
});

const Snap setupLockedSnap("setup_locked", "a beginner's online set-up, at a stake that is locked", [](GameStage& game) {
  OpenSetup(game, "Play", 2);
  RaiseStake(game, 1);
  game.Wait(1.5);
});

const Snap setupModesSnap("setup_modes", "what the game modes are about", [](GameStage& game) {
  OpenSetup(game, "Play", 4);
  game.Tap("ModeTooltip");
  game.Wait(1);
});

const Snap setupFriendsSnap("setup_friends", "creating or joining a room", [](GameStage& game) { OpenSetup(game, "FriendsAndLocal", 4); });

const Snap roomCodeSnap("room_code", "a friends' room that waits for its guests", [](GameStage& game) {
  OpenSetup(game, "FriendsAndLocal", 4);
  game.Tap("Create");
  game.WaitFor("RoomCodeDialog");
  game.Wait(1.5);
});

const Snap setupBotsSnap("setup_bots", "a match against two bots", [](GameStage& game) {
  OpenSetup(game, "FriendsAndLocal", 4);
  game.Tap("PlayerModes/Bots");
  game.Wait(0.5);
  game.Tap("Bots2");
  game.Wait(1);
});

const Snap sandboxSnap("sandbox", "the rules set by hand", [](GameStage& game) {
  OpenSetup(game, "Sandbox", 4);
  game.Tap("Two Dice/Check");
  game.Tap("Rocket Tiles Count/More");
  game.Wait(0.5);
});

}  // namespace
}  // namespace ludo
