#pragma once

#include "engine/room/ludo_network_game_room.h"
#include "game/lobby/lobby_stage.h"
#include "match/controller/ludo_game_controller.h"
#include "match/seats/ludo_player.h"
#include "platform/object/scenes.h"
#include "support/test_backend.h"

namespace ludo {

// What a player chooses on the set-up screen.
struct MatchChoice {
  std::string gameMode = "Quick";
  int playersCount = 2;
  int stakeSteps = 0;  // steps above the lowest stake
};

// The real app, with functions for tests that enter matches as a player does. The static ones refer to the device that is running at the
// moment.
class AppMatchStage : public LobbyStage {
 public:
  static LudoGameController& Match() { return dynamic_cast<LudoGameController&>(*GameController::Instance()); }
  static std::shared_ptr<LudoNetworkGameRoom> Room() {
    auto* match = dynamic_cast<LudoGameController*>(GameController::InstanceIfAny());
    return match ? match->CurrentRoom() : nullptr;
  }
  static bool IsStarted() { return Room() && Room()->GameStarted() && Match().OwnerPlayer(); }
  // Throws when no player with this name has a seat.
  static LudoPlayer& SeatOf(const std::string& name) {
    for (LudoPlayer* seat : Match().LudoPlayers())
      if (seat->PlayerName == name) return *seat;
    throw std::runtime_error(name + " has no seat");
  }

  // Goes from the lobby to the set-up screen and makes the choice. Only "Start" is left to tap.
  static void Choose(GameStage& device, const MatchChoice& choice = {}) {
    device.Tap("Play");
    device.Wait(0.5);
    for (int i = 0; i < choice.stakeSteps; i++) device.Tap("Stakes/Plus");
    device.Tap(choice.playersCount == 2 ? "TwoPlayer" : "FourPlayers");
    device.Tap("GameModes/" + choice.gameMode);
  }
  // Goes from the lobby into a match that has begun. The opponents are bots, unless another player is searching for the same match.
  bool Play(const MatchChoice& choice = {}) {
    Choose(*this, choice);
    Tap("Start");
    return WaitUntil(IsStarted, 30, "the start");
  }
  // Goes from the lobby into a match against one bot on this device.
  bool PlayAgainstTheComputer() {
    TapAndWait("FriendsAndLocal", 0.5);
    Tap("Bots");
    Tap("Start");
    return WaitUntil(IsStarted, 30, "a match against the computer");
  }
  // Goes from the lobby into a new room that waits for friends. Returns its code.
  static std::string OpenFriendsRoom(GameStage& device) {
    device.TapAndWait("FriendsAndLocal", 0.5);
    device.Tap("Start");
    device.WaitFor("RoomCodeDialog/Number");
    return device.TextOf("RoomCodeDialog/Number");
  }
  // Goes from the lobby to the room with this code. Ends right after the tap on "Join".
  static void JoinFriendsRoom(GameStage& device, const std::string& code) {
    device.TapAndWait("FriendsAndLocal", 0.5);
    device.Tap("RoomCode");
    device.Type(code);
    device.Tap("Join");
  }
  // Gives the places to all others before the player, who then sees the result.
  void Lose() {
    for (LudoPlayer* seat : Match().LudoPlayers())
      if (seat != Match().OwnerPlayer()) Room()->AddFinishedPlayer(seat->SlotIndex);
    ASSERT_TRUE(WaitFor("GameFinishDialog/PlayAgain"));
    Wait(2);
  }
  void Quit() {
    Tap("Exit");
    Tap("Quit");
  }
  // From now on, the rooms can't be reached. Kills the app. After the next start, puts the match off with "Later", which leads to the
  // lobby.
  bool LeaveUnreachableMatch() {
    Rooms().isReachable = false;
    Kill();
    if (!WaitFor("Later")) return false;
    Tap("Later");
    return WaitUntil(IsInLobby);
  }
  LocalRooms& Rooms() { return *Backend().rooms; }
};

}  // namespace ludo
