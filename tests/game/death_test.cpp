/*
 * Lets the app die at one write to the disk after another and checks after a restart that the
 * player has neither lost nor gained anything by it. A story prepares a situation, lets one event
 * happen and then checks the balance. DieBeforeEachWrite repeats it, one write later each time,
 * until a run gets through alive. A check must therefore hold for each point of interruption: it
 * finishes the event first, or it accepts the state before or after the event but no mixture.
 */
#include "core/ui/dialog_manager.h"
#include "data/enums/game_types.h"
#include "data/enums/rewards.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "data/records/rooms.h"
#include "data/records/user_data.h"
#include "engine/room/ludo_network_game_room.h"
#include "lobby/lobby_stage.h"
#include "match/controller/ludo_game_controller.h"
#include "match/controller/match_connection.h"
#include "match/seats/ludo_player.h"
#include "match_ui/finish/game_finish_dialog.h"
#include "match_ui/hud/game_view_controller.h"
#include "persistence/cache/cache_service.h"
#include "persistence/cache/grant_ledger.h"
#include "screens/shop/shop_view.h"
#include "support/account_steps.h"
#include "support/match_setup.h"
#include "support/tapping_player.h"
#include "support/test_backend.h"

namespace ludo {
namespace {

constexpr int Coins = 1000;

TEST(Death, BeforeAWriteLeavesWhatTheDiskHeldUntilThen) {
  GameStage game;
  game.StartInLobby({.coins = 100});
  game.Frames(2);
  game.DieBeforeWrite(1);
  game.User().coins = 5000;
  CacheService::SaveUserResources(game.User());
  game.Frames(2);
  ASSERT_TRUE(game.HasDied());
  game.Kill();
  EXPECT_FALSE(game.HasDied());
  EXPECT_EQ(game.User().coins, 100);
}

// An event that changes what the player owns. `Check` runs after the next start, and may complete there what was interrupted.
struct Story : LobbyStage {
  virtual void Prepare() = 0;
  virtual void Happen() = 0;
  virtual void Check() = 0;
};

// Repeats a story. The first time, the app dies before its first write, then before its second, and so on, until the story is completed.
template <class AnyStory>
void DieBeforeEachWrite() {
  // A story with three writes dies in rounds 1 to 3, passes unharmed in round 4, is checked there
  // once more and ends the loop.
  for (int write = 1;; write++) {
    SCOPED_TRACE("died before write " + std::to_string(write));
    ASSERT_LT(write, 300);
    AnyStory story;
    story.Prepare();
    story.Frames(2);
    story.DieBeforeWrite(write);
    story.Happen();
    // Has to be read before Kill, which starts the app anew and clears it.
    const bool hasDied = story.HasDied();
    // Zero disarms the countdown. After a run that survived, it could otherwise strike during the
    // restart or the check.
    story.DieBeforeWrite(0);
    // The app is restarted even after a complete run, so that Check doesn't judge what was merely
    // left in memory.
    story.Kill();
    story.Check();
    if (!hasDied) EXPECT_GT(write, 1) << "nothing was written";
    if (testing::Test::HasFailure() || !hasDied) return;
  }
}

struct LevelsAndACity : Story {
  void Prepare() override {
    StartInLobby({.level = 2, .coins = Coins, .gems = 20, .items = {{BlueKey, 4}}});
    ComeBackFromMatch({.coins = 200, .gems = 1, .exp = 105, .items = {{BlueKey, 2}}});
  }
  void Happen() override {
    TapThrough([this] { return HasDied(); });
  }
  // The taps finish whatever the death interrupted, so the totals are the same in each round.
  // Coins end at 4820 and gems at 37, and of 4 + 2 keys five are spent once, which leaves 1.
  void Check() override {
    TapThrough();
    EXPECT_EQ(User().level, 4);
    EXPECT_EQ(User().coins, Coins + 200 + 290 + 330 + 3000);  // the match, two levels, the city
    EXPECT_EQ(User().gems, 20 + 1 + 3 + 3 + 10);
    EXPECT_EQ(CountOf(BlueKey), 1);
    EXPECT_EQ(User().lastUnlockedRoom->roomName, "accra");
  }
};
TEST(Death, InALevelUpOrACitysOpeningCostsNothing) { DieBeforeEachWrite<LevelsAndACity>(); }

struct Purchase : Story {
  void Prepare() override {
    StartInLobby({.level = 5, .coins = Coins});
    ViewManager::Instance()->Change<ShopView>();
    Wait(0.5);
    TapAndWait("ludo.coins.2");
  }
  void Happen() override { TapAndWait("StorePay"); }
  void Check() override {
    Wait(0.5);
    // Static, because each round has a new Purchase. Round 1 dies before the payment is stored and
    // expects 1000 coins. From round 2 on the payment exists, and 150000 more must arrive. This
    // relies on the rounds running in order.
    static bool isPaid = false;  // the first write is the store's own
    EXPECT_EQ(User().coins, Coins + (isPaid ? 150000 : 0));
    isPaid = true;
  }
};
TEST(Death, InAPurchaseNeitherLosesNorDoublesIt) { DieBeforeEachWrite<Purchase>(); }

struct DailyGift : Story {
  void Prepare() override {
    StartInLobby({.level = 5, .coins = Coins});
    ViewManager::Instance()->Change<ShopView>();
    Wait(0.5);
  }
  void Happen() override {
    ViewManager::Instance()->Get<ShopView>()->DailyGiftItemClicked(Config().currentDailyGiftData, false).RunWithoutAwait();
    Wait(1);
  }
  void Check() override {
    // The gift may still be open or already taken, depending on the round, but its state and the
    // coins must agree: open with 1000 coins, or taken with the reward added.
    const bool isOpen = DataManager::Instance()->userData->DailyGiftRemainingTime() <= 0;
    EXPECT_EQ(User().coins, Coins + (isOpen ? 0 : Config().currentDailyGiftData->rewardAmount));
  }
};
TEST(Death, InADailyGiftLeavesItWhole) { DieBeforeEachWrite<DailyGift>(); }

struct FirstLogIn : Story {
  void Prepare() override {
    StartInLobby({.level = 3, .coins = Coins});
    account_steps::OpenSheet(*this, "Facebook");
  }
  void Happen() override {
    account_steps::FillSheet(*this, "Anna");
    WaitUntil([this] { return HasDied() || IsShown("LoginResult/Succeeded"); }, 5);
  }
  void Check() override {
    // An unchanged balance means that the reward hasn't come yet, so the log-in is repeated. The
    // form is filled only when it appears, since the sheet may go on without it this time.
    if (User().coins == Coins) {
      account_steps::OpenSheet(*this, "Facebook");
      Wait(1);
      if (IsShown("LoginSheet/SignIn")) account_steps::FillSheet(*this, "Anna");
      WaitFor("LoginResult/Succeeded", 5);
    }
    EXPECT_EQ(User().coins, Coins + 3000);
  }
};
TEST(Death, InAFirstLogInLeavesItsRewardToTheNext) { DieBeforeEachWrite<FirstLogIn>(); }

struct RacePrize : Story {
  static constexpr int64_t Monday = 1'767'571'200, Day = 24 * 3600;
  void SkipTo(int64_t time) {
    // The argument is an absolute time in seconds, while the clock counts microseconds and moves
    // by a difference.
    clock->Advance(time * 1'000'000 - clock->Utc());
    Wait(2.5);
  }
  void Prepare() override {
    clock->SetUtc((Monday + 3600) * 1'000'000);
    StartInLobby({.level = 6, .coins = Coins});
    WaitFor("JoinRace");
    Wait(0.5);
    Tap("JoinRace");
    Tap("SelectModeView/Close");
    LeaderBoardManager::Instance()->UpdateOwnerScore(1000);
    // Brings the race to its end, so that the prize waits behind RacePlay before the counting of
    // writes begins.
    SkipTo(Monday + 6 * Day);
    WaitFor("RacePlay");
    WaitUntil([this] { return !IsShown("PreventTouch"); });
    Wait(0.5);
  }
  void Happen() override {
    Tap("RacePlay");
    TapThrough([this] { return HasDied(); });
  }
  void Check() override {
    SkipTo(Monday + 21 * Day + 3600);  // what was not claimed has come by itself
    EXPECT_EQ(User().coins, Coins + 150'000);
  }
};
TEST(Death, InTheClaimOfARacePrizePaysItOnce) { DieBeforeEachWrite<RacePrize>(); }

struct MatchStory : Story {
  static LudoGameController* Match() { return dynamic_cast<LudoGameController*>(GameController::InstanceIfAny()); }
  static bool HasBegun() { return Match() && Match()->CurrentRoom() && Match()->CurrentRoom()->GameStarted(); }
  static int Fee() { return GameData::GetGamePrice(); }
};

struct MatchStart : MatchStory {
  void Prepare() override { StartInLobby({.coins = Coins, .isOnline = false}); }
  void Happen() override {
    StartMatch({.playersCount = 2});
    WaitUntil([this] { return HasDied() || HasBegun(); }, 30);
    Wait(1);
  }
  void Check() override {
    EXPECT_EQ(Scenes::ActiveName() == "Ludo", User().HasUncompleteGame());
    // The fee and the stored match must agree: with a match to return to the fee is gone, without
    // one all 1000 coins are there.
    EXPECT_EQ(User().coins, Coins - (User().HasUncompleteGame() ? Fee() : 0));
  }
};
TEST(Death, AtAMatchsStartTakesTheFeeOnlyWithTheMatch) { DieBeforeEachWrite<MatchStart>(); }

struct MatchEnd : MatchStory {
  int coinsBefore = 0, coinsAfter = 0;
  void Prepare() override {
    StartInLobby({.coins = Coins, .isOnline = false});
    StartMatch({.playersCount = 2});
    WaitUntil(HasBegun, 30);
    coinsBefore = User().coins;
  }
  void Happen() override {
    Match()->CurrentRoom()->AddFinishedPlayer(Match()->OwnerPlayer()->SlotIndex);
    WaitUntil([] { return DialogManager::Instance()->Get<GameFinishDialog>() != nullptr; }, 10);
    // Read from the memory, where the match goes on to its dialog even after the simulated death.
    // This gives the full prize to compare with in each round.
    coinsAfter = User().coins;
  }
  void Check() override {
    EXPECT_GT(coinsAfter, coinsBefore);
    // An unfinished match on the disk means that the prize hasn't been paid yet. Otherwise it must
    // be there in full.
    EXPECT_EQ(User().coins, User().HasUncompleteGame() ? coinsBefore : coinsAfter);
  }
};
TEST(Death, AtAMatchsEndPaysThePrizeOrLeavesTheMatch) { DieBeforeEachWrite<MatchEnd>(); }

// With `hasOwnRooms`, this also covers matches against people. Their rooms are then saved together with the rest.
struct Reroll : MatchStory {
  static constexpr int Gems = 20;
  static bool IsOffered() { return HasBegun() && GameViewController::Instance()->PlayerPanels().front()->RerollTimerActive(); }
  void Prepare() override {
    hasOwnRooms = true;
    StartInLobby({.coins = Coins, .gems = Gems});
    StartMatch({.playersCount = 2, .gameType = EGameType::Multiplayer});
    ASSERT_TRUE(TappingPlayer(*this).PlayUntil(IsOffered));
  }
  void Happen() override {
    Tap("Reroll/Button");
    Wait(0.2);
  }
  void Check() override {
    WaitUntil([] { return HasBegun() && Match()->OwnerPlayer(); }, 30, "the match");
    // The price starts at 3, and what it has risen by must equal what was paid. If it is still 3,
    // the reroll wasn't stored and 20 gems remain. If it has risen to 6, 17 remain.
    EXPECT_EQ(User().gems, Gems - (Match()->OwnerPlayer()->GetRerollPrice() - 3));
  }
};
TEST(Death, AtARerollTakesItsPriceOnlyWithTheRoll) { DieBeforeEachWrite<Reroll>(); }

struct OnlineMatchEnd : MatchStory {
  int coinsAfter = 0;
  void Prepare() override {
    StartInLobby({.coins = Coins});
    StartMatch({.playersCount = 2, .gameType = EGameType::Multiplayer});
    WaitUntil(HasBegun, 60);
    // The player's own fee is already gone, and the prize returns both: 1000 - fee + 2 * fee =
    // 1000 + fee.
    coinsAfter = Coins + Fee();  // the fee that the opponent has paid
  }
  void Happen() override {
    Match()->CurrentRoom()->AddFinishedPlayer(Match()->OwnerPlayer()->SlotIndex);
    const auto hasEnded = [this] {
      engine.WaitForWorker();  // otherwise, in the next frame, the rooms would still get messages from the dead app
      return HasDied() || DialogManager::Instance()->Get<GameFinishDialog>();
    };
    WaitUntil(hasEnded, 10);
  }
  void Check() override {
    WaitUntil([this] { return User().coins == coinsAfter; }, 10, "the prize, from the disk or from the room");
  }
};
TEST(Death, AtAnOnlineMatchsEndKeepsTheSeatUntilThePrizeIsSafe) { DieBeforeEachWrite<OnlineMatchEnd>(); }

// A player who quits keeps what they have picked up on the board. Until then, only the room knows of it.
struct QuittingOnline : MatchStory {
  int coinsAfter = 0;
  void Prepare() override {
    StartInLobby({.coins = Coins});
    StartMatch({.playersCount = 4, .gameType = EGameType::Multiplayer});
    WaitUntil(HasBegun, 60);
    Match()->CurrentRoom()->AddPlayerReward(Match()->OwnerPlayer()->SlotIndex, RewardType::Coin, 25, RewardType::Coin);
    // The reward went to the room and not into the balance, so the expected sum is the balance
    // after the fee plus 25.
    coinsAfter = User().coins + 25;
    Wait(1);
  }
  void Happen() override {
    Match()->Connection().TryLeaveRoom();
    WaitUntil([this] { return HasDied() || IsInLobby(); }, 10);
  }
  void Check() override {
    // Still being in the match means that leaving was cut off, so the player quits again. The 25
    // coins must come with that second try, and must not come twice if the first one got through.
    if (!IsInLobby()) {
      WaitUntil(HasBegun, 30);
      Happen();
    }
    EXPECT_EQ(User().coins, coinsAfter);
  }
};
TEST(Death, OnTheWayOutOfAnOnlineMatchLeavesWhatWasWonThere) { DieBeforeEachWrite<QuittingOnline>(); }

}  // namespace
}  // namespace ludo
