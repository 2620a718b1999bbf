// The screens on which a match is set up.

#include "platform/ui/scroll_view.h"
#include "snap.h"

namespace ludo {
namespace {

// Players above level 4 get four cities and the rest one, so the snaps that pass 4 still see a
// beginner's choice.
void OpenSetup(GameStage& game, const std::string& button, int level) {
  game.StartInLobby({.level = level, .coins = 12450, .cities = level > 4 ? 4 : 1});
  game.Tap(button);
  game.Wait(0.5);
}

// Counts from the stake that the page opens with, so the stake reached depends on the level and
// coins given to OpenSetup.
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
  // Short enough to catch the last step while it still moves; the other stakes are given 1.5
  // seconds to settle.
  game.Wait(0.15);
});

const Snap setupLockedSnap("setup_locked", "a beginner's online set-up, at a stake that is locked", [](GameStage& game) {
  OpenSetup(game, "Play", 2);
  // At level 2, a single step up already leads to a locked stake.
  RaiseStake(game, 1);
  game.Wait(1.5);
});

const Snap cheaperCitySnap("setup_cheaper_city", "too poor for the second city, and led to the first", [](GameStage& game) {
  // OpenSetup gives plenty of coins, so the lobby is started by hand here. 150 coins don't pay for
  // the second city, and the tap on Start leads to the first one instead of into a match.
  game.StartInLobby({.level = 6, .coins = 150, .cities = 2});
  game.Tap("Play");
  game.Wait(0.5);
  game.Tap("Start");
  game.Wait(0.5);
});

const Snap withoutCoinsSnap("setup_without_coins", "no coins for any city, and the gift is taken", [](GameStage& game) {
  // The next daily gift is an hour away, so it can't make up for the missing coins.
  game.StartInLobby({.level = 6, .coins = 50, .secondsToDailyGift = 3600, .isOnline = false});
  game.Tap("Play");
  game.Wait(0.5);
  game.Tap("Start");
  game.Wait(0.5);
});

const Snap setupModesSnap("setup_modes", "what the game modes are about", [](GameStage& game) {
  OpenSetup(game, "Play", 4);
  game.Tap("ModeTooltip");
  game.Wait(1);
});

const Snap setupFriendsSnap("setup_friends", "creating or joining a room", [](GameStage& game) { OpenSetup(game, "FriendsAndLocal", 4); });

void OpenRoom(GameStage& game) {
  OpenSetup(game, "FriendsAndLocal", 4);
  game.Tap("Create");
  // The room has to be created before its dialog appears, so this waits for the dialog and not for
  // a fixed time.
  game.WaitFor("RoomCodeDialog");
  game.Wait(1.5);
}

const Snap roomCodeSnap("room_code", "a friends' room that waits for its guests", OpenRoom);

const Snap roomReadySnap("room_ready", "the same once a friend has come", [](GameStage& game) {
  OpenRoom(game);
  OtherDevice ben(game);
  // The code is read from the user's screen while the lambda is being made, and is carried into
  // Ben's steps as a copy. The room must therefore be open by now, which OpenRoom sees to.
  ben.Do([code = game.TextOf("RoomCodeDialog/Number")](GameStage& his) {
    his.StartInLobby({.name = "Ben", .level = 4});
    his.TapAndWait("FriendsAndLocal", 0.5);
    his.Tap("RoomCode");
    his.Type(code);
    his.Tap("Join");
  });
  // The Start button shows up in the host's dialog only when a guest has arrived, which makes it
  // the sign that Ben is in.
  game.WaitFor("RoomCodeDialog/Start");
  game.Wait(1.5);
});

// Joins a room that Ben has made. Ben's phone has been asleep for so many seconds.
void JoinAbsentHost(GameStage& game, double seconds) {
  // Declared for the whole function, because the same device is needed twice: first to make the
  // room, later to fall asleep.
  OtherDevice ben(game);
  std::string code;
  // The code comes out through the captured reference, so these steps must be finished before it
  // is typed in below.
  ben.Do([&](GameStage& his) {
    his.StartInLobby({.name = "Ben", .level = 4});
    his.TapAndWait("FriendsAndLocal", 0.5);
    his.Tap("Create");
    his.WaitFor("RoomCodeDialog/Number");
    code = his.TextOf("RoomCodeDialog/Number");
  });
  OpenSetup(game, "FriendsAndLocal", 4);
  game.Tap("RoomCode");
  game.Type(code);
  game.Tap("Join");
  game.WaitFor("RoomCodeDialog/Number");
  game.Wait(1);
  // Ben falls asleep only after the user is in the room and sees its number. `seconds` counts from
  // here.
  ben.Do([](GameStage& his) { his.engine.SetSuspended(true); });
  game.Wait(seconds);
}

// 15 seconds are still a short absence. After the 75 of the next snap, the host has been given up
// and another player may start.
const Snap roomHostAwaySnap("room_host_away", "a friends' room whose host is away for a moment",
                            [](GameStage& game) { JoinAbsentHost(game, 15); });
const Snap roomHostGoneSnap("room_host_gone", "the same once somebody else can start the match",
                            [](GameStage& game) { JoinAbsentHost(game, 75); });

const Snap setupBotsSnap("setup_bots", "a match against two bots", [](GameStage& game) {
  OpenSetup(game, "FriendsAndLocal", 4);
  game.Tap("PlayerModes/Bots");
  game.Wait(0.5);
  game.Tap("Bots2");
  game.Wait(1);
});

// Taps five checks, then the plus buttons: three times for rockets and twice for silver dice. Each
// tap changes the page as the last one left it, so calling this twice wouldn't give the same
// rules.
void InventAGame(GameStage& game) {
  OpenSetup(game, "Sandbox", 4);
  // The names are the widgets' own, so a renamed card in the sandbox breaks this list.
  for (const char* card : {"Local", "Player 3", "Two Dice", "Capture To Home", "One Token"}) game.Tap(std::string(card) + "/Check");
  for (const char* tile : {"Rocket", "Rocket", "Rocket", "Silver Dice", "Silver Dice"})
    game.Tap(std::string(tile) + (tile == std::string("Rocket") ? " Tiles Count/More" : " Count/More"));
}

const Snap sandboxSnap("sandbox", "the rules set by hand", [](GameStage& game) {
  InventAGame(game);
  // InventAGame has already tapped this check, so the second tap turns it back.
  game.Tap("Player 3/Check");
  game.Wait(0.5);
});

const Snap sandboxFirstSnap("sandbox_first", "the same page as it opens", [](GameStage& game) { OpenSetup(game, "Sandbox", 4); });

const Snap sandboxEndSnap("sandbox_end", "the lower end of that page", [](GameStage& game) {
  InventAGame(game);
  // Position 0 is the lower end of the scroll view.
  game.Get<ScrollView>("Cards").SetVerticalPosition(0);
  game.Wait(0.5);
});

}  // namespace
}  // namespace ludo
