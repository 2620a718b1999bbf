/*
 * Checks that configuration and player data survive a trip through the SQLite cache, and what
 * happens when saving or opening fails. The first tests use ConfigCache and PlayerCache directly
 * on a Database of their own. The later ones go through the static CacheService, where long reads
 * and writes are tasks that need engine frames to finish, and other writes wait behind them.
 * CloseConnection followed by any further call opens the file again, which is how these tests tell
 * what is really on disk.
 */
#include "data/models/user_models.h"
#include "persistence/cache/cache_service.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>

#include <filesystem>
#include <regex>

#include "data/game_data.h"
#include "data/models/config_document.h"
#include "persistence/cache/config_cache.h"
#include "persistence/cache/db_service.h"
#include "persistence/cache/player_cache.h"
#include "platform/device/device.h"
#include "platform/loop/engine.h"
#include "platform/record/record_json.h"
#include "platform/storage/files.h"
#include "platform/storage/folder_lock.h"
#include "support/temporary_folder.h"

namespace ludo {
namespace {

// Every player made here has the same public id and one unlocked room, so tests set only what they
// compare.
std::shared_ptr<UserDataModel> NewPlayer(int coins = 100) {
  auto user = std::make_shared<UserDataModel>();
  user->UserPublicId = "public";
  user->Coins = coins;
  user->UnlockedRooms = {"lagos"};
  return user;
}

std::shared_ptr<UserCollectionItemModel> NewItem(const std::string& id, int count = 0) {
  auto item = std::make_shared<UserCollectionItemModel>();
  item->CollectionItemDataId = id;
  item->Count = count;
  return item;
}

// The configuration without what the database doesn't store: the difference between absent and empty lists, the order numbers of cities,
// and the player's starting record.
std::string Comparable(const ConfigDataModel& config) {
  // Works on a clone, since the caller's configuration must keep its order numbers and starting
  // player.
  auto copy = Clone(config);
  for (auto& room : copy->RoomCities) room->Order = 0;
  copy->UserStartingDataModel.reset();
  // Turns an empty list into null in the text, so "Chests":[] and "Chests":null compare as equal.
  return std::regex_replace(WriteJson(*copy), std::regex(":\\[\\]"), ":null");
}

TEST(ConfigCache, TheWholeConfigurationComesBack) {
  Database database;
  ConfigCache cache(database);
  EXPECT_FALSE(cache.GetConfigDataModel());
  EXPECT_EQ(cache.GetConfigDataVersion(), 0);
  auto config = ReadConfigDocument();
  ASSERT_GT(config->RoomCities.size(), 5);
  cache.SaveConfigDataModel(*config);
  // The second save has to replace the first. If it added rows instead, the lists below would come
  // back longer than they went in.
  cache.SaveConfigDataModel(*config);

  auto stored = cache.GetConfigDataModel();
  EXPECT_EQ(cache.GetConfigDataVersion(), config->ConfigModel->configDataVersion);
  EXPECT_EQ(stored->UserStartingDataModel->Coins, config->UserStartingDataModel->Coins);
  EXPECT_FALSE(stored->UserStartingDataModel->UserTokenDataModels.empty());
  // The database sorts some lists. Apart from that, the two must be identical.
  auto byId = [](auto& a, auto& b) { return a->Id < b->Id; };
  // Both sides are sorted by the same rule. The sort is stable, so entries with equal ids keep
  // their order and a difference between them still shows.
  for (auto* one : {config.get(), stored.get()}) {
    std::ranges::stable_sort(one->Chests.Edit(), byId);
    std::ranges::stable_sort(one->CollectionItems.Edit(), byId);
    std::ranges::stable_sort(one->FeeMultipliers.Edit(), byId);
    std::ranges::stable_sort(one->GameModes.Edit(), byId);
    std::ranges::stable_sort(one->PlayerModes.Edit(), byId);
  }
  EXPECT_EQ(Comparable(*stored), Comparable(*config));
}

TEST(ConfigCache, ListsComeBackInTheirOrderHoweverTheyWereSaved) {
  Database database;
  auto config = ReadConfigDocument();
  std::ranges::reverse(config->GameModes.Edit());
  std::ranges::reverse(config->FeeMultipliers.Edit());
  std::ranges::reverse(config->LevelUpDataModels.Edit());
  ConfigCache(database).SaveConfigDataModel(*config);
  // Makes sure the rows really lie in reversed order, with a level above 1 first. Otherwise the
  // checks below would pass even if reading didn't sort.
  EXPECT_GT(database.QueryFirstRecord<LevelUpDataModel>("SELECT * FROM LevelUpDataModel ORDER BY rowid")->Level, 1);

  // A new ConfigCache reads what another one saved, so the result can only come from the database.
  const auto stored = ConfigCache(database).GetConfigDataModel();
  EXPECT_TRUE(std::ranges::is_sorted(stored->GameModes.Edit(), {}, &GameModeDataModel::Order));
  EXPECT_TRUE(std::ranges::is_sorted(stored->FeeMultipliers.Edit(), {}, &FeeMultiplierDataModel::MultiplierCoef));
  EXPECT_TRUE(std::ranges::is_sorted(stored->LevelUpDataModels.Edit(), {}, &LevelUpDataModel::Level));
}

TEST(ConfigCache, ChestsUnderOneIdKeepTheirOwnRewards) {
  auto chest = [] {
    auto one = std::make_shared<ChestDataModel>();
    one->Id = "chest";
    one->FixedRewards = {std::make_shared<RewardDataModel>()};
    one->AdditionalRewards = {std::make_shared<RewardDataModel>(), std::make_shared<RewardDataModel>()};
    return one;
  };
  auto config = std::make_shared<ConfigDataModel>();
  // This chest and the one of the second city share an id but are separate objects, each with one
  // fixed and two additional rewards. A reader that collected rewards by id alone would give each
  // of them 2 and 4.
  config->Chests = {chest()};
  config->RoomCities = {std::make_shared<RoomDataModel>(), std::make_shared<RoomDataModel>()};
  config->RoomCities[0]->UnlockRewardChest = std::make_shared<ChestDataModel>();  // stored only by its id
  config->RoomCities[0]->UnlockRewardChest->Id = "chest";
  config->RoomCities[1]->UnlockRewardChest = chest();
  // A feature that contains itself must not put the reader into an endless loop.
  auto feature = std::make_shared<FeatureDataModel>(), same = std::make_shared<FeatureDataModel>();
  feature->Id = same->Id = "feature";
  // In memory these are two objects and the nesting ends after one step. Only the shared id makes
  // the stored feature its own child.
  feature->SubFeatures = {same};
  config->Features = {feature};
  Database database;
  ConfigCache(database).SaveConfigDataModel(*config);
  auto stored = ConfigCache(database).GetConfigDataModel();
  ASSERT_EQ(stored->Chests.size(), 1);
  for (auto& one : {stored->Chests[0], stored->RoomCities[1]->UnlockRewardChest}) {
    EXPECT_EQ(one->FixedRewards.size(), 1);
    EXPECT_EQ(one->AdditionalRewards.size(), 2);
  }
  EXPECT_EQ(stored->Features.size(), 1);
  EXPECT_FALSE(stored->TutorialDataModel);
  // The list was never set, yet it comes back as present. This is the difference that Comparable
  // evens out.
  EXPECT_FALSE(stored->LeaderBoardConfigModels.IsAbsent());
}

TEST(ConfigCache, AFailedSaveLeavesTheOldConfiguration) {
  Database database;
  ConfigCache cache(database);
  auto config = ReadConfigDocument();
  cache.SaveConfigDataModel(*config);
  const std::string before = WriteJson(*cache.GetConfigDataModel()->RoomCities->back());
  database.DropTable(UserDataModel::Class());
  // SQLite refuses to insert into a plain view. Since this table comes last, everything else has
  // already been written when the save fails, and all of it has to be undone.
  database.Execute("CREATE VIEW UserDataModel AS SELECT 1");  // the last table to be written, which now can't be written
  config->ConfigModel->configDataVersion = 99;
  // With new ids, cities left over from the failed save would show up as additional rows or in
  // place of the old ones.
  for (const auto& city : config->RoomCities) city->Id = "another " + *city->Id;
  EXPECT_THROW(cache.SaveConfigDataModel(*config), DataError);
  database.Execute("DROP VIEW UserDataModel");
  EXPECT_LT(cache.GetConfigDataVersion(), 99);
  EXPECT_EQ(cache.GetConfigDataModel()->RoomCities.size(), config->RoomCities.size());
  EXPECT_EQ(WriteJson(*cache.GetConfigDataModel()->RoomCities->back()), before);
}

TEST(PlayerCache, ASaveHoldsTheWholePlayerButOfflineNotTheRaces) {
  Database database;
  PlayerCache cache(database);
  auto user = NewPlayer(100);
  user->UserKeyDataModels = {NewItem("blue")};
  // The null entry must not become a row: one die is expected back.
  user->UserDiceDataModels = {NewItem("wood"), nullptr};
  user->UserAnalyticsDataModel = std::make_shared<UserAnalyticsDataModel>();
  cache.SaveUserData(*user, false);

  user->Coins = 5;
  user->DailyGiftRemainingTime = 60;
  user->UserKeyDataModels[0]->Count = 3;
  user->UnlockedRooms = {"lagos", "accra"};
  user->UserAnalyticsDataModel->FinishedGameModes = {{"Classic", 2}};
  auto race = std::make_shared<LeaderBoardDataModel>();
  race->ListPlayers = {std::make_shared<LeaderBoardPlayerDataModel>()};
  race->LeaderBoardSchedule = std::make_shared<ScheduleConfigModel>();
  race->LeaderBoardSchedule->Start = 7;
  user->QuickLeaderBoardDataModels = {race};
  // This save meets the rows of the first one. The key must be updated to 3, not stored a second
  // time.
  cache.SaveUserData(*user, false);
  // The races are emptied before the offline save, so a save that wrote them anyway would delete
  // the stored one.
  user->QuickLeaderBoardDataModels.Reset();
  cache.SaveUserData(*user, true);

  auto stored = cache.GetUserDataModel(false);
  EXPECT_EQ(stored->Coins, 5);
  EXPECT_EQ(stored->DailyGiftRemainingTime, 60);
  ASSERT_EQ(stored->UserKeyDataModels.size(), 1);
  EXPECT_EQ(stored->UserKeyDataModels[0]->Count, 3);
  EXPECT_EQ(stored->UserDiceDataModels.size(), 1);
  EXPECT_EQ(stored->UnlockedRooms, (MaybeList<std::string>{"lagos", "accra"}));
  EXPECT_EQ(stored->UserAnalyticsDataModel->FinishedGameModes->Get("Classic"), 2);
  ASSERT_EQ(stored->QuickLeaderBoardDataModels.size(), 1) << "an offline save leaves the races alone";
  EXPECT_EQ(stored->QuickLeaderBoardDataModels[0]->ListPlayers.size(), 1);
  EXPECT_EQ(stored->QuickLeaderBoardDataModels[0]->LeaderBoardSchedule->Start, 7);
}

TEST(PlayerCache, TheTemplateOfANewPlayerStaysApart) {
  Database database;
  PlayerCache cache(database);
  auto starting = NewPlayer(1000);
  // Template and player both own an item called "wood", so a change that goes by the item id alone
  // would hit both.
  starting->UserDiceDataModels = {NewItem("wood", 1)};
  cache.SaveUserStartingData(starting);
  EXPECT_FALSE(cache.CheckUserExists());
  auto user = NewPlayer(5);
  user->UserDiceDataModels = {NewItem("wood")};
  cache.SaveUserData(*user, false);
  cache.SetCollectionItem("wood", "Count", 9);
  // Saving the template again after the player has changed must not reset the player's count from
  // 9 to 1.
  cache.SaveUserStartingData(starting);
  EXPECT_EQ(cache.GetUserDataModel(false)->UserDiceDataModels[0]->Count, 9);
  EXPECT_EQ(cache.GetUserDataModel(true)->UserDiceDataModels[0]->Count, 1);
  EXPECT_EQ(cache.GetUserDataModel(true)->Coins, 1000);
  // NewPlayer put "lagos" into the template, but its unlocked rooms are not among what comes back.
  EXPECT_TRUE(cache.GetUserDataModel(true)->UnlockedRooms.IsAbsent());
}

// The cache in a running app, with a data folder of its own.
class CacheServiceTest : public testing::Test {
 protected:
  // The members, the engine among them, are complete before this body runs, and the folder is set
  // before any test touches CacheService.
  CacheServiceTest() { Device::SetDataFolder(folder.string()); }
  template <class T>
  T Await(Task<T> task) {
    // Gives the task at most ten frames, so one that never completes can't keep the loop running.
    for (int i = 0; i < 10 && !task.IsCompleted(); i++) engine.RunFrame();
    return task.Result();
  }

