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
  int stakeSteps = 0;  // above the lowest
};

// The real app, with the steps and questions of tests that enter matches as people do. The static ones concern the device that runs.
class AppMatchStage : public LobbyStage {
 public:
  static LudoGameController& Match() { return dynamic_cast<LudoGameController&>(*GameController::Instance()); }
  static std::shared_ptr<LudoNetworkGameRoom> Room() {
    auto* match = dynamic_cast<LudoGameController*>(GameController::InstanceIfAny());
    return match ? match->CurrentRoom() : nullptr;
  }
  static bool IsStarted() { return Room() && Room()->GameStarted() && Match().OwnerPlayer(); }
  // Throws when nobody of this name sits at the board.
  static LudoPlayer& SeatOf(const std::string& name) {
    for (LudoPlayer* seat : Match().LudoPlayers())
      if (seat->PlayerName == name) return *seat;
    throw std::runtime_error(name + " has no seat");
  }

  // From the lobby to where only "Start" is left to tap.
  static void Choose(GameStage& device, const MatchChoice& choice = {}) {
    device.Tap("Play");
    device.Wait(0.5);
    for (int i = 0; i < choice.stakeSteps; i++) device.Tap("Stakes/Plus");
    device.Tap(choice.playersCount == 2 ? "TwoPlayer" : "FourPlayers");
    device.Tap("GameModes/" + choice.gameMode);
  }
  // From the lobby into a match that has begun, against bots unless another player is looking for one.
  bool Play(const MatchChoice& choice = {}) {
    Choose(*this, choice);
    Tap("Start");
    return WaitUntil(IsStarted, 30, "the start");
  }
  // From the lobby into a match against one bot on this device alone.
  bool PlayAgainstTheComputer() {
    TapAndWait("FriendsAndLocal", 0.5);
    Tap("Bots");
    Tap("Start");
    return WaitUntil(IsStarted, 30, "a match against the computer");
  }
  // From the lobby into a new room that waits for friends. Returns its code.
  static std::string OpenFriendsRoom(GameStage& device) {
    device.TapAndWait("FriendsAndLocal", 0.5);
    device.Tap("Start");
    device.WaitFor("RoomCodeDialog/Number");
    return device.TextOf("RoomCodeDialog/Number");
  }
  // From the lobby to the tap that asks the service for that room.
  static void JoinFriendsRoom(GameStage& device, const std::string& code) {
    device.TapAndWait("FriendsAndLocal", 0.5);
    device.Tap("RoomCode");
    device.Type(code);
    device.Tap("Join");
  }
  // Everybody else is home before the player, who sees the result.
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
  // The rooms can't be reached from now on, and the app ends: the next one offers to go back later, and leaves the match for the lobby.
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
