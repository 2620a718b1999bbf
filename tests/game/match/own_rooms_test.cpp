/*
 * Checks that a match against bots outlasts the end or pause of the app, and that it pays by the
 * terms on which it began. The tests note the match's identity or its rewards, then end the app,
 * move the clock or swap the backend's configuration, and compare after the return. Most sums are
 * checked after another restart, so they come from what was stored. `ExpectToWin` relies on the
 * 600 coins that `PlayThrough` leaves.
 */
#include "app_match_stage.h"
#include "data/enums/game_types.h"
#include "data/enums/rewards.h"
#include "data/game_data.h"
#include "data/models/config_document.h"
#include "data/records/match_start.h"
#include "data/records/user_profile.h"
#include "match/logic/ludo_game_logic.h"
#include "support/match_setup.h"
#include "support/tapping_player.h"

// The game as plain `./play` runs it: the rooms are inside the app and stored in its database, and all opponents are bots.

namespace ludo {
namespace {

class OwnRoomsTest : public AppMatchStage {
 protected:
  // Set in the constructor, so that it holds before a test body starts the app.
  OwnRoomsTest() { hasOwnRooms = true; }

  void Minimise(double minutes) {
    engine.SetSuspended(true);
    // One frame runs while suspended, before the clock jumps, so that the absence falls into the
    // pause. Six minutes are 360,000,000 microseconds.
    Frames();
    clock->Advance(static_cast<int64_t>(minutes * 60e6));
    engine.SetSuspended(false);
    Frames(2);
  }

  // Identifies a match, its players and its progress.
  struct State {
    std::string room, seats;
    int round = Room()->GameRound();

