/*
 * Starts the game with content that it doesn't know, or no longer knows, and checks that it stays
 * playable and that nothing the player owns is lost. Most tests build a backend from a changed
 * copy of the configuration, run the app against it, end the run and start again with another
 * configuration. In between they compare the user's data in the app, the record on the backend and
 * the text that was sent. A backend is exchanged before a start, because that is when the app
 * takes up its configuration.
 */
#include <nlohmann/json.hpp>

#include "data/enums/items.h"
#include "data/enums/modes.h"
#include "data/models/config_document.h"
#include "data/models/user_models.h"
#include "data/records/building.h"
#include "data/records/user_data.h"
#include "lobby/lobby_stage.h"
#include "lobby/main/game_lobby_controller.h"
#include "persistence/cache/cache_service.h"
#include "platform/record/describe.h"
#include "platform/record/record_json.h"
#include "screens/setup/select_mode_view.h"
#include "support/tapping_player.h"
#include "support/test_backend.h"

namespace ludo {
namespace {

// Content from an older or newer configuration, app or server that this app doesn't know.
class UnknownContentTest : public LobbyStage {
 public:
  using Content = ConfigDataModel;

  // Reads the configuration document afresh for each backend, so a change in one run doesn't leak
  // into the next.
  static std::shared_ptr<TestBackend> BackendWith(const std::function<void(Content&)>& change) {
    const auto config = ReadConfigDocument();
    change(*config);
    return std::make_shared<TestBackend>(*config);
  }
  // The id must exist in the configuration, since the result is dereferenced without a check.
  static CollectionItemModel& Item(Content& config, const std::string& id) {
    return *FindFirst(config.CollectionItems, [&](const CollectionItemModel& item) { return item.Id == id; });
  }
  // Takes the ids from the record as it would be saved, not from the cities that the app has
  // resolved.
  static std::vector<std::string> Cities() {
    const auto player = DataManager::GetUserDataModel(*DataManager::Instance()->userData);
    return player->UnlockedRooms.Get();
  }
  // Goes the same way as a real reward. The item must be in the current configuration.
  static void Give(const std::string& itemId, int count) {
    const auto reward = std::make_shared<RewardData>();
    reward->Init(FindConfiguredItem(itemId), count);
    DataManager::Instance()->GiveRewardsToUser({reward});
  }
  // The record as it was sent to the backend, including what this version can't read.
  std::string SavedText() { return Backend().Asked("save_user_data").back().body; }
};

TEST_F(UnknownContentTest, WhatTheDeviceHasNotHeardOfYetOutlastsAnOfflineRun) {
  // Adds a city behind the last one and a new die. Both are clones of known content, so their ids
  // and the city's name and order are what is new about them.
  UseBackend(BackendWith([](Content& config) {
    const auto city = Clone(*config.RoomCities->back());
    city->Id = "city_kigali";
    city->RoomName = "kigali";
    city->Order++;
    config.RoomCities.push_back(city);
    const auto die = Clone(Item(config, "dice_clay"));
    die->Id = "dice_sand";
    config.CollectionItems.push_back(die);
  }));
  constexpr int allCities = 10;
  StartInLobby({.level = 20, .coins = 1000, .cities = allCities});
  // The added city has the highest order, so it is the last in the list, and it becomes the
  // eleventh that the player owns.
  GameLobbyController::Instance()->UnlockRoom(Config().roomsData.back());
  Give("dice_sand", 5);
  const int coins = User().coins;
  ASSERT_GT(coins, 1000) << "the city's chest";
  Wait(1);

  End(Ending::Quit);
  SetOnline(false);
  Start();
  Wait(10);
  // The offline run can't resolve the new city, so the player stands in the last one that it
  // knows.
  EXPECT_EQ(User().lastUnlockedRoom, Config().roomsData.back()) << "the furthest that this configuration has";
  EXPECT_EQ(User().coins, coins);
  SetOnline(true);
  // Saves from the run that doesn't know the new content. The record must still carry the eleventh
  // city and the five dice, or this save would erase them on the backend.
  DataManager::Instance()->SaveUserData();
  Wait(1);
  const auto saved = Backend().Player(User().UserId);
  EXPECT_EQ(saved->UnlockedRooms.size(), allCities + 1U);
  EXPECT_EQ(FindFirst(saved->UserDiceDataModels, [](const auto& die) { return die.CollectionItemDataId == "dice_sand"; })->Count, 5);

  Kill();
  Wait(10);
  EXPECT_EQ(User().lastUnlockedRoom->id, "city_kigali");
  EXPECT_EQ(Cities().size(), allCities + 1U);
  EXPECT_EQ(CountOf("dice_sand"), 5);
  // The city is known again but was already opened, so its chest isn't paid a second time.
  EXPECT_EQ(User().coins, coins);
}

TEST_F(UnknownContentTest, APlayerWhoseCitiesAreAllGonePlaysInTheFirst) {
  StartInLobby({.coins = 1000});
  End(Ending::Quit);
  UseBackend(BackendWith([](Content& config) {
    // Renames the one city that the player has, so none of the stored ids can be found any more.
    config.RoomCities->front()->Id = "city_eko";
    config.RoomCities->front()->RoomName = "eko";
  }));
  Start();
  Wait(10);
  EXPECT_EQ(User().lastUnlockedRoom->id, "city_eko");
  // Being put into the first city isn't an unlock, so it brings no coins.
  EXPECT_EQ(User().coins, 1000);
  TapAndWait("Play");
  EXPECT_EQ(ViewName(), "SelectModeView");
  End(Ending::Quit);
  UseBackend(std::make_shared<TestBackend>());
  Start();
  Wait(5);
  // The old id was kept meanwhile, so the player is back in the old city once the configuration
  // has it again.
  EXPECT_EQ(User().lastUnlockedRoom->id, "city_lagos");
  EXPECT_EQ(User().coins, 1000);
}

// Whatever has changed in one section of the configuration, or in all of them, the game must start, and offer matches.
TEST_F(UnknownContentTest, NoConfigurationKeepsThePlayerOut) {
  // One whole run: start, check the player, reach the offer of a match, and quit so that the next
  // backend can take over.
  const auto startsWith = [this](const std::function<void(Content&)>& change) {
    UseBackend(BackendWith(change));
    Start();
    ASSERT_TRUE(IsInLobby());
    EXPECT_EQ(User().coins, 1000);
    EXPECT_TRUE(User().lastUnlockedRoom && User().lastUnlockedRoom->id == "city_lagos");
    TapAndWait("FriendsAndLocal", 0.5);
    TapAndWait("Bots", 0.5);
    EXPECT_TRUE(IsShown("Start"));
    End(Ending::Quit);
  };
  // Resets one list and, with hasHole, appends a single entry that nobody fills in. The cast holds
  // because the sections below are chosen by the kind of their field.
  const auto change = [](Record& record, const Field& field, bool hasHole) {
    const auto& list = static_cast<const ListType&>(*field.type);
    list.Reset(field.In(record), true);
    if (hasHole) list.Append(field.In(record));
  };
  // Creates the player before any configuration is changed, so each run begins with the same one.
  Prepare({.level = 5, .coins = 1000});
  // Collects the lists of records from the descriptions of both classes, so a list that is added
  // to the configuration later is tested without a change here. The flag tells whether the field
  // belongs to the nested ConfigModel or to the document itself.
  std::vector<std::pair<bool, const Field*>> sections;
  for (const bool isSetting : {false, true})
    for (const Field& field : (isSetting ? ConfigModel::Class() : Content::Class()).Fields())
      if (field.type && field.type->kind == FieldKind::List && static_cast<const ListType&>(*field.type).element.kind == FieldKind::Record)
        sections.emplace_back(isSetting, &field);
  // One section at a time, with the unfilled entry in it.
  for (const auto& [isSetting, field] : sections) {
    SCOPED_TRACE(field->name);
    startsWith([&](Content& config) { change(isSetting ? static_cast<Record&>(*config.ConfigModel) : config, *field, true); });
  }
  // Then all of the sections at once, this time left empty.
  startsWith([&](Content& config) {
    for (const auto& [isSetting, field] : sections) change(isSetting ? static_cast<Record&>(*config.ConfigModel) : config, *field, false);
  });
}

TEST_F(UnknownContentTest, AModeATileAndARewardOfAnUnknownKindAreLeftOut) {
  constexpr int future = 77;
  UseBackend(BackendWith([](Content& config) {
    const auto mode = Clone(*config.GameModes->front());
    mode->Id = "mode_sprint";
    mode->GameModeType = future;
    // Keeps the clone from passing for an ordinary open mode: a high level, and not the default.
    mode->UnlockLevel = 99;
    mode->IsDefault = false;
    config.GameModes.push_back(mode);
    const auto players = Clone(*config.PlayerModes->front());
    players->Id = "players_six";
    players->PlayerModeType = future;
    config.PlayerModes.push_back(players);
    // The loop appends to the list that it walks through, so the count is taken beforehand.
    // Otherwise it would clone its own clones without end.
    for (size_t i = 0, count = config.GameBoardRewards.size(); i < count; i++) {
      const auto rewards = config.GameBoardRewards->at(i);
      const auto tile = Clone(*rewards->GameBoardRewards->front());
      tile->RewardType = future;
      // So heavy that the tile would almost certainly be drawn if it weren't left out.
      tile->Weight = 1'000'000;
      rewards->GameBoardRewards.push_back(tile);
      const auto ofNewMode = Clone(*rewards);
      ofNewMode->Id = *rewards->Id + "_sprint";
      ofNewMode->GameModeId = "mode_sprint";
      config.GameBoardRewards.push_back(ofNewMode);
      // Wherever the original table is listed, its clone for the unknown mode is listed too, so
      // the app does come across it.
      for (const auto& table : config.PlayerModeGameModeRewards)
        if (std::ranges::count(table->GameBoardRewardIds, *rewards->Id)) table->GameBoardRewardIds.push_back(*ofNewMode->Id);
    }
    for (const auto& level : config.LevelUpDataModels)
      for (const auto& chest : level->Chests) {
        const auto reward = Clone(*chest->FixedRewards->front());
        reward->RewardType = future;
        chest->FixedRewards.push_back(reward);
      }
  }));
  StartInLobby({.level = 8, .coins = 1000});
  // The unknown mode isn't among them.
  EXPECT_EQ(Config().gameModesData.size(), 3U);
  EXPECT_EQ(errors, std::vector<std::string>{});
  TapAndWait("FriendsAndLocal");
  EXPECT_TRUE(IsShown("Start"));
  Press(Key::Escape);
  Wait(0.5);
  TapAndWait("Play", 0.6);
  Tap("Start");
  ASSERT_TRUE(WaitUntil([] { return Scenes::ActiveName() == "Ludo"; }));
  // Plays a whole match, in which the unknown tile would have its chance to turn up.
  EXPECT_TRUE(TappingPlayer(*this).PlayToLobby());
  // Gives exactly the experience that is missing for level 9, so the level-up hands out a chest to
  // which a reward of the unknown kind was added.
  ComeBackFromMatch({.exp = DataManager::Instance()->GetExpSumToReachLevel(9) - User().exp});
  TapThrough();
  EXPECT_EQ(errors, std::vector<std::string>{});
}

TEST_F(UnknownContentTest, ACityWithoutPicturesOpensWithTheNextVersion) {
  UseBackend(BackendWith([](Content& config) {
    const auto city = Clone(*config.RoomCities->at(1));
    city->Id = "city_atlantis";
    city->RoomName = "atlantis";
    // The app has no pictures under this path, which is what keeps the city out.
    city->ImageUrl = city->IconSmallUrl = city->LockedImageUrl = "cities/atlantis";
    city->Order = 2;
    // Put second, among the cities that a player at this level would come to, and not at the end
    // where it could go unnoticed.
    config.RoomCities.Edit().insert(config.RoomCities->begin() + 1, city);
  }));
  StartInLobby({.level = 5, .coins = 1000});
  EXPECT_FALSE(FindById(Config().roomsData, "city_atlantis"));
  EXPECT_EQ(Config().roomsData.size(), PackagedConfig().RoomCities.size());
  EXPECT_EQ(errors, std::vector<std::string>{});
}

TEST_F(UnknownContentTest, WhatANewerAppHasSavedComesBackFromAnOlderOne) {
  StartInLobby({.coins = 1000});
  // Begins with what this app has saved and adds what a newer one would have written.
  const auto newer = JsonValue::Parse(SavedText()).Json();
  auto text = newer;
  // The backend should take this for the next save, so the number goes up by one.
  text["saveNumber"] = newer["saveNumber"].get<int64_t>() + 1;
  text["userAnalyticsData"]["finishedGameModes"] = {{"Quick", 2}, {"Sprint", 3}};
  text["boards"] = {{{"id", "board_gold"}, {"count", 4}}};
  const HttpRequest last = Backend().Asked("save_user_data").back();
  // Copies the app's last request and exchanges just the body, so the rest of it still fits the
  // player.
  HttpRequest save = last;
  save.body = text.dump();
  EXPECT_EQ(Backend().Core().Handle(save).code, 200);
  // The app now loads the newer record. The save that follows must not drop the parts it can't
  // read.
  Restart();
  DataManager::Instance()->SaveUserData();
  Wait(1);
  EXPECT_EQ(User().coins, 1000);
  EXPECT_EQ(DataManager::Instance()->userData->FinishedGameModes.Get(GameModeType::Quick), 2);
  End(Ending::Quit);
  // Starts without the backend, so the unknown parts have to come from the device's own storage
  // this time.
  SetOnline(false);
  Start();
  SetOnline(true);
  DataManager::Instance()->userData->IncreasePlayedGameModesCount(GameModeType::Quick);
  DataManager::Instance()->SaveUserData();
  Wait(1);
  const auto saved = JsonValue::Parse(SavedText()).Json();
  // Quick went from 2 to 3 through the call above, and the unknown Sprint kept its 3.
  EXPECT_EQ(saved["userAnalyticsData"]["finishedGameModes"], decltype(newer)({{"Quick", 3}, {"Sprint", 3}}));
  EXPECT_EQ(saved["boards"], text["boards"]);

  // After an update, the app knows a member that the older app could only keep as text.
  End(Ending::Quit);
  // Writes the state before an update straight into the database: the journal appears among the
  // unknown members, next to an older text in UnheardJson.
  CacheService::GetDbManager()->Execute(
      R"(UPDATE UserDataModel SET UnheardJson='[{"name":"old"}]', OthersJson='{"journal":[{"name":"new"}],"boards":1}')");
  // The journal among the unknown members is taken up as the real one. After that, "boards" is the
  // one entry left in Others.
  EXPECT_TRUE(CacheService::GetUserDataModel(false)->GetJournal().Has("new"));
  EXPECT_EQ(CacheService::GetUserDataModel(false)->Others.size(), 1U);
}

TEST_F(UnknownContentTest, ShardsOfAnUnknownItemWaitForItAndAreNotTheItem) {
  // Takes the item out of the configuration, while the level's chest still hands out its shards.
  UseBackend(BackendWith(
      [](Content& config) { std::erase_if(config.CollectionItems.Edit(), [](const auto& item) { return item->Id == "token_lion"; }); }));
  StartInLobby({.level = 55, .coins = 1000});
  ComeBackFromMatch({.exp = DataManager::Instance()->GetExpSumToReachLevel(56) - User().exp});
  TapThrough();
  End(Ending::Quit);
  // This configuration has the item again, so the shards that were kept can now be counted.
  UseBackend(std::make_shared<TestBackend>());
  Start();
  const auto lion = DataManager::Instance()->userData->GetUserCollectionItem(*FindConfiguredItem("token_lion"));
  EXPECT_EQ(lion->Count(), 7) << "of the level's chest";
  // Having shards must not be mistaken for owning the item.
  EXPECT_NE(lion->state, CollectionItemState::Acquired);
}

TEST_F(UnknownContentTest, ASpecialEventDoesNotTakeWhatIsOwned) {
  // One item is owned and another is equipped. The third one used below, dice_clay, is neither.
  StartInLobby({.acquired = {"token_lion"}, .equipped = {"dice_coral"}});
  const auto stateOf = [](const char* id) {
    return DataManager::Instance()->userData->GetUserCollectionItem(*FindConfiguredItem(id))->state;
  };
  End(Ending::Quit);
  UseBackend(BackendWith([](Content& config) {
    for (const char* id : {"dice_coral", "token_lion", "dice_clay"}) Item(config, id).UnlocksInSpecialEvent = true;
  }));
  Start();
  // Shows that the event's flag takes effect at all: the item that isn't owned gets locked.
  EXPECT_EQ(stateOf("dice_clay"), CollectionItemState::Locked);
  End(Ending::Quit);
  UseBackend(std::make_shared<TestBackend>());
  Start();
  // After the event both items are still owned, and the equipped one is still in use.
  EXPECT_EQ(stateOf("dice_coral"), CollectionItemState::Acquired);
  EXPECT_EQ(stateOf("token_lion"), CollectionItemState::Acquired);
  EXPECT_EQ(DataManager::Instance()->userData->EquippedSkins.Get(CollectionItemType::Dice)->id, "dice_coral");
}

}  // namespace
}  // namespace ludo
