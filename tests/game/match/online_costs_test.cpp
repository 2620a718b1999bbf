#include "core/localisation/localization_service.h"
#include "core/localisation/localize.h"
#include "data/enums/game_types.h"
#include "data/game_data.h"
#include "data/records/match_rewards.h"
#include "data/records/match_start.h"
#include "data/records/user_profile.h"
#include "match/controller/match_connection.h"
#include "match/controller/match_end.h"
#include "match/logic/ludo_game_logic.h"
#include "online_stage.h"
#include "services/util/util.h"

// An online match costs each player what the button on their own screen showed, and nothing when it doesn't start.

namespace ludo {
namespace {

class OnlineCostsTest : public OnlineStage {};

// Whatever another player writes into their room, the others pay the price on their own buttons.
TEST_F(OnlineCostsTest, NobodyElseNamesThePlayersFee) {
  StartInLobby({.level = 9, .coins = 1'000'000, .cities = 10, .city = "lagos"});
  Choose(*this);
  ben.emplace(*this);
  ben->Do([](GameStage& his) {
    his.StartInLobby({.name = "Ben", .level = 9, .cities = 10, .city = "lagos"});
    Choose(his);
    his.Tap("Start");
    his.Wait(1);
    Room()->SetCustomProperties({{"GameRoomId", "group_cape_town"}});
  });
  Tap("Start");
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the start"));
  ASSERT_EQ(Room()->GetRealPlayersCount(), 2);
  EXPECT_EQ(User().coins, 999'900);
}

// The others can't change Anna's stake either, and so not what she wins.
TEST_F(OnlineCostsTest, WhoComesBackWinsWhatTheyHaveStaked) {
  ASSERT_NO_FATAL_FAILURE(Meet({.stakeSteps = 1}));
  const std::string stake = GameData::Match().FeeMultiplierId();
  ben->Do([](GameStage&) {
    const int slot = SeatOf("Anna").SlotIndex;
    Room()->GetPlayerStatic(slot)->MultiplierId = "another one";
    Room()->GetPlayerDynamic(slot)->RerollPrice++;
    Room()->UpdatePlayerDynamic();
    Room()->SetCustomProperties({{"GameRoomId", "group_cape_town"}, {"GameTypeId", static_cast<int>(EGameType::MultiplayerWithFriends)}});
  });
  Wait(1);
  Kill();
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the match"));
  EXPECT_EQ(GameData::Match().FeeMultiplierId(), stake);
  EXPECT_EQ(GameData::GetGamePrice(), 200);
  EXPECT_EQ(GameData::RewardData()->rewardMultiplier, 2);
  EXPECT_FALSE(Match().IsPlayWithFriends()) << "which would pay nothing";
}

// If a match that ended without its player cost nothing, a player whose only opponent is a bot could avoid losing by staying away.
TEST_F(OnlineCostsTest, AMatchWaitsOvernightAndCostsItsStakeOnceItIsGivenUp) {
  StartInLobby({.level = 9});
  ASSERT_TRUE(Play({.stakeSteps = 1}));
  const std::string name = Room()->Name();
  Kill(9 * 3600);
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the match"));
  EXPECT_EQ(Room()->Name(), name);
  Kill(4 * 24 * 3600);
  ASSERT_TRUE(WaitFor("ProblemExplanationDialog/Panel"));
  EXPECT_EQ(TextOf("ProblemExplanationDialog/Description"), LocalizationService::RoomNotFoundDescription);
  Tap("Ok");
  ASSERT_TRUE(WaitUntil(IsInLobby));
  Kill();
  EXPECT_TRUE(IsInLobby());
  EXPECT_EQ(User().coins, 800);
  errors.clear();  // the error that the room is gone
}

TEST_F(OnlineCostsTest, AMatchToWhichNobodyComesBackIsUndecidedAndCostsNothing) {
  ASSERT_NO_FATAL_FAILURE(Meet({.stakeSteps = 1}));
  ben->Do([](GameStage& his) { his.End(Ending::Killed); });
  Kill(4 * 24 * 3600);
  const auto expectStakeBack = [](GameStage& device) {
    ASSERT_TRUE(device.WaitFor("ProblemExplanationDialog/Panel"));
    EXPECT_EQ(device.TextOf("ProblemExplanationDialog/Description"), Localize::GetText("!!MATCH_IS_LOST"));
    device.Tap("Ok");
    ASSERT_TRUE(device.WaitUntil(IsInLobby));
    EXPECT_EQ(User().coins, 1000);
  };
  expectStakeBack(*this);
  ben->Do([&](GameStage& his) {
    his.Start();
    expectStakeBack(his);
  });
}

TEST_F(OnlineCostsTest, NobodyIsLedToAMatchWhoseFeeCouldBeKeptNowhere) {
  StartInLobby({.level = 9});
  SetDiskFull(true);
  DataManager::Instance()->SaveUserData();  // so that the backend has newer data than the device
  ASSERT_TRUE(WaitFor("InfoDialog/Ok"));
  Wait(0.5);
  Backend().Fail("save_user_data", {Fault::Refused});
  Tap("InfoDialog/Ok");
  ASSERT_TRUE(Play({}));
  Wait(2);
  EXPECT_EQ(User().coins, 900);
  Kill();
  EXPECT_TRUE(IsInLobby());
  EXPECT_EQ(User().coins, 1000);
  SetDiskFull(false);
  Backend().Heal();
  errors.clear();  // errors about the refused requests
}

TEST_F(OnlineCostsTest, OnADeadLineNoMatchStartsAndNothingIsPaid) {
  StartInLobby({.level = 9});
  Choose(*this, {.playersCount = 4});
  Tap("Start");
  ASSERT_TRUE(WaitUntil([] { return Room() && Room()->GetAllPlayersCount() == 3; }));
  Rooms().LoseConnection(User().UserPublicId(), LocalRooms::Notice::Nobody);
  for (int i = 0; i < 60; i++) {
    Wait(0.3);
    EXPECT_FALSE(IsStarted());
  }
  EXPECT_TRUE(DialogManager::Instance()->IsAnyDialogOpen());
  Kill();
  EXPECT_TRUE(IsInLobby());
  EXPECT_EQ(User().coins, 1000);
}

// In a match from the sandbox, no dialog covers the exit while the seats are being filled. The first game finds out in which frame the
// match starts.
TEST(QuittingTest, WhoQuitsJustBeforeTheStartPaysNothing) {
  const auto enter = [](GameStage& game) {
    game.StartInLobby({.level = 9});
    game.Tap("Sandbox");
    game.Wait(0.5);
    for (const char* widget : {"Local/Check", "SettingsView/Play"}) game.Tap(widget);
    game.Wait(1);
    game.Get<Button>("Exit").Click();  // behind the countdown
  };
  int untilStart = 0;
  {
    GameStage game;
    for (enter(game); !AppMatchStage::IsStarted(); game.Frames()) ASSERT_LT(++untilStart, 2000);
  }
  GameStage game;
  enter(game);
  game.Frames(untilStart - 1);
  ASSERT_FALSE(AppMatchStage::IsStarted());
  game.Get<Button>("InfoDialog/Cancel").Click();
  ASSERT_TRUE(game.WaitUntil(GameStage::IsInLobby));
  game.Kill();
  EXPECT_TRUE(game.IsInLobby());
  EXPECT_EQ(game.User().coins, 1000);
  EXPECT_EQ(game.errors, std::vector<std::string>());
}

// Wherever the connection breaks on the way to the service and back, Anna pays exactly for the rerolls that Ben has seen.
TEST_F(OnlineCostsTest, ARerollIsBothRolledAndPaidOrNeither) {
  constexpr int Gems = 100'000;
  SetSeed(9);  // a match that is long enough
  ASSERT_NO_FATAL_FAILURE(Meet({.gameMode = "Classic"}));
  Rooms().latency = 0.1;
  User().gems = Gems;
  DataManager::Instance()->SaveUserData();
  const std::string id = User().UserPublicId();
  const auto isRerollSeen = [this] {
    return ben->Ask([] {
      const auto& steps = *Room()->UnplayedSteps();
      const auto* roll = steps.empty() ? nullptr : dynamic_cast<DiceThrowStep*>(steps.front().get());
      return roll && roll->Rerolled;
    });
  };
  int bought = 0, cost = 0;
  for (const char* end : {"nothing", "death", "a lost line", "a dead line"})
    for (int frames : {0, 4, 8, 16}) {
      SCOPED_TRACE(std::string(end) + " after " + std::to_string(frames) + " frames");
      ASSERT_NO_FATAL_FAILURE(PlayUntil([] { return Panel().RerollTimerActive(); }));
      const int price = Match().OwnerPlayer()->GetRerollPrice();
      if (end == std::string("a dead line")) Rooms().LoseConnection(id, LocalRooms::Notice::Nobody);
      Tap("Reroll/Button");
      Frames(frames);
      if (end == std::string("a lost line")) Rooms().LoseConnection(id);
      if (end == std::string("death")) End(Ending::Killed);
      bool isSeen = isRerollSeen();
      for (int i = 0; i < 16; i++) {
        ben->Do([](GameStage& his) { his.Frames(); });
        isSeen |= isRerollSeen();
      }
      if (end == std::string("death")) Start();
      if (end == std::string("a dead line")) WaitUntil([] { return !IsStarted(); }, 30, "the loss");
      ASSERT_TRUE(WaitUntil(IsStarted, 30, "the match"));
      Wait(1);
      bought += isSeen;
      cost += isSeen ? price : 0;
      EXPECT_EQ(Match().OwnerPlayer()->GetRerollPrice(), isSeen ? 2 * price : price);
      EXPECT_EQ(User().gems, Gems - cost);
      EXPECT_EQ(TextOf("Bar/Gems"), Util::NumberToFormattedTextWithSpace(User().gems));
    }
  EXPECT_GE(bought, 8);
  // Ben can write any price into the room, but that doesn't change what Anna pays.
  ben->Do([&](GameStage&) {
    Room()->GetPlayerDynamic(SeatOf("Anna").SlotIndex)->RerollPrice = Gems;
    Room()->UpdatePlayerDynamic();
  });
  Wait(1);
  Kill();
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the match"));
  Wait(1);
  EXPECT_EQ(Match().OwnerPlayer()->GetRerollPrice(), Gems);
  EXPECT_EQ(User().gems, Gems - cost);
}

// While Anna was away, another device may have used the die before she taps.
TEST_F(OnlineCostsTest, ADieThatIsUsedMeanwhileIsNotThrownAgain) {
  ASSERT_NO_FATAL_FAILURE(Meet({.gameMode = "Classic"}));
  ASSERT_NO_FATAL_FAILURE(PlayUntil([] { return Panel().RerollTimerActive(); }));
  const int gems = User().gems;
  Room()->GetTurnHolder()->UnusedDices.clear();
  Tap("Reroll/Button");
  Wait(1);
  EXPECT_EQ(GameData::Match().rerollPrice, 0);
  Kill();
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the match"));
  Wait(1);
  EXPECT_EQ(User().gems, gems);
}

TEST_F(OnlineCostsTest, WhoComesBackIntoTheirTurnMayStillRollAgain) {
  StartInLobby({.level = 9});
  ASSERT_TRUE(Play());
  ASSERT_NO_FATAL_FAILURE(
      PlayUntil([] { return Panel().RerollTimerActive() && Match().LudoGameLogic()->GetAvailableTilesToPlay().size() > 1; }));
  Kill();
  ASSERT_TRUE(WaitUntil(IsStarted, 10, "the match"));
  ASSERT_TRUE(WaitUntil([] { return Panel().RerollTimerActive(); }, 2, "the offer"));
  const int price = Match().OwnerPlayer()->GetRerollPrice(), gems = User().gems;
  Tap("Reroll/Button");
  Wait(2);
  EXPECT_EQ(User().gems, gems - price);
  EXPECT_EQ(Match().OwnerPlayer()->GetRerollPrice(), 2 * price);
}

// Ben gives up just before Anna taps, but her phone doesn't know that yet.
TEST_F(OnlineCostsTest, NoRerollIsBoughtInAMatchThatIsOver) {
  SetSeed(9);  // a match that is long enough
  ASSERT_NO_FATAL_FAILURE(Meet({.gameMode = "Classic"}));
  Rooms().latency = 0.1;
  const int gems = User().gems = 100;
  ASSERT_NO_FATAL_FAILURE(PlayUntil([] { return Panel().RerollTimerActive(); }));
  ben->Do([](GameStage&) { Match().Connection().TryLeaveRoom(); });
  Tap("Reroll/Button");
  ASSERT_TRUE(WaitUntil([] { return Match().OwnerPlayer()->GetRerollPrice() > Util::RerollPrice; }, 1, "the bid"));
  ASSERT_TRUE(WaitUntil([] { return Match().End().HasBegun(); }, 5, "the end"));
  EXPECT_EQ(Match().OwnerPlayer()->GetRerollPrice(), Util::RerollPrice);
  Wait(2);
  EXPECT_EQ(User().gems, gems);
}

}  // namespace
}  // namespace ludo