    // Reads the singletons of the running match, so a `State` can only be made while there is one.
    State() : room(Room()->Name()) {
      for (const LudoPlayer* seat : Match().LudoPlayers()) seats += seat->PlayerName + " " + std::to_string(seat->SlotIndex) + " ";
    }
  };
  void ExpectToGoOn(const State& before) {
    ASSERT_TRUE(WaitUntil(IsStarted, 30, "the match"));
    const State now;
    EXPECT_EQ(now.room, before.room);
    EXPECT_EQ(now.seats, before.seats);
    // The round may have moved on since the state was noted, but a lower one would mean lost
    // progress.
    EXPECT_GE(now.round, before.round);
  }
};

TEST_F(OwnRoomsTest, AMatchIsPaidOnceAndPlayedToItsEndHoweverOftenTheAppEnds) {
  StartInLobby({.level = 9, .coins = 1000});
  ASSERT_TRUE(Play({.playersCount = 4, .stakeSteps = 1}));
  const auto comeBackAfter = [this](const char* what, const std::function<void()>& absence) {
    SCOPED_TRACE(what);
    Wait(7);
    const State before;
    absence();
    ExpectToGoOn(before);
    // The stake of 200 has left 800 of 1000 coins. A return that charged again would leave 600.
    EXPECT_EQ(User().coins, 800);
  };
  for (int i = 0; i < 4; i++) comeBackAfter("closed", [this] { Restart(); });
  comeBackAfter("killed", [this] { Kill(); });
  comeBackAfter("closed for a night", [this] { Restart(9 * 3600); });
  comeBackAfter("minimised", [this] { Minimise(6); });

  ASSERT_TRUE(WaitUntil([] { return Room()->GetRealPlayersCount() == 1; }));
  // Puts Anna in as the first to finish, so that the prize doesn't depend on the dice.
  Room()->AddFinishedPlayer(Match().GetOwnerSlotIndex());
  TappingPlayer player(*this);
  // Keeps the win at a fixed sum for the check at the end.
  player.takesBonusCards = false;
  ASSERT_TRUE(player.PlayToLobby());
  TapThrough();
  // The app ends once more after the prize, so the 1340 coins below must have been stored, and the
  // finished match must not come back.
  Kill();
  EXPECT_TRUE(IsInLobby());
  EXPECT_EQ(User().coins, 800 + 540);
}

// Only the game is suspended, not the computer.
TEST_F(OwnRoomsTest, ASearchAndAMatchStandStillWhileTheGameIsMinimised) {
  StartInLobby({.level = 9});
  Choose(*this, {.playersCount = 4});
  Tap("Start");
  Wait(1.5);
  // The first pause has to hit the search: there is a room, but its match hasn't started.
  ASSERT_TRUE(Room() && !IsStarted());
  Minimise(6);
  ASSERT_TRUE(WaitUntil(IsStarted, 15, "the start"));
  Wait(3);
  Minimise(6);
  // Watches for three seconds, since a match could also be dropped some frames after the return.
  for (int i = 0; i < 30; i++) {
    EXPECT_TRUE(IsStarted());
    Wait(0.1);
  }
  EXPECT_EQ(User().coins, 900);
}

TEST_F(OwnRoomsTest, AMatchPaysWhatItsBoardHasGivenThoughItsCityIsGone) {
  StartInLobby({.cities = 3});
  StartMatch({.playersCount = 2, .gameType = EGameType::Multiplayer});
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the match"));
  // Noted while the city still exists, as the values to compare with later.
  const int coins = Match().LudoGameLogic()->MostOnBoard(RewardType::Coin), exp = Match().LudoGameLogic()->MostOnBoard(RewardType::Exp);
  End(Ending::Killed);
  const auto config = ReadConfigDocument();
  // Takes out the third city while the app is down, so the next start meets a configuration
  // without it.
  config->RoomCities.Edit().erase(config->RoomCities->begin() + 2);
  UseBackend(std::make_shared<TestBackend>(*config));
  // The second life shows that the first return didn't store poorer terms.
  for (int life = 0; life < 2; life++) {
    Start();
    ASSERT_TRUE(WaitUntil(IsStarted, 30, "the match"));
    EXPECT_EQ(Match().LudoGameLogic()->MostOnBoard(RewardType::Coin), coins);
    EXPECT_EQ(Match().LudoGameLogic()->MostOnBoard(RewardType::Exp), exp);
    End(Ending::Killed);
  }
}

// The configuration changes in the middle of a match. The match must still pay what it was started for.
class FormerStakeTest : public OwnRoomsTest {
 protected:
  // Anna plays a match for four in the second city, with a stake of 400. Then `change` is applied to the configuration.
  void PlayThrough(const std::function<void(ConfigDataModel&)>& change) {
    StartInLobby({.level = 9, .coins = 1000, .cities = 2, .abValues = {{"gameLooping", 1}}});
    ASSERT_TRUE(Play({.playersCount = 4, .stakeSteps = 1}));
    Wait(1);
    End(Ending::Killed);
    const auto config = ReadConfigDocument();
    change(*config);
    UseBackend(std::make_shared<TestBackend>(*config));
    Start();
    ASSERT_TRUE(WaitUntil(IsStarted, 30, "the match"));
    // 1000 less the stake of 400. The coefficient of 2 below must survive even when `change` has
    // removed that stake.
    EXPECT_EQ(User().coins, 600);
    EXPECT_EQ(Match().LudoGameLogic()->FeeCoefficient(*Match().OwnerPlayer()), 2);
  }
  void ExpectToWin(int coins) {
    Room()->AddFinishedPlayer(Match().GetOwnerSlotIndex());
    TappingPlayer player(*this);
    player.takesBonusCards = false;
    ASSERT_TRUE(player.PlayToLobby());
    TapThrough();
    Kill();
    // With a win of 1080 this is 1680 coins, read after a restart.
    EXPECT_EQ(User().coins, 600 + coins);
  }
  static void WithdrawStake(ConfigDataModel& config) {
    // The stake is listed under each board's rewards as well as among the multipliers, and both
    // entries have to go.
    for (const auto& rewards : config.GameBoardRewards)
      std::erase_if(rewards->FeeMultiplierChestDataModels.Edit(), [](const auto& stake) { return stake->FeeMultiplierId == "fee_x2"; });
    std::erase_if(config.FeeMultipliers.Edit(), [](const auto& stake) { return stake->Id == "fee_x2"; });
  }
  static void WithdrawCity(ConfigDataModel& config) { config.RoomCities.Edit().erase(config.RoomCities->begin() + 1); }
  static void WithdrawFourPlayers(ConfigDataModel& config) {
    std::erase_if(config.PlayerModes.Edit(), [](const auto& mode) { return mode->Id == "players_four"; });
  }
};

TEST_F(FormerStakeTest, PaysWhatItWouldHaveWon) {
  // An `ASSERT` in a helper only leaves the helper. This macro ends the test too, so that no win
  // is expected from a match that failed to start.
  ASSERT_NO_FATAL_FAILURE(PlayThrough(WithdrawStake));
  ExpectToWin(1080);
}

TEST_F(FormerStakeTest, PaysTheSameWhereFourNoLongerPlay) {
  ASSERT_NO_FATAL_FAILURE(PlayThrough(WithdrawFourPlayers));
  ExpectToWin(1080);
}

TEST_F(FormerStakeTest, PaysTheSameWhereItsCityIsGone) {
  ASSERT_NO_FATAL_FAILURE(PlayThrough(WithdrawCity));
  ExpectToWin(1080);
}

TEST_F(FormerStakeTest, TheNextMatchIsForAStakeThatIsOffered) {
  ASSERT_NO_FATAL_FAILURE(PlayThrough(WithdrawStake));
  // 300 lies between the two prices: too little for 400, enough for the single stake of 200, which
  // then leaves 100.
  User().coins = 300;  // not enough for the former stake
  Lose();
  EXPECT_EQ(TextOf("GameFinishDialog/Price"), "Entry Fee : 200");
  Tap("GameFinishDialog/PlayAgain");
  // The match just lost may still count as started, so the wait also asks for one that isn't
  // finished.
  ASSERT_TRUE(WaitUntil([] { return IsStarted() && !Room()->GameFinished(); }, 30, "the next match"));
  Wait(1);
  EXPECT_EQ(User().coins, 100);
  EXPECT_EQ(GameData::Match().FeeMultiplierId(), "fee_x1");
  EXPECT_EQ(Room()->GetAllPlayersCount(), 4);
}

}  // namespace
}  // namespace ludo
