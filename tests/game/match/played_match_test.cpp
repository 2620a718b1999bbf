#include "app_match_stage.h"
#include "data/game_data.h"
#include "engine/logic/ludo_game_logic.h"
#include "match_ui/finish/game_finish_dialog.h"
#include "match_ui/items/board_chest_icon_show.h"
#include "support/account_steps.h"
#include "support/tapping_player.h"

// What is played, by which rules and for how much is what the button said, whatever was chosen before, and it stays so for everybody who
// joins and through the end of the app.

namespace ludo {
namespace {

class PlayedMatchTest : public AppMatchStage {
 protected:
  // From the lobby into a match for two with two dice and one token to bring home.
  static void PlayByOwnRules(GameStage& device, const std::string& kind) {
    device.Tap("Sandbox");
    device.Wait(0.5);
    device.Tap("Two Dice/Check");
    device.Tap("Early Victory/List");
    device.Tap("One Token");
    device.Tap("Player 2/Check");
    device.Tap(kind + "/Check");
    device.Tap("SettingsView/Play");
  }
  // Leaves these on the set-up screen, as what was chosen last.
  static void ChooseAndClose(GameStage& device, const MatchChoice& choice) {
    Choose(device, choice);
    device.Tap("SelectModeView/Close");
    device.Wait(1);
  }
  static bool GoesByOwnRules() {
    const auto& rules = dynamic_cast<const LudoGameLogicSetup&>(*GameData::Match().logicSetup);
    return rules.twoDice && rules.earlyVictoryType == EarlyVictoryRuleType::OneToken && Match().LudoGameLogic()->DiceCount() == 2 &&
           Match().LudoPlayers().size() == 2;
  }
  void Lose() {
    for (LudoPlayer* seat : Match().LudoPlayers())
      if (seat != Match().OwnerPlayer()) Room()->AddFinishedPlayer(seat->SlotIndex);
    ASSERT_TRUE(WaitFor("GameFinishDialog/PlayAgain"));
    Wait(2);
  }
};

TEST_F(PlayedMatchTest, OwnRulesAreForThoseWhoChoseTheSame) {
  StartInLobby({.level = 12});
  ChooseAndClose(*this, {.gameMode = "Classic"});
  OtherDevice ben(*this), cleo(*this);
  ben.Do([](GameStage& his) {
    his.StartInLobby({.name = "Ben", .level = 12});
    Choose(his, {.gameMode = "Classic"});
    his.Tap("Start");
  });
  Wait(1);
  PlayByOwnRules(*this, "Multiplayer");
  cleo.Do([](GameStage& hers) {
    hers.StartInLobby({.name = "Cleo", .level = 12});
    PlayByOwnRules(hers, "Multiplayer");
  });
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the start"));
  EXPECT_EQ(Match().LudoPlayers()[1]->PlayerName, "Cleo");
  Wait(2);
  EXPECT_TRUE(GoesByOwnRules() && cleo.Ask(GoesByOwnRules));
  EXPECT_FALSE(Match().boardChest->Object().IsActive()) << "there is none to win";

  cleo.Do([](GameStage& hers) {
    hers.Kill();
    hers.WaitUntil(IsStarted, 30, "the way back");
    EXPECT_EQ(User().coins, 900);
  });
  EXPECT_TRUE(cleo.Ask(GoesByOwnRules));
  EXPECT_EQ(cleo.Ask([] { return Room()->Name(); }), Room()->Name());
  EXPECT_EQ(User().coins, 900);
}

struct OwnMatch {
  const char* kind;
  int stakeSteps;  // of the ordinary match that was chosen before
};

class OwnRulesTest : public PlayedMatchTest, public testing::WithParamInterface<OwnMatch> {};

TEST_P(OwnRulesTest, CostWhatIsSaidAlsoTheSecondTimeAndAfterTheEndOfTheApp) {
  StartInLobby({.level = 12, .coins = 250, .abValues = {{"gameLooping", 1}}});
  ChooseAndClose(*this, {.playersCount = 4, .stakeSteps = GetParam().stakeSteps});
  PlayByOwnRules(*this, GetParam().kind);
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the start"));
  EXPECT_EQ(User().coins, 150);
  Kill();
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the way back"));
  EXPECT_TRUE(GoesByOwnRules());
  EXPECT_EQ(User().coins, 150);

  ASSERT_NO_FATAL_FAILURE(Lose());
  EXPECT_EQ(TextOf("GameFinishDialog/Price"), "Entry Fee : 100");
  Tap("GameFinishDialog/PlayAgain");
  WaitUntil([] { return !IsStarted(); }, 10, "the end of the first match");
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the second match"));
  EXPECT_TRUE(GoesByOwnRules());
  EXPECT_EQ(User().coins, 50);
  Kill();
  EXPECT_EQ(User().coins, 50);
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the way back"));
  ASSERT_NO_FATAL_FAILURE(Lose());
  Tap("GameFinishDialog/PlayAgain");
  ASSERT_TRUE(WaitFor("ShopView/Container"));
  EXPECT_EQ(User().coins, 50);
}

INSTANTIATE_TEST_SUITE_P(Kinds, OwnRulesTest, testing::Values(OwnMatch{"Local", 2}, OwnMatch{"Multiplayer", 2}),
                         [](const auto& info) { return std::string(info.param.kind); });

// The stake, the number of players and the city of a match are not what the other phone has played last.
TEST_F(PlayedMatchTest, AnotherPhoneGoesOnWithTheSameMatch) {
  namespace steps = account_steps;
  StartInLobby({.level = 9, .coins = 5000, .cities = 2});
  steps::LogIn(*this, "Google", "Anna");
  ASSERT_TRUE(Play({.gameMode = "Classic", .playersCount = 4, .stakeSteps = 1}));
  const std::string room = Room()->Name();
  const int prize = GameData::Match().feeMultiplier->multiplierCoef;
  EXPECT_EQ(User().coins, 4600);
  Wait(1);
  End(Ending::Killed);
  OtherDevice tablet(*this);
  tablet.Do([&](GameStage& other) {
    other.StartInLobby({.name = "Guest"});
    steps::OpenSheet(other, "Google");
    steps::FillSheet(other, "Anna");
    steps::Choose(other, "Remote");
    other.Wait(0.5);
    other.Tap("InfoDialog/Ok");
    ASSERT_TRUE(other.WaitUntil(IsStarted, 60, "the match"));
    EXPECT_EQ(Room()->Name(), room);
    EXPECT_EQ(Match().LudoPlayers().size(), 4U);
    EXPECT_EQ(GameData::Match().city->roomName, "accra");
    EXPECT_EQ(GameData::Match().GameModeName(), "Classic");
    EXPECT_EQ(GameData::RewardData()->rewardMultiplier, prize);
    EXPECT_EQ(GameData::GetGamePrice(), 400);
    EXPECT_EQ(User().coins, 4600);
  });
}

TEST_F(PlayedMatchTest, ALockedCityCannotBePlayedThroughTheRace) {
  clock->SetUtc(1'767'571'200LL * 1'000'000 + 3'600'000'000LL);  // a Monday, on which a race begins
  StartInLobby({.level = 6, .cities = 1});
  ASSERT_TRUE(WaitFor("JoinRace"));
  Wait(0.5);
  Tap("JoinRace");
  Wait(0.5);
  Tap("SelectModeView/Close");
  Wait(1.5);
  for (const char* way : {"the standings", "the sandbox", "friends and bots"}) {
    Drag("RoomSelection/Scroll", {0, -840}, 3);
    Wait(1);
    ASSERT_TRUE(IsShown("PlayToUnlock")) << way;
    if (way == std::string_view("the sandbox")) {
      Tap("Sandbox");
      Wait(0.5);
      Tap("Local/Check");
      EXPECT_EQ(TextOf("SettingsView/Fee"), "100");
      Tap("SettingsView/Close");
    } else if (way == std::string_view("friends and bots")) {
      Tap("FriendsAndLocal");
      Wait(0.5);
      EXPECT_EQ(GameData::CurrentRoom()->roomName, "lagos");
      Tap("LocalMultiplayerView/Close");
    } else {
      Tap("Race");
      ASSERT_TRUE(WaitFor("RacePlay"));
      Wait(1);
      Tap("RacePlay");
      Wait(0.5);
      EXPECT_EQ(TextOf("EntryFee/Fee"), "100");
      Tap("SelectModeView/Close");
    }
    Wait(1);
  }
  Drag("RoomSelection/Scroll", {0, -840}, 3);
  Wait(1);
  Tap("Race");
  ASSERT_TRUE(WaitFor("RacePlay"));
  Wait(1);
  Tap("RacePlay");
  Wait(0.5);
  Tap("Start");
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the start"));
  EXPECT_EQ(GameData::Match().city->roomName, "lagos");
  Kill();
  EXPECT_EQ(User().coins, 900);
}

TEST_F(PlayedMatchTest, WhoQuitsASecondMatchSeesTheirCoinsInTheLobby) {
  StartInLobby({.level = 9, .coins = 200, .abValues = {{"gameLooping", 1}}});
  ASSERT_TRUE(Play());
  Room()->AddPlayerReward(Match().OwnerPlayer()->SlotIndex, RewardType::Coin, 225, RewardType::Coin);
  ASSERT_NO_FATAL_FAILURE(Lose());
  Tap("GameFinishDialog/PlayAgain");
  WaitUntil([] { return !IsStarted(); }, 10, "the end of the first match");
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the second match"));
  Wait(5);
  Quit();
  ASSERT_TRUE(TappingPlayer(*this).PlayToLobby());
  Wait(0.2);
  EXPECT_EQ(TextOf("LobbyMainView/Coins"), "225");
  EXPECT_EQ(User().coins, 225);
}

TEST_F(PlayedMatchTest, AFriendsMatchGivesNoPointsForTheRace) {
  clock->SetUtc(1'767'571'200LL * 1'000'000 + 3'600'000'000LL);
  StartInLobby({.level = 6});
  Config().leaderBoardConfigs.front()->leaderboardObjectiveData->InitialSpawnCount = 20;
  ASSERT_TRUE(WaitFor("JoinRace"));
  Wait(0.5);
  Tap("JoinRace");
  Wait(0.5);
  Tap("SelectModeView/Close");
  Wait(1.5);
  Tap("FriendsAndLocal");
  Wait(0.5);
  Tap("Start");
  ASSERT_TRUE(WaitFor("RoomCodeDialog/Number"));
  EXPECT_TRUE(Room()->GetDynamicTilesByType(BoardTileActionType::LeaderboardReward).empty());
}

}  // namespace
}  // namespace ludo
