/*
 * Plays through the lobby's carousel of cities: dragging, tapping, wheel and programmed journeys,
 * then unlocking a city with keys and the popups that explain it. The tests change the live config
 * records, so a cell must be told to refresh its panels when its keys change under it. Most
 * actions are followed by a wait, because the carousel needs time to settle before the current
 * city can be compared.
 */
#include "core/ui/popup_manager.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "data/records/rooms.h"
#include "data/records/user_data.h"
#include "game/lobby/lobby_stage.h"
#include "lobby/cities/city_first_appearance_skeleton_controller.h"
#include "lobby/cities/city_unlock_key_popup.h"
#include "lobby/cities/room_selection.h"
#include "lobby/cities/room_selection_item.h"
#include "lobby/cities/room_unlock_dialog.h"
#include "lobby/main/game_lobby_controller.h"
#include "lobby/rewards/reward_item.h"
#include "match_ui/finish/chest_reward_open_dialog.h"
#include "platform/loop/time.h"
#include "platform/ui/slider.h"

namespace ludo {
namespace {

class Cities : public LobbyStage {
 protected:
  // Counts from 0: Lagos is 0, Accra 1, Dakar 2. The record is the one the lobby itself uses, so
  // changes to it take effect there.
  static std::shared_ptr<RoomData> City(size_t number) { return Config().roomsData[number]; }
  static std::string Current() { return GameData::CurrentRoom()->roomName; }
  RoomSelection& Carousel() { return Get<RoomSelection>("RoomSelection"); }
  RoomSelectionItem& Cell(size_t number) { return *Carousel().GetRoomUnlockItem(*City(number)); }
  // Drags slowly, so that the carousel doesn't coast. A drag downwards leads to later cities.
  void Pull(float cities) {
    // One city is 420 units high, so Pull(0.4) drags 168 and falls back, while Pull(0.7) drags 294
    // and reaches the next.
    Drag("RoomSelection/Scroll", {0, -420 * cities}, 3);
    Wait(0.6);
  }
  void TapThroughChest() {
    // Taps until the scene is gone, so the number of steps in the chest doesn't matter.
    WaitUntil([&] {
      TapAt({540, 170});
      Wait(0.3);
      return !IsShown("RoomUnlock");
    });
  }
};

TEST_F(Cities, TheCarouselSnapsToTheNearestCityAndMakesItCurrent) {
  StartInLobby({.cities = 2, .city = "lagos"});
  struct Case {
    float pull;
    const char *city, *button;
  };
  // Each pull starts where the one before ended. The last starts at the first city and must not
  // leave it.
  for (const Case& one : {Case{0.4F, "lagos", "Play"}, Case{0.7F, "accra", "Play"}, Case{1, "dakar", "PlayToUnlock"},
                          Case{-2, "lagos", "Play"}, Case{-1.5F, "lagos", "Play"}}) {
    Pull(one.pull);
    EXPECT_EQ(Current(), one.city) << one.pull;
    EXPECT_TRUE(IsShown(one.button)) << one.pull;
  }
  Pull(2);
  // Dakar is locked, so the button leads back to Accra, the last of the two open cities.
  Tap("PlayToUnlock");
  Wait(0.7);
  EXPECT_EQ(Current(), "accra");
  EXPECT_EQ(Cell(1).CitySkeleton().CurrentAnimation(), "idle");
  EXPECT_EQ(Cell(0).CitySkeleton().CurrentAnimation(), "static");
  // The island that has been passed is fully transparent, and only the current one moves.
  EXPECT_EQ(Cell(0).CitySkeleton().color.a, 0);
}

TEST_F(Cities, TheOneBeforeLiesInSightAndATapLeadsThere) {
  StartInLobby({.cities = 3, .city = "dakar"});
  for (const char* city : {"accra", "lagos"}) {
    ASSERT_TRUE(IsShown("PreviousCity"));
    Tap("PreviousCity");
    Wait(1);
    EXPECT_EQ(Current(), city);
  }
  EXPECT_FALSE(IsShown("PreviousCity"));
}

// A cell that is placed only after the first picture would visibly jump.
TEST_F(Cities, StandInTheirPlacesInTheFirstPictureOfTheLobby) {
  // Prepare and Launch are used instead of StartInLobby, so that the test sees the lobby as soon
  // as its scene is active. The cells are compared exactly: position, size and opacity may not
  // change at all.
  Prepare({.cities = 3, .city = "accra"});
  Launch();
  ASSERT_TRUE(WaitUntil([] { return Scenes::ActiveName() == "MainScreen"; }));
  const auto look = [this] {
    std::vector<std::tuple<Vec2, Vec2, float>> cells;
    for (size_t i = 0; i < Config().roomsData.size(); i++)
      cells.emplace_back(Cell(i).Object().LocalPosition(), Cell(i).Object().LocalScale(), Cell(i).CitySkeleton().color.a);
    return cells;
  };
  const auto first = look();
  Wait(0.5);
  EXPECT_EQ(look(), first);
}

TEST_F(Cities, AWheelTurnsTheCarouselCityByCity) {
  StartInLobby({.cities = 2, .city = "lagos"});
  // The pointer has to rest above the carousel for the wheel to reach it.
  Input::FeedMove({540, 1100});
  // The last notch turns back at the first city and changes nothing.
  for (const auto& [notch, city] : {std::pair{1, "accra"}, {1, "dakar"}, {-1, "accra"}, {-1, "lagos"}, {-1, "lagos"}}) {
    Input::FeedWheel(static_cast<float>(notch));
    Wait(0.7);
    EXPECT_EQ(Current(), city);
  }
}

// The scroll view is still springing back while the carousel already moves to the nearest city.
TEST_F(Cities, AFlickBeyondTheFirstCityComesToRestOnIt) {
  StartInLobby({.cities = 2, .city = "lagos"});
  for (const char* from : {"lagos", "accra"})
    for (float pull : {-350.F, -500.F, -700.F})
      for (double seconds : {0.08, 0.15, 0.2, 0.3}) {
        // Starts each of the 24 flicks from the same city, whatever the last one did. The
        // comparison needs a std::string, as two char pointers would be compared by address.
        Carousel().NavigateToRoom(City(from == std::string("lagos") ? 0 : 1));
        Wait(0.2);
        Drag("RoomSelection/Scroll", {0, -pull}, seconds);
        Wait(2);
        EXPECT_EQ(Current(), "lagos") << from << " " << pull << " in " << seconds;
      }
}

TEST_F(Cities, ATapLeadsToAnOpenCityAndExplainsALockedOne) {
  StartInLobby({.cities = 2, .city = "lagos"});
  Tap("Items/Accra");
  Wait(0.7);
  EXPECT_EQ(Current(), "accra");
  Tap("Items/Dakar");
  EXPECT_TRUE(IsShown("Collect keys to unlock this city"));
  // Lets the first message pass before the second tap.
  Wait(5);
  Tap("Items/Timbuktu");
  EXPECT_TRUE(IsShown("Unlock the previous city first"));
  EXPECT_EQ(Current(), "accra");
}

TEST_F(Cities, ANewJourneyOrADragDropsTheOneBefore) {
  StartInLobby({.cities = 4, .city = "lagos"});
  // Each journey adds a different number, so the sum tells which of them arrived. The final 10
  // stands for the second alone: the first was replaced by it and the third was ended by a drag
  // too short to change the city.
  int arrivals = 0;
  Carousel().NavigateToNext(
      City(3), [&] { arrivals += 1; }, 0.2F);
  Wait(0.3);
  Carousel().NavigateToNext(
      City(1), [&] { arrivals += 10; }, 0.2F);
  Wait(2);
  EXPECT_EQ(Current(), "accra");
  Carousel().NavigateToNext(
      City(3), [&] { arrivals += 100; }, 0.05F);
  Pull(0.2F);
  Wait(5);
  EXPECT_EQ(arrivals, 10);
}

TEST_F(Cities, TheNextCityCountsKeysOnlyAsFarAsItNeedsThem) {
  StartInLobby({.items = {{BlueKey, 2}, {"key_green", 9}}});
  // Accra now needs 5 blue and 3 green keys. The player has 2 and 9, and of the 9 only 3 count: 2
  // + 3 of 8. The 6 spare ones can't stand in for blue, so the city isn't ready.
  City(1)->unlockKeys[DataManager::Instance()->GetCollectionItemDataById("key_green")] = 3;
  Cell(1).RefreshPanels();
  Frames();
  EXPECT_EQ(TextOf("Items/Accra/Progress/Bar/Count"), "5/8");
  EXPECT_TRUE(IsShown("9/3"));
  EXPECT_FALSE(IsShown("Items/Accra/Ready"));

  // A city without keys must show a full bar, although there is nothing to divide by.
  City(1)->unlockKeys.clear();
  Cell(1).RefreshPanels();
  EXPECT_EQ(Get<Slider>("Items/Accra/Progress").Value(), 1);
}

TEST_F(Cities, AnUnlockPaysOnceAndLeavesTheLobbyAsItWas) {
  StartInLobby({.level = 2, .coins = 1000, .items = {{BlueKey, 4}}});
  // The places are noted before the unlock, which moves the widgets away and has to bring them
  // back exactly.
  const Vec2 play = Find("Play")->Position(), bar = Find("TopBar")->Position();
  // The fifth blue key comes from the match and completes the 4 from before.
  ComeBackFromMatch({.items = {{BlueKey, 1}}});
  ASSERT_TRUE(WaitFor("RoomName/News"));
  EXPECT_LT(Get<Label>("RoomName/News").color.a, 0.5F) << "the words fade in from their first frame on";
  ASSERT_TRUE(WaitUntil([] { return DialogManager::Instance()->Get<ChestRewardOpenDialog>() != nullptr; }));
  TapThroughChest();
  Wait(1);
  EXPECT_EQ(Current(), "accra");
  EXPECT_EQ(Find("Play")->Position(), play);
  EXPECT_EQ(Find("TopBar")->Position(), bar);
  for (const char* widget : {"Items/Accra/Island", "Items/Accra/Fee", "Items/Dakar/Progress", "CityInfo", "NextCity"})
    EXPECT_TRUE(IsShown(widget)) << widget;
  for (const char* widget : {"Items/Accra/Lock", "Items/Accra/Asleep", "Items/Accra/Progress"}) EXPECT_FALSE(IsShown(widget)) << widget;
  // From here on the values come from what was saved: the chest's 3000 coins were added once and
  // the 5 keys are spent.
  Kill();
  EXPECT_EQ(User().coins, 4000);
  EXPECT_EQ(CountOf(BlueKey), 0);
  EXPECT_EQ(Current(), "accra");
}

TEST_F(Cities, AnUnlockWithoutAChestEndsByItselfEvenUnderARestingFinger) {
  StartInLobby({.level = 2, .items = {{BlueKey, 4}}});
  // Without a reward there is no chest to tap, so the scene has to end by itself.
  City(1)->unlockReward = nullptr;
  Input::FeedPress({540, 1100});
  Frames();
  Input::FeedMove({540, 1000});
  Frames(2);
  DataManager::Instance()->userData->GetUserCollectionItem(*City(1)->unlockKeys.begin()->first)->SetCount(5);
  GameLobbyController::Instance()->SetNewUnlockedRoom(City(0));
  ASSERT_TRUE(WaitFor("RoomUnlock"));
  WaitUntil([&] {
    // The finger is never lifted. It trembles by one unit from frame to frame, so the carousel
    // keeps getting input while the scene moves it.
    Input::FeedMove({540, 1000 + static_cast<float>(Time::FrameCount() % 2)});
    return !IsShown("RoomUnlock");
  });
  EXPECT_EQ(Current(), "accra");
}

TEST_F(Cities, TheFirstCityBuildsItselfUpAndReportsTwice) {
  StartInLobby();
  int reports = 0;
  // The callback comes twice in one run, so whoever passes one must be able to bear a second call.
  // Island and ribbon are hidden at once, before any frame is drawn.
  Get<CityFirstAppearanceSkeletonController>("FirstCity").StartAppearanceAnimation([&] { reports++; });
  EXPECT_FALSE(IsShown("Items/Lagos/Island"));
  EXPECT_FALSE(IsShown("RoomName/Ribbon"));
  Wait(7);
  EXPECT_EQ(reports, 2);
  EXPECT_EQ(Cell(0).CitySkeleton().CurrentAnimation(), "idle");
  EXPECT_EQ(TextOf("RoomName"), "Lagos");
  for (SceneObject* effect : Find("FirstCity")->Children()) EXPECT_TRUE(effect->IsActive()) << effect->Name();
}

TEST_F(Cities, EveryCityHasAnIslandThatRestsAndLives) {
  StartInLobby();
  // The carousel plays both animations by these names, so a city added to the config without one
  // of them fails here.
  for (size_t i = 0; i < Config().roomsData.size(); i++)
    for (const char* animation : {"static", "idle"}) EXPECT_TRUE(Cell(i).CitySkeleton().Data().FindAnimation(animation)) << i << animation;
}

TEST_F(Cities, ThePopupsExplainACityAndCloseOnATapBesideThem) {
  StartInLobby();
  for (const char* key : {"key_green", "key_coral", "key_clay"})
    City(1)->unlockKeys[DataManager::Instance()->GetCollectionItemDataById(key)] = 2;
  // The popup object outlives its closing, so the reference stays valid, but its key objects are
  // there only while it is open.
  const auto& keys = *PopupManager::Instance()->Get<CityUnlockKeyPopup>(0);
  Tap("KeyBar");
  Wait(0.5);
  ASSERT_TRUE(keys.GetKeyObject("key_clay"));
  EXPECT_FALSE(keys.GetKeyObject("key_nile"));
  TapAt({540, 1700});
  EXPECT_FALSE(keys.IsOpen());
  EXPECT_FALSE(keys.GetKeyObject("key_clay"));

  Tap("CityInfo");
  EXPECT_EQ(TextOf("CityPossibleRewardsPopup/Amount"), "100");
  Wait(0.5);
  TapAt({540, 1700});
  // Accra is still locked, so the same popup shows its keys in place of the amount.
  Pull(1);
  Tap("CityInfo");
  EXPECT_TRUE(IsShown("CityPossibleRewardsPopup/Keys"));
  EXPECT_FALSE(IsShown("CityPossibleRewardsPopup/Amount"));
}

TEST_F(Cities, TheDialogShowsTheChestAndClosesOnlyOnceItAsksForATap) {
  StartInLobby({.coins = 1000});
  int closed = 0;
  DialogManager::Instance()->Show<RoomUnlockDialog>(RoomUnlockDialog::ConstructParameters(City(1)), [&] { closed++; });
  Wait(0.8);
  // This tap comes too early and must be ignored. Only the one after the chest has been shown
  // closes the dialog, and the callback comes once.
  TapAt({540, 900});
  Wait(3);
  EXPECT_EQ(closed, 0);
  EXPECT_EQ(Find("RoomUnlockDialog")->GetAllInChildren<RewardItem>().size(), 4U);
  TapAt({540, 900});
  EXPECT_EQ(closed, 1);
  // The dialog only shows the reward; the coins are paid elsewhere.
  EXPECT_EQ(User().coins, 1000);
}

}  // namespace
}  // namespace ludo
