/*
 * Plays the return from a match to the lobby, where rewards fly to their counters, cities open and
 * levels are celebrated one after the other. A test sets the player with StartInLobby, brings the
 * match's gains with ComeBackFromMatch and taps through the dialogs, either to the end or until a
 * given moment. It then compares the stored user with what the screen shows. The main rule is that
 * everything is paid exactly once, even if the app is killed or restarted in between.
 */
#include "core/managers/startup_service.h"
#include "data/enums/rewards.h"
#include "data/game_data.h"
#include "data/records/rooms.h"
#include "data/records/user_data.h"
#include "lobby/level_up/level_up_dialog.h"
#include "lobby/main/lobby_main_view.h"
#include "lobby/race/leader_board_tutorial_dialog.h"
#include "lobby/rewards/reward_distribute_dialog.h"
#include "lobby_stage.h"
#include "match_ui/finish/chest_reward_open_dialog.h"
#include "persistence/prefs/preference_manager.h"

namespace ludo {
namespace {

class LobbyAfterMatch : public LobbyStage {
 public:
  // A match that takes the player from level 2 to 4 and completes the five keys of the second city.
  void WinBig() {
    // 4 + 2 = 6 blue keys: the city takes five and one is left, which ExpectAllPaidOnce checks.
    StartInLobby({.level = 2, .coins = 1000, .gems = 20, .items = {{BlueKey, 4}}});
    ComeBackFromMatch({.coins = 200, .gems = 1, .exp = 105, .items = {{BlueKey, 2}}});
  }
  // Changes the shared level data, so the tests call it after StartInLobby and before the match's
  // gains arrive. The level must have at least one chest.
  static void AddKeyToChestOf(int level) {
    auto key = std::make_shared<RewardData>();
    key->Init(DataManager::Instance()->GetCollectionItemDataById(BlueKey), 1);
    DataManager::Instance()->GetLevelUpDataByLevel(level)->chests[0]->fixedRewards.push_back(key);
  }
  static void ExpectAllPaidOnce() {
    EXPECT_EQ(User().level, 4);
    EXPECT_EQ(User().coins, 1000 + 200 + 290 + 330 + 3000);  // before the match, the match, two levels, and the city
    EXPECT_EQ(User().gems, 20 + 1 + 3 + 3 + 10);
    EXPECT_EQ(CountOf(BlueKey), 1);
    EXPECT_EQ(CountOf("token_meerkat"), 2);
    EXPECT_EQ(CountOf("token_turtle"), 2);
    EXPECT_EQ(CountOf("dice_kente"), 3);
    EXPECT_EQ(User().lastUnlockedRoom->roomName, "accra");
  }
};

TEST_F(LobbyAfterMatch, TwoLevelsAndACityEachPayOnce) {
  WinBig();
  TapThrough([] { return IsDialogOpen<LevelUpDialog>(); });
  EXPECT_EQ(GameData::CurrentRoom()->roomName, "accra") << "the city comes before the levels";
  TapThrough();
  ExpectAllPaidOnce();
  EXPECT_EQ(SentEvents("pro_CityUnlock").size(), 1U);
  EXPECT_EQ(SentEvents("unlocked_Accra_city").size(), 1U);
  EXPECT_EQ(SentEvents("levelup_anim_view").size(), 2U);
  EXPECT_EQ(TextOf("LobbyMainView/Coins"), "4 820");
  // The bar has moved on to the next city, which needs nine keys of another kind, so the blue key
  // that is left doesn't count.
  EXPECT_EQ(TextOf("KeyBar/Count"), "0/9");
  // A second start finds everything paid and must not change any sum.
  Restart();
  TapThrough();
  ExpectAllPaidOnce();
  EXPECT_EQ(GameData::CurrentRoom()->roomName, "accra");
}

TEST_F(LobbyAfterMatch, APaymentDuringTheFlightOfAPrizeIsShown) {
  StartInLobby({.coins = 500});
  ComeBackFromMatch({.coins = 50});
  ASSERT_TRUE(WaitUntil([] { return IsDialogOpen<RewardDistributeDialog>(); }));
  // Lets the flight begin, so that the payment falls between the start and the landing of the
  // prize.
  Wait(0.3);
  const auto delivery = std::make_shared<RewardData>();
  delivery->Init(RewardType::Coin, 7000);
  DataManager::Instance()->GiveRewardsToUser({delivery});
  TapThrough();
  // 500 + 50 from the match + 7000 from the delivery. A counter that ended on the total known at
  // the start of the flight would show 550.
  EXPECT_EQ(TextOf("LobbyMainView/Coins"), "7 550");
}

// For example, the answer about a friend's gift can arrive at any moment.
TEST_F(LobbyAfterMatch, APaymentWhileTheCountersCountIsShown) {
  StartInLobby({.coins = 500, .gems = 20});
  ComeBackFromMatch({.coins = 50, .gems = 2});
  for (const auto& [counter, total, type] :
       {std::tuple("LobbyMainView/Coins", "550", RewardType::Coin), {"LobbyMainView/Gems", "22", RewardType::Gem}}) {
    // Waits for the moment when the counter reaches the match's total, 500 + 50 or 20 + 2, and
    // pays at once, while the animation may still be running.
    ASSERT_TRUE(WaitUntil([&] { return TextOf(counter) == total; }));
    const auto delivery = std::make_shared<RewardData>();
    delivery->Init(type, 7000);
    DataManager::Instance()->GiveRewardsToUser({delivery});
    ViewManager::Instance()->Get<LobbyMainView>()->UpdateUserInfo();
  }
  TapThrough();
  Wait(1);
  EXPECT_EQ(TextOf("LobbyMainView/Coins"), "7 550");
  EXPECT_EQ(TextOf("LobbyMainView/Gems"), "7 022");
}

struct KillMoment {
  const char* name;
  // A plain function pointer, so a lambda given here can't capture anything.
  bool (*hasCome)();
};

class LobbyKilled : public LobbyAfterMatch, public testing::WithParamInterface<KillMoment> {};

TEST_P(LobbyKilled, TheNextStartPaysTheRest) {
  WinBig();
  TapThrough(GetParam().hasCome);
  // TapThrough can also end because nothing is left to tap. Without this check the kill might come
  // after everything was paid, and the test would prove nothing.
  ASSERT_TRUE(GetParam().hasCome());
  Kill();
  TapThrough();
  ExpectAllPaidOnce();
}

// The moments follow the order of the visit. The number of blue keys falls from six to one when
// the city takes its five, which marks the second. The names become parts of test names, so they
// may contain only letters, digits and underscores, and each must be unique.
INSTANTIATE_TEST_SUITE_P(Lobby, LobbyKilled,
                         testing::Values(KillMoment{"WhileRewardsFly", IsDialogOpen<RewardDistributeDialog>},
                                         KillMoment{"AsTheCityOpens", [] { return GameStage::CountOf(LobbyStage::BlueKey) == 1; }},
                                         KillMoment{"InTheFirstLevelUp", IsDialogOpen<LevelUpDialog>},
                                         KillMoment{"BetweenTheLevelUps", [] { return GameStage::CountOf("token_meerkat") > 0; }}),
                         [](const auto& moment) { return moment.param.name; });

TEST_F(LobbyAfterMatch, ALevelsChestPaysOnceHoweverOftenTheLobbyOpens) {
  StartInLobby({.level = 2});
  ComeBackFromMatch({.exp = 60});
  TapThrough();
  ASSERT_EQ(User().level, 3);
  // A copy of the sum after the level was paid. The next visit may add only its own 5 coins, and
  // the one after the kill nothing.
  const int coins = User().coins;
  EXPECT_EQ(coins, 1000 + 290);
  ComeBackFromMatch({.coins = 5});
  TapThrough();
  EXPECT_EQ(User().coins, coins + 5);
  Kill();
  TapThrough();
  EXPECT_EQ(User().coins, coins + 5);
}

TEST_F(LobbyAfterMatch, KeysFromALevelsChestUnlockACityBeforeTheNextLevel) {
  StartInLobby({.level = 2, .items = {{BlueKey, 4}}});
  // The fifth key comes from the chest of level 2, so the city falls due between the two
  // level-ups. At the first chest only one level has been celebrated, and the second follows after
  // the city.
  AddKeyToChestOf(2);
  ComeBackFromMatch({.exp = 105});
  TapThrough([] { return IsDialogOpen<ChestRewardOpenDialog>(); });
  EXPECT_EQ(SentEvents("levelup_anim_view").size(), 1U);
  TapThrough();
  EXPECT_EQ(SentEvents("levelup_anim_view").size(), 2U);
  // The start, the first level, the city and the second level, 4620 in all.
  EXPECT_EQ(User().coins, 1000 + 290 + 3000 + 330);
}

TEST_F(LobbyAfterMatch, CountersBeginBeforeTheMatchAndCountUp) {
  StartInLobby({.level = 4, .coins = 1000, .gems = 20, .items = {{BlueKey, 1}}});
  ComeBackFromMatch({.coins = 50, .gems = 2, .items = {{BlueKey, 2}, {"key_green", 1}}});
  const auto shown = [&] { return TextOf("LobbyMainView/Coins") + ", " + TextOf("LobbyMainView/Gems") + ", " + TextOf("KeyBar/Count"); };
  // The user already owns the new sums, but the counters must still show the old ones, so that the
  // player can watch them rise.
  EXPECT_EQ(shown(), "1 000, 20, 1/5");
  TapThrough();
  // Only the two blue keys count towards this city: 1 + 2 = 3. The green one belongs to a later
  // city.
  EXPECT_EQ(shown(), "1 050, 22, 3/5");
  EXPECT_EQ(User().coins, 1050);
  EXPECT_FALSE(DataManager::Instance()->userData->HasRewardsFromLastGame());
}

TEST_F(LobbyAfterMatch, TheStarShowsALevelOnceItIsCelebrated) {
  StartInLobby({.level = 2, .exp = 30});
  ComeBackFromMatch({.coins = 50, .exp = 15});
  // The stored level rises at once, while the star waits for the dialog. Until then the bar shows
  // the 30 points from before the match.
  EXPECT_EQ(User().level, 3);
  EXPECT_EQ(TextOf("PlayerInfo/Level"), "2");
  EXPECT_FLOAT_EQ(Get<Slider>("PlayerInfo/LevelProgress").Value(), 0.75F);
  ASSERT_TRUE(WaitUntil(IsDialogOpen<LevelUpDialog>));
  EXPECT_EQ(TextOf("PlayerInfo/Level"), "3");
}

TEST_F(LobbyAfterMatch, PointsOfARaceThatWasNotJoinedLeaveNothingOpen) {
  StartInLobby({.level = 4});
  ComeBackFromMatch({.racePoints = 3});
  // No tap is needed: points without a race have nothing to show, yet they must be cleared like
  // other rewards.
  EXPECT_TRUE(IsIdle());
  EXPECT_FALSE(DataManager::Instance()->userData->HasRewardsFromLastGame());
}

TEST_F(LobbyAfterMatch, OneCityAVisit) {
  StartInLobby({.level = 4});
  // The keys are enough for two cities, but a visit opens only one. The bar stays full at 9/9
  // until the next return opens the second.
  ComeBackFromMatch({.items = {{BlueKey, 5}, {"key_green", 9}}});
  TapThrough();
  EXPECT_EQ(User().lastUnlockedRoom->roomName, "accra");
  EXPECT_EQ(TextOf("KeyBar/Count"), "9/9");
  ComeBackFromMatch({.coins = 10});
  TapThrough();
  EXPECT_EQ(User().lastUnlockedRoom->roomName, "dakar");
}

TEST_F(LobbyAfterMatch, TheViewThatTheMatchAskedForWaitsForACityThatIsDue) {
  StartInLobby({.level = 4});
  ComeBackFromMatch({.items = {{BlueKey, 5}, {"key_green", 9}}});
  TapThrough();
  // The wish is set while a second city is still due. That city has to open first, and the wish
  // must not get lost over it.
  StartupService::Instance()->SetNextView("ShopView");
  ComeBackFromMatch({});
  TapThrough();
  EXPECT_EQ(User().lastUnlockedRoom->roomName, "dakar");
  EXPECT_EQ(ViewName(), "ShopView");
}

TEST_F(LobbyAfterMatch, ANameSavedWhileACityOpensLetsItOpen) {
  // The five keys are there from the start, so the city is due without any match, at the same time
  // as the dialog for the name.
  StartInLobby({.hasChosenName = false, .level = 4, .items = {{BlueKey, 5}}, .abValues = {{"skipTutorial", 0}}});
  Tap("UserInfoDialog/Select");
  TapThrough();
  EXPECT_EQ(User().lastUnlockedRoom->roomName, "accra");
}

TEST_F(LobbyAfterMatch, TheNextCitysSignCountsTheKeysOfALevelsChest) {
  StartInLobby({.level = 2, .items = {{BlueKey, 1}}});
  AddKeyToChestOf(2);
  ComeBackFromMatch({.exp = 60});
  TapThrough();
  // One key from the start and one from the chest. The bar and the sign of the city are separate
  // views and have to agree.
  EXPECT_EQ(TextOf("KeyBar/Count"), "2/5");
  EXPECT_EQ(TextOf("Accra/Progress/Key/Count"), "2/5");
}

TEST_F(LobbyAfterMatch, TheLevelThatOpensTheRaceStartsOneEvenWhenACityComesBetween) {
  StartInLobby({.level = 4, .items = {{BlueKey, 4}}});
  // This key is the fifth, so the city opens between the level-up and the start of the race.
  AddKeyToChestOf(4);
  ComeBackFromMatch({.exp = 80});
  TapThrough([&] { return IsShown("RaceFlight/Flyer"); });
  EXPECT_EQ(User().lastUnlockedRoom->roomName, "accra");
  EXPECT_TRUE(IsShown("RaceFlight/Flyer"));
  EXPECT_TRUE(DataManager::Instance()->HasActiveLeaderBoard());
  WaitUntil(IsDialogOpen<LeaderBoardTutorialDialog>, 5, "the invitation to the race");
  EXPECT_FALSE(IsShown("RaceFlight/Flyer"));
}

// Gives flying coins a target that disappears before they arrive, and other rewards no target.
class VanishingTarget : public Component, public IRewardTargetProvider {
 public:
  GetRewardEffect* GetRewardTargetObject(RewardType type) override {
    if (type != RewardType::Coin) return nullptr;
    SceneObject& counter = Object().AddChild("Counter");
    // The effect returned below sits on this object and disappears with it, so the coins lose
    // their target in mid-flight.
    counter.DestroyAfter(0.3);
    return &GetRewardEffect::AddTo(counter, counter, "lobby/receive_coins");
  }
  GetRewardEffect* GetRewardTargetObject(CollectionItemType, const std::string&) override { return nullptr; }
};

TEST_F(LobbyAfterMatch, RewardsWithoutAPlaceToLandStillEndTheDialogOnce) {
  StartInLobby({.level = 4});
  DataList<RewardData> rewards;
  // Covers a reward without a target, one of no type, and two whose targets disappear.
  for (const RewardType type : {RewardType::Gem, RewardType::Coin, RewardType::None, RewardType::Coin})
    rewards.emplace_back(std::make_shared<RewardData>())->Init(type, 5);
  int distributed = 0;
  DialogManager::Instance()->Show<RewardDistributeDialog>(RewardDistributeDialog::ConstructParameters(
      rewards, nullptr, [&] { distributed++; }, SceneObject::New("Screen").Add<VanishingTarget>()));
  Wait(5);
  // 0 would mean that the dialog waits for ever for a landing, and 2 that both groups of coins
  // reported the end.
  EXPECT_EQ(distributed, 1);
}

}  // namespace
}  // namespace ludo
