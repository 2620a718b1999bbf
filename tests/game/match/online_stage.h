#pragma once

#include "app_match_stage.h"
#include "match_ui/hud/game_view_controller.h"
#include "support/tapping_player.h"

namespace ludo {

// Players meet through the lobby and its set-up screens. Each has the whole app on a device of their own; this device is Anna's.
class OnlineStage : public AppMatchStage {
 protected:
  // Anna and Ben meet in a match. She comes first and is its master.
  void Meet(const MatchChoice& choice) {
    StartInLobby({.level = 9});
    ben.emplace(*this);
    ben->Do([&](GameStage& his) {
      his.StartInLobby({.name = "Ben", .level = 9});
      Choose(his, choice);
    });
    Choose(*this, choice);
    Tap("Start");
    Wait(1);
    ben->Do([](GameStage& his) { his.Tap("Start"); });
    ASSERT_TRUE(WaitUntil(IsStarted, 30, "the start"));
    Wait(5);
    ASSERT_EQ(Room()->GetRealPlayersCount(), 2);
    ASSERT_TRUE(Match().IsMasterClient());
  }
  // Takes Anna from the lobby into a room for friends, and Ben into the same room as her guest. Returns the room's code.
  std::string MeetByCode(const PreparedPlayer& guest) {
    const std::string code = OpenFriendsRoom(*this);
    ben.emplace(*this);
    ben->Do([&](GameStage& his) {
      his.StartInLobby(guest);
      JoinFriendsRoom(his, code);
      his.WaitFor("RoomCodeDialog/Number");
    });
    return code;
  }
  static PlayerPanelBase& Panel() { return *GameViewController::Instance()->PlayerPanels().front(); }
  // Anna plays by taps, and buys nothing.
  void PlayUntil(const std::function<bool()>& condition) {
    TappingPlayer anna(*this);
    anna.rerolls = 0;
    for (int i = 0; i < 900 && !condition(); i++) {
      IsShown("TakeOver") ? Tap("TakeOver") : void(anna.TapOffer());
      Wait(0.2);
    }
    ASSERT_TRUE(condition());
  }
  // Checks that every seat gets a turn, whether its own player or another device plays it.
  void ExpectARoundToBePlayed() {
    const int round = ben->Ask([] { return Room()->GameRound(); });
    WaitUntil([&] { return ben->Ask([] { return Room()->GameRound(); }) >= round + 2; }, 180, "a whole round");
  }

  std::optional<OtherDevice> ben;
};

}  // namespace ludo