  // Has to stand before folder, which is initialized from its path.
  const TemporaryFolder temporary;
  const std::filesystem::path folder = temporary.path;
  Engine engine{std::make_shared<VirtualClock>()};
};

TEST_F(CacheServiceTest, WritesWaitForTheWorkerAndKeepTheirOrder) {
  CacheService::SaveUserData(NewPlayer(), false);
  auto config = ReadConfigDocument();
  config->ConfigModel->configDataVersion = 99;
  auto saving = CacheService::SaveConfigDataModelAsync(config);
  auto reading = CacheService::GetConfigDataModelLocalAsync();
  CacheService::SaveUserLevel(2);
  auto user = NewPlayer();
  user->DailyGiftRemainingTime = 30;
  CacheService::SaveUserData(user, false);
  user->DailyGiftRemainingTime = 31;  // changes after the call don't count
  CacheService::SaveUserLevel(3);
  // The configuration save has been started and no frame has run, so all three later writes are
  // still waiting and the first player is what is read.
  EXPECT_EQ(CacheService::GetUserDataModel(false)->Level, 0);

  EXPECT_TRUE(Await(saving));
  // The waiting writes ran in the order of the calls: level 2, then the whole player with level 0,
  // then level 3. In any other order with the player last, the level would be 0.
  EXPECT_EQ(CacheService::GetUserDataModel(false)->Level, 3);
  EXPECT_EQ(CacheService::GetUserDataModel(false)->DailyGiftRemainingTime, 30);
  while (!CacheService::GetDbManager()->RunningTaskExist()) engine.RunFrame();
  CacheService::SaveUserLevel(4);  // while a read is running, writes have to wait too
  EXPECT_EQ(Await(reading)->ConfigModel->configDataVersion, 99);
  EXPECT_EQ(CacheService::GetUserDataModel(false)->Level, 4);
  EXPECT_EQ(CacheService::GetUserDataModel(true)->Level, 1) << "the next new player's";
}

TEST_F(CacheServiceTest, AFailedTaskGivesNothingAndTheNextOneRuns) {
  auto manager = CacheService::GetDbManager();
  auto failing = manager->AsyncCaller<int>([]() -> int { throw DataError("broken"); });
  auto next = manager->AsyncCaller<int>([] { return 5; });
  // The exception doesn't reach the caller. The task completes with the default value of its type,
  // 0 for an int, and the queue moves on.
  EXPECT_EQ(Await(failing), 0);
  EXPECT_EQ(Await(next), 5);
}

TEST_F(CacheServiceTest, AChangeOfAccountLeavesNothingOfThePlayer) {
  CacheService::SaveUserData(NewPlayer(), false);
  CacheService::SaveABTestStartInfo("test", true);
  // Saving under the same name twice has to work, and one entry must still be found at the end.
  CacheService::SaveABTestStartInfo("test", true);
  auto saving = CacheService::SaveConfigDataModelAsync(ReadConfigDocument());
  CacheService::SaveUserLevel(2);
  CacheService::DropTables();  // waits for the running save
  EXPECT_FALSE(CacheService::CheckUserExists());
  // After DropTables, player saves have no effect while this connection is open.
  CacheService::SaveUserData(NewPlayer(), false);  // the game still runs for a moment, and saves again
  EXPECT_FALSE(CacheService::CheckUserExists()) << "nothing that a kill could leave behind";
  CacheService::CloseConnection();

  // Asked again on a newly opened database, which shows that the late save wasn't merely hidden.
  // The test entry and the configuration do outlive the change of account.
  EXPECT_FALSE(CacheService::CheckUserExists());
  EXPECT_TRUE(CacheService::GetABTestStartInfo("test")->ABTestValue);
  EXPECT_FALSE(CacheService::GetABTestStartInfo("other"));
  auto config = Await(CacheService::GetConfigDataModelLocalAsync());
  EXPECT_TRUE(config->UserStartingDataModel) << "a new player can still be made";
}

TEST_F(CacheServiceTest, ADamagedDatabaseBeginsAnew) {
  CacheService::SaveUserData(NewPlayer(), false);
  CacheService::CloseConnection();
  // The file is replaced while no connection is open. The next call finds it unreadable, moves it
  // aside under another name and starts a new database.
  ReplaceFile(folder / "cache.db", std::string(9000, '?'));
  EXPECT_FALSE(CacheService::CheckUserExists());
  EXPECT_GT(CacheService::GetConfigDataVersion(), 0) << "the packaged configuration is there from the start";
  EXPECT_TRUE(std::filesystem::exists(folder / "cache.db.damaged"));
  CacheService::ChangeDBManager(false);
  EXPECT_GT(CacheService::GetConfigDataVersion(), 0);
  CacheService::ChangeDBAndCloseTemplateDB(true);

  CacheService::CloseConnection();
  // Another filler character than the first time, so the file set aside shows which of the two
  // damaged databases it holds.
  ReplaceFile(folder / "cache.db", std::string(9000, '!'));
  EXPECT_FALSE(CacheService::CheckUserExists());
  EXPECT_EQ(ReadFile(folder / "cache.db.damaged"), std::string(9000, '?')) << "what was set aside before stays";
}

TEST_F(CacheServiceTest, ADatabaseThatCannotBeUsedJustNowKeepsItsPlayer) {
  CacheService::SaveUserData(NewPlayer(), false);
  CacheService::CloseConnection();
  {
    Database other(folder / "cache.db");
    other.QueryRows("PRAGMA locking_mode=EXCLUSIVE");
    other.QueryRows("CREATE TABLE holdsTheLock (a)");
    // A locked file must end in an error and not be treated as damaged, or the player in it would
    // be set aside.
    EXPECT_THROW(DbService::GetOrCreateDbManager("DBSettings"), StorageError);
  }
  {
    // As on a full disk: no file can grow.
    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    // Lowers only the soft limit. The hard one stays as it was, which is what lets the process
    // raise the limit again afterwards.
    const rlimit full{0, before.rlim_max};
    // By default, writing past the limit kills the process with this signal. Ignored, it lets the
    // write fail with an error instead, so it has to be set before the limit and restored after
    // it.
    const auto handler = std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    EXPECT_TRUE(CacheService::CheckUserExists()) << "there is a game";
    setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, handler);
  }
  EXPECT_TRUE(CacheService::CheckUserExists());
  EXPECT_FALSE(std::filesystem::exists(folder / "cache.db.damaged"));
}

TEST_F(CacheServiceTest, WhatChangesOfflineIsSummedUpUntilTheGameIsOnline) {
  // Online, nothing is recorded. The 7 also stays out of the later sum, which is 50 - 20 = 30.
  CacheService::SaveUserResourcesDelta("anna", 7, 0, 0);
  EXPECT_FALSE(CacheService::GetUserResourcesDataModel());
  GameData::IsOffline() = true;
  CacheService::SaveUserResourcesDelta("anna", 50, 0, 0);
  CacheService::SaveUserResourcesDelta("anna", -20, 0, 0);
  // Clearing does nothing while offline; the same call empties the sum once the game is online
  // again.
  CacheService::ClearUserResourcesDelta();
  EXPECT_EQ(CacheService::GetUserResourcesDataModel()->Coins, 30);
  GameData::IsOffline() = false;
  CacheService::ClearUserResourcesDelta();
  EXPECT_FALSE(CacheService::GetUserResourcesDataModel());
}

TEST_F(CacheServiceTest, OnlyOneProgramHasADataFolder) {
  {
    FolderLock first(folder);
    // The lock also excludes a second holder in the same process, so one test can play both
    // programs. It is released when first goes out of scope.
    EXPECT_THROW(FolderLock{folder}, StorageError);
  }
  EXPECT_NO_THROW(FolderLock{folder});
}

}  // namespace
}  // namespace ludo
