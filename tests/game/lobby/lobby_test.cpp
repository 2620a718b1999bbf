/*
 * Plays through the lobby as a user would, with taps, drags and the back key, and checks what lies
 * in front and what has become of the player's record. Every test begins with StartInLobby, which
 * gets the player that the test needs, and lets time pass where a result takes a while to show.
 * The managers and the player are singletons, so the checks read the same objects that the taps
 * have changed. After a test's last line, TearDown of the fixture still fails it if an error was
 * collected.
 */
#include "core/ui/popup_manager.h"
#include "data/cheat_manager.h"
#include "data/enums/rewards.h"
#include "data/game_data.h"
#include "data/models/config_models.h"
#include "data/models/user_models.h"
#include "data/records/rooms.h"
#include "data/records/user_profile.h"
#include "lobby/navigation/navigation_bar.h"
#include "lobby/race/leader_board_dialog.h"
#include "lobby/rewards/reward_item.h"
#include "lobby_stage.h"
#include "persistence/cache/cache_service.h"
#include "platform/device/screen.h"
#include "platform/scene/camera.h"
#include "platform/storage/files.h"

namespace ludo {
namespace {

using LobbyTest = LobbyStage;

// All ways are walked in one lobby, so each has to end in the state it began in, or the rows after
// it would start from the wrong place.
TEST_F(LobbyTest, EveryButtonLeadsSomewhereAndBack) {
  StartInLobby({.level = 4});
  const struct {
    const char *button, *leadsTo, *back;
  } ways[] = {{"LobbyMainView/Play", "SelectModeView", "SelectModeView/Close"},
              {"FriendsAndLocal", "LocalMultiplayerView", "LocalMultiplayerView/Close"},
              {"Sandbox", "SettingsView", "SettingsView/Close"},
              {"LobbyMainView/Coins", "ShopView", "HomeTab"},
              {"LobbyMainView/Gems", "ShopView", "HomeTab"},
              {"ShopTab", "ShopView", "HomeTab"},
              {"CollectionsTab", "CollectionsView", "HomeTab"},
              {"FriendsTab", "SocialFriendsView", "HomeTab"},
              {"Items/ProfileTab", "PlayerProfileView", "PlayerProfileView/Close"},
              {"PlayerInfo", "UserInfoDialog", "UserInfoDialog/Select"},
              {"TopBar/Settings", "SettingDialog", "SettingDialog/Close"},
              {"KeyBar", "CityUnlockKeyPopup", nullptr},
              {"CityInfo", "CityPossibleRewardsPopup", nullptr}};
  for (const auto& way : ways) {
    SCOPED_TRACE(way.button);
    Tap(way.button);
    Wait(0.6);
    EXPECT_TRUE(IsShown(std::string(way.leadsTo) + "/Container"));
    // Rows without a way back open popups, which a tap at a bare place near the left edge has to
    // close.
    way.back ? Tap(way.back) : TapAt({12, 1500});
    Wait(0.6);
    ASSERT_EQ(ViewName(), "LobbyMainView");
    ASSERT_TRUE(IsIdle() && !PopupManager::Instance()->IsAnyPopUpOpened());
    EXPECT_TRUE(IsShown("LobbyMainView/Play") && IsShown("HomeTab"));
  }
}

TEST_F(LobbyTest, TheBackKeyClosesWhatLiesInFrontAndNothingElse) {
  StartInLobby({.level = 4});
  // Each row has room for three steps but uses two at most, so its remaining entries are null and
  // end the loop over the taps. A row with three steps would have no such end.
  const struct {
    const char *tap, *opens;
  } ways[][3] = {{{"LobbyMainView/Play", "SelectModeView/Container"}, {"ModeTooltip", "TooltipPopup/Container"}},
                 {{"Sandbox", "SettingsView/Container"}},
                 {{"ShopTab", "ShopView/Container"}, {"TakeGift", "DailyGiftDialog/Container"}},
                 {{"FriendsTab", "SocialFriendsView/Container"}},
                 {{"CollectionsTab", "CollectionsView/Container"}, {"Ivory Dice", "DicePreview/Container"}},
                 {{"Items/ProfileTab", "PlayerProfileView/Container"}},
                 {{"TopBar/Settings", "SettingDialog/Container"}, {"Facebook/LogIn", "Login with Facebook?"}},
                 {{"PlayerInfo", "UserInfoDialog/Container"}},
                 {{"KeyBar", "CityUnlockKeyPopup/Container"}}};
  for (const auto& way : ways) {
    size_t depth = 0;
    for (; way[depth].tap; depth++) {
      Tap(way[depth].tap);
      Wait(0.6);
    }
    // Closing runs backwards: after two taps depth is 2, and the body sees 1, then 0. That the
    // lower one is still shown when its round begins proves that one press has closed only one
    // thing.
    while (depth-- > 0) {
      ASSERT_TRUE(IsShown(way[depth].opens)) << way[depth].opens;
      Press(Key::Escape);
      Wait(0.6);
      ASSERT_FALSE(IsShown(way[depth].opens)) << way[depth].opens;
    }
    Press(Key::Escape);
    ASSERT_EQ(ViewName(), "LobbyMainView");
  }

  Tap("FriendsAndLocal");
  Wait(0.6);
  Tap("RoomCode");
  Press(Key::Escape);
  ASSERT_EQ(ViewName(), "LocalMultiplayerView") << "it has only ended the edit";
  Tap("Create");
  // No time passes between the tap and the key, so the press arrives while the match is being
  // prepared.
  Press(Key::Escape);
  EXPECT_EQ(ViewName(), "LocalMultiplayerView") << "the match is on its way";
  EXPECT_TRUE(errors.empty());
}

TEST_F(LobbyTest, TheButtonsThatComeAndGoLeadSomewhereToo) {
  StartInLobby({.level = 4, .cities = 2});
  OpenTheRace();
  WaitFor("JoinRace");
  Wait(0.5);
  Tap("JoinRace");
  Wait(0.5);
  Tap("SelectModeView/Close");
  Wait(0.5);
  Tap("UpperControls/Race");
  EXPECT_TRUE(IsDialogOpen<LeaderBoardDialog>());
  DialogManager::Instance()->Hide<LeaderBoardDialog>();

  Drag("RoomSelection/Scroll", {0, -420}, 1.5);
  WaitFor("PlayToUnlock");
  // A city that is still locked has its own button instead of Play. The tap on it makes the city
  // the current room, and the button goes.
  EXPECT_FALSE(IsShown("LobbyMainView/Safe/Play"));
  Tap("PlayToUnlock");
  Wait(1.5);
  EXPECT_EQ(GameData::CurrentRoom()->roomName, "accra");
  EXPECT_FALSE(IsShown("PlayToUnlock"));

  WaitFor("FreeItem/Free");
  Wait(0.5);
  Tap("FreeItem/Free");
  EXPECT_EQ(ViewName(), "ShopView");
  EXPECT_FALSE(IsShown("FreeItem/Free"));
}

TEST_F(LobbyTest, TwoTapsOnPlayOpenTheSetUpOnce) {
  StartInLobby();
  Tap("LobbyMainView/Play");
  // The second tap comes before any time has passed. One event, and a single step back to the
  // lobby, show that the view was opened only once.
  Tap("LobbyMainView/Play");
  Wait(1);
  EXPECT_EQ(SentEvents("main_menu_click_play").size(), 1U);
  ViewManager::Instance()->Back();
  EXPECT_EQ(ViewName(), "LobbyMainView");
}

TEST_F(LobbyTest, TheBarOpensWithTheLevels) {
  StartInLobby({.level = 1});
  EXPECT_TRUE(IsShown("ShopTab/Lock"));
  EXPECT_FALSE(IsShown("LobbyMainView/Coins/Plus"));
  ComeBackFromMatch({.exp = 20});
  TapThrough();
  EXPECT_FALSE(IsShown("ShopTab/Lock"));
  EXPECT_TRUE(IsShown("LobbyMainView/Coins/Plus"));
  Tap("FriendsTab");
  EXPECT_TRUE(IsShown("Coming Soon"));
  EXPECT_EQ(ViewName(), "LobbyMainView");
}

TEST_F(LobbyTest, TheFreeGiftCallsThreeTimesOnceItIsDue) {
  StartInLobby({.level = 4, .secondsToDailyGift = 5, .isOnline = false});
  EXPECT_FALSE(IsShown("ShopTab/Badge"));
  Wait(7);
  EXPECT_TRUE(IsShown("ShopTab/Badge"));
  NavigationBar::Instance()->InitFreeItem();
  NavigationBar::Instance()->InitFreeItem();  // replaces the first series
  int appearances = 0;
  bool wasShown = false;
  for (int second = 0; second < 45; second++) {
    Wait(1);
    const bool isShown = IsShown("FreeItem/Free");
    // Only the change from hidden to shown counts, so a call that lasts several seconds is one
    // appearance: hidden, shown, shown, hidden, shown makes 2.
    appearances += isShown && !wasShown;
    wasShown = isShown;
  }
  EXPECT_EQ(appearances, 3);
}

TEST_F(LobbyTest, TheFirstCityPaysOnceHoweverOftenTheTutorialShowsIt) {
  StartInLobby({.coins = 0, .items = {{BlueKey, 2}}});
  Lobby().ShowLocationUnlock();
  // The player began with no coins, so the whole balance is what the first showing has paid.
  const int welcome = User().coins;
  EXPECT_GT(welcome, 0);
  EXPECT_EQ(User().unlockedRooms.size(), 1U) << "who began in it has it once";
  EXPECT_EQ(CacheService::GetUserDataModel(false)->UnlockedRooms.size(), 1U) << "and so has the next start";
  Frames(2);
  Kill();
  Lobby().ShowLocationUnlock();
  EXPECT_EQ(User().coins, welcome);
  // Two keys at the start, one spent and three received make 4. Going through this twice would
  // change the sum.
  EXPECT_EQ(CountOf(BlueKey), 2 - 1 + 3);
}

TEST_F(LobbyTest, BehindTheLastCityThereIsNoKeyBar) {
  StartInLobby({.level = 4, .cities = static_cast<int>(PackagedConfig().RoomCities.Get().size())});
  EXPECT_EQ(Lobby().GetNextLockedRoom(), nullptr);
  EXPECT_FALSE(IsShown("KeyBar"));
}

TEST_F(LobbyTest, TheHighestBalanceIsNoDebt) {
  // This is 2147483647, the largest 32-bit int, or about 2.1 thousand million. Adding to it within
  // that type would overflow.
  StartInLobby({.coins = INT32_MAX});
  EXPECT_EQ(TextOf("LobbyMainView/Coins"), "2.1kkk");
}

TEST_F(LobbyTest, TheProfileNamesTheNextFeatureAndGoesBack) {
  StartInLobby({.level = 4, .exp = 30});
  Tap("Items/ProfileTab");
  Wait(0.5);
  EXPECT_FALSE(IsShown("HomeTab"));
  EXPECT_EQ(TextOf("PlayerProfileView/ProfileTab/Count"), "30/80");
  EXPECT_NE(TextOf("PlayerProfileView/ProfileTab/Hint").find("level 5"), std::string::npos);
  Tap("PlayerProfileView/Close");
  EXPECT_EQ(ViewName(), "LobbyMainView");
}

TEST_F(LobbyTest, TheProfileFitsAScreenThatHasBecomeShorter) {
  Screen::Set({1080, 2400});
  StartInLobby({.level = 4});
  // The lobby is already built for the tall screen, so the profile must follow the new size and
  // not the one at the start.
  Screen::Set({800, 1200});
  Wait(0.1);
  Tap("Items/ProfileTab");
  Wait(0.5);
  // y is the smaller bound and Max().y the greater one, so each comparison below demands that two
  // parts don't overlap in height.
  const auto boundsOf = [this](const std::string& part) { return Find("PlayerProfileView/" + part)->Rect().BoundsIn(Camera::View()); };
  EXPECT_GT(boundsOf("Panel").y, boundsOf("VersionNumber").Max().y);
  EXPECT_LT(boundsOf("Face").Max().y, boundsOf("TabRow").y);
}

TEST_F(LobbyTest, ABagOpensIntoOneReward) {
  StartInLobby();
  auto bag = std::make_shared<RewardBagData>();
  for (const int amount : {10, 20, 30}) bag->rewards.emplace_back(std::make_shared<RewardData>())->Init(RewardType::Coin, amount);
  RewardItem& card = RewardItem::Build(*Lobby().VFXParent());
  card.Init(bag);
  EXPECT_EQ(TextOf("Effects/Reward"), "x3");
  // Before the claim the card shows the number of rewards, 3, and afterwards their sum, 10 + 20 +
  // 30 = 60. The sum must not be written into the bag's first reward, which stays 10.
  EXPECT_EQ(card.ClaimBag()->rewardValue, 60);
  EXPECT_EQ(TextOf("Effects/Reward"), "x60");
  EXPECT_EQ(bag->rewards[0]->rewardValue, 10);
}

#ifdef LUDO_DEVELOPMENT
TEST_F(LobbyTest, DebuggingAidsGiveTheKeysAndForgetThePlayer) {
  StartInLobby({.level = 4, .coins = 77});
  CheatManager::Instance()->CollectNeededKeys();
  EXPECT_EQ(CountOf(BlueKey), 5);
  // The file is something the old player leaves behind. The reset must remove it together with the
  // level and the coins.
  ReplaceFile(Folder() / "images/old.png", "picture");
  CheatManager::Instance()->ResetAccount();
  Wait(0.5);
  Tap("Yes");
  Frames(2);
  WaitForFirstScreen();
  EXPECT_FALSE(std::filesystem::exists(Folder() / "images/old.png"));
  EXPECT_EQ(User().level, 1);
  EXPECT_EQ(User().coins, 1000);
}
#endif

}  // namespace
}  // namespace ludo
