/*
 * Keeps the player, the configuration and some side tables in a local database, and gathers small
 * changes into one save per frame. The small setters pack their change into a function and give it
 * to `Write`. At the end of a frame `SaveFrame` runs the registered writers, adds the preferences
 * and starts the save; `SaveNow` does the same but first waits for the worker. All calls share
 * `cacheState`, which holds the choice of database, the mark of a dropped player and the callers
 * who wait in `Saved`.
 */
#include "persistence/cache/cache_service.h"

#include "core/localisation/localize.h"
#include "core/ui/dialog_manager.h"
#include "core/ui/info_dialog.h"
#include "data/models/user_models.h"
#include "data/records/user_data.h"
#include "persistence/cache/config_cache.h"
#include "persistence/cache/db_service.h"
#include "persistence/cache/player_cache.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/base/app_static.h"
#include "platform/base/guard.h"
#include "platform/loop/engine.h"

namespace ludo {
namespace {

constexpr const char* DBSettingsName = "DBSettings";
constexpr const char* DBSettingsTemplateName = "DBSettingsTemplate";

struct CacheState {
  bool useMainDB = true;
  // Set by `DropTables` and cleared by `CloseConnection`. In between, `Write` ignores every
  // change.
  bool isPlayerDropped = false;
  // `isHooked` keeps the frame hooks from being added again when the database is reopened.
  // `isPlayerTold` limits the message about the full disk to one, until `CanSave` finds no room
  // again.
  bool isHooked = false, isPlayerTold = false;
  std::vector<std::function<void()>> writers;
  std::vector<TaskSource<>> waiting;  // calls of `Saved` that wait for the disk
};
AppStatic<CacheState> cacheState;

// Tells the player that the disk is full. This is only possible in the lobby while no dialog is open. Returns whether the player was told.
bool TellThatNothingIsSaved() {
  const DialogManager* dialogs = DialogManager::InstanceIfAny();
  if (!dialogs || Scenes::ActiveName() != "MainScreen" || Scenes::IsLoadRequested() || dialogs->IsAnyDialogOpen()) return false;
  InfoDialog::Tell("", Localize::GetText("!!STORAGE_FULL"));
  return true;
}

}  // namespace

std::shared_ptr<DbManager> CacheService::GetDbManager() {
  // The choice is made at each call. A manager that was fetched before `ChangeDBManager` still
  // belongs to the former database.
  return DbService::GetOrCreateDbManager(cacheState->useMainDB ? DBSettingsName : DBSettingsTemplateName);
}

bool CacheService::UseMainDB() { return cacheState->useMainDB; }

void CacheService::ChangeDBManager(bool useMainDB) { cacheState->useMainDB = useMainDB; }

void CacheService::ChangeDBAndCloseTemplateDB(bool useMainDB) {
  ChangeDBManager(useMainDB);
  CloseTemplateDB();
}

void CacheService::CloseTemplateDB() { DbService::DisposeManager(DBSettingsTemplateName); }

void CacheService::CloseConnection() {
  // This waits for the current database, which may be the template; `SaveNow` then waits for the
  // working one and saves it. Both must happen before the managers are disposed of.
  GetDbManager()->FinishTask();
  SaveNow();
  // Cleared only after the last save, so that a writer which calls a setter during `SaveNow` still
  // can't store the dropped player.
  cacheState->isPlayerDropped = false;
  DbService::DisposeManager(DBSettingsName);
  ChangeDBAndCloseTemplateDB(true);
}

void CacheService::OnOpened(DbManager& database) {
  // The preferences are read at every opening, but the hooks below are added only at the first.
  PreferenceManager::ReadFrom(database);
  if (std::exchange(cacheState->isHooked, true)) return;
  Engine::Get().AddHook(FrameStep::End, SaveFrame);
  Engine::Get().AddHook(FrameStep::Leave, [] {
    SaveNow();
    PreferenceManager::KeepCopy();
  });
}

void CacheService::AddWriter(std::function<void()> write) { cacheState->writers.push_back(std::move(write)); }

void CacheService::FinishFrame(DbManager& database) {
  // The writers run before the preferences are written, so a preference that a writer changes
  // still gets into the same save.
  for (const auto& write : cacheState->writers) Guarded("CacheService", write);
  PreferenceManager::WriteTo(database);
}

void CacheService::SaveFrame() {
  // `Find` doesn't open anything, so a closed database stays closed. The name is fixed, so the
  // working database is saved even while the template is the current one.
  const auto manager = DbService::Find(DBSettingsName);
  if (!manager) return;
  FinishFrame(*manager);
  manager->Save();
  // The mark is set only if the dialog could be shown. Otherwise each later frame tries again for
  // as long as the disk refuses.
  if (manager->IsRefused() && !cacheState->isPlayerTold) cacheState->isPlayerTold = TellThatNothingIsSaved();
  // While the worker is busy, the callers stay in the list for a later frame or for `SaveNow`.
  if (cacheState->waiting.empty() || manager->RunningTaskExist()) return;
  // The worker does one thing after the other. So this empty task ends after the save that was queued before it.
  RunOnWorker([] {}).WhenEnded([waiting = std::exchange(cacheState->waiting, {})] {
    for (const TaskSource<>& one : waiting) one.SetResult();
  });
}

Task<> CacheService::Saved() {
  // Opens the current database if needed. Without an open working database, both save functions
  // return early and would leave the caller waiting.
  GetDbManager();
  // Take the task before `SaveNow` below, which empties the list and ends what was in it.
  const Task<> saving = cacheState->waiting.emplace_back().Task();
  if (Engine::Get().IsSuspended()) SaveNow();  // while the app is suspended, its frames don't reach the step that saves
  return saving;
}

bool CacheService::CanSave() {
  const auto database = GetDbManager();
  database->FinishTask();
  const bool canSave = database->CanSave();
  // Lets `SaveFrame` show the message again, even if the player has seen it before.
  if (!canSave) cacheState->isPlayerTold = false;
  return canSave;
}

bool CacheService::SaveNow() {
  const auto manager = DbService::Find(DBSettingsName);
  // With no open database there is nothing to save, which counts as success.
  if (!manager) return true;
  manager->FinishTask();
  FinishFrame(*manager);
  const bool isSaved = manager->SaveNow();
  // The callers are released even when the disk has refused, so the end of their wait doesn't
  // prove that the data is stored. The list is emptied first, so a caller who asks again at once
  // joins a new list.
  for (const TaskSource<>& one : std::exchange(cacheState->waiting, {})) one.SetResult();
  return isSaved;
}

// `write` may run long after the setter has returned, when the worker has finished. So it must own
// copies of all it needs, and must not refer to the setter's arguments.
void CacheService::Write(std::function<void(Database&)> write) {
  // Until the restart, the game still runs with the former player. If this player were stored again, the next start would upload them over
  // the account that was chosen.
  if (cacheState->isPlayerDropped) return;
  auto manager = GetDbManager();
  manager->Write([database = manager.get(), write = std::move(write)] { Guarded("CacheService", [&] { write(*database); }); });
}

Task<bool> CacheService::SaveConfigDataModelAsync(std::shared_ptr<ConfigDataModel> config) {
  auto manager = GetDbManager();
  // The worker gets a copy, because the game goes on using `config` meanwhile.
  return manager->AsyncCaller<bool>([database = manager.get(), copy = Clone(*config)] {
    ConfigCache(*database).SaveConfigDataModel(*copy);
    return true;
  });
}

Task<std::shared_ptr<ConfigDataModel>> CacheService::GetConfigDataModelLocalAsync() {
  // This pointer lives in the coroutine across the wait, so the database object exists for as long
  // as the worker reads from it.
  auto manager = GetDbManager();
  std::function<std::shared_ptr<ConfigDataModel>()> read = [database = manager.get()] {
    return ConfigCache(*database).GetConfigDataModel();
  };
  Task<std::shared_ptr<ConfigDataModel>> reading = manager->AsyncCaller(read);
  std::shared_ptr<ConfigDataModel> config = co_await reading;
  if (config && !config->UserStartingDataModel) {
    // After a change of account the template of a new player is missing, because DropTables deletes it together with the player.
    auto packaged = DbService::GetOrCreateDbManager(DBSettingsTemplateName);
    config->UserStartingDataModel = PlayerCache(*packaged).GetUserDataModel(true);
  }
  co_return config;
}

int CacheService::GetConfigDataVersion() { return ConfigCache(*GetDbManager()).GetConfigDataVersion(); }

void CacheService::SaveUserData(const std::shared_ptr<UserDataModel>& user, bool isOffline) {
  // Set the ids in the caller's own model, not only in the stored copy, because the caller sends that model to the backend.
  user->InitReferences();
  // With a busy worker the write is queued, and the game could change the model before it runs, so
  // a copy is stored. Otherwise the write doesn't have to wait, and the cost of a copy is saved.
  auto kept = GetDbManager()->RunningTaskExist() ? Clone(*user) : user;
  Write([kept, isOffline](Database& database) { PlayerCache(database).SaveUserData(*kept, isOffline); });
}

// Both writes are made in the same frame, so the disk never holds the state between them, without
// a player. Passing `false` as `isOffline` avoids the rule that keeps stored races.
void CacheService::ReplaceUserData(const std::shared_ptr<UserDataModel>& user) {
  Write([](Database& database) { PlayerCache(database).DeleteUserData(); });
  SaveUserData(user, false);
}

void CacheService::SaveUserId(const UserDataModel& user) {
  Write([id = user.Id, publicId = user.UserPublicId](Database& database) {
    database.Update(UserDataModel::Class(), {{"Id", id}}, {{"UserPublicId", publicId}});
  });
}

void CacheService::SyncUser(const UserDataModel& user) {
  Write([id = user.Id, publicId = user.UserPublicId, isSynced = user.IsUserDataSynced](Database& database) {
    database.Update(UserDataModel::Class(), {{"IsUserDataSynced", isSynced}, {"Id", id}}, {{"UserPublicId", publicId}});
  });
}

void CacheService::SaveUserResources(const UserProfile& user) {
  // The balances are taken now, so the write stores the amounts of this moment even if it runs
  // later.
  Database::Values balances = {{"Coins", user.coins}, {"Gems", user.gems}, {"Exp", user.exp}};
  Write([balances, id = user.UserId, publicId = user.UserPublicId()](Database& database) {
    // Look for the row when this write runs, not when it is queued: the save that makes the row may be queued before it.
    auto row = PlayerCache(database).GetUserRow(false);
    if (!row) return;
    // The row of a player who was created offline has no id yet.
    bool hasId = !row->Id.value_or("").empty();
    // A row with the id "42" is found by `Id`. If the stored id is null or empty, the row is found
    // by `UserPublicId` instead.
    database.Update(UserDataModel::Class(), balances, {{hasId ? "Id" : "UserPublicId", hasId ? id : publicId}});
  });
}

void CacheService::SaveUserProfileInfo(const std::string& userPublicId, const std::string& playerName, const std::string& userAvatarUrl) {
  Write([=](Database& database) {
    database.Update(UserDataModel::Class(), {{"PlayerName", playerName}, {"UserAvatarUrl", userAvatarUrl}},
                    {{"UserPublicId", userPublicId}});
  });
}

// Selects the player's row. The template of a new player lies in the same table.
static constexpr std::pair<std::string_view, bool> OfPlayer = {"IsStartingData", false};

void CacheService::SaveUserLevel(int level) {
  // Without `OfPlayer` the update would also reach the template, and a new player would start at
  // this level.
  Write([level](Database& database) { database.Update(UserDataModel::Class(), {{"Level", level}}, {OfPlayer}); });
}

// Both columns change in one update, so the id and the description can't come from different
// matches. Leaving out `match` empties the stored description.
void CacheService::SaveLastUncompleteRoomId(const std::string& id, const std::string& match) {
  Write([=](Database& database) {
    database.Update(UserDataModel::Class(), {{"LastUncompleteRoomId", id}, {"UnfinishedMatch", match}}, {OfPlayer});
  });
}

void CacheService::SaveWaitingMatch(const std::string& match) {
  Write([match](Database& database) { database.Update(UserDataModel::Class(), {{"WaitingMatch", match}}, {OfPlayer}); });
}

void CacheService::SaveLastUnlockedRoom(const std::string& lastUnlockedRoom) {
  Write([lastUnlockedRoom](Database& database) {
    database.Update(UserDataModel::Class(), {{"LastUnlockedRoom", lastUnlockedRoom}}, {OfPlayer});
  });
}

void CacheService::SaveUserCollectionItem(const UserCollectionItemModel& item) {
  // A copy, because the game may change the item before the write runs.
  Write([copy = Clone(item)](Database& database) { PlayerCache(database).SaveUserCollectionItems({copy}); });
}

void CacheService::SaveUserCollectionItemState(const std::string& id, int state) {
  Write([=](Database& database) { PlayerCache(database).SetCollectionItem(id, "State", state); });
}

void CacheService::SaveUserCollectionItemCount(const std::string& id, int count) {
  Write([=](Database& database) { PlayerCache(database).SetCollectionItem(id, "Count", count); });
}

void CacheService::SaveUserCollectionItemEquipped(const std::string& id, bool equipped) {
  Write([=](Database& database) { PlayerCache(database).SetCollectionItem(id, "Equipped", equipped); });
}

void CacheService::SaveUnlockedRooms(const std::vector<std::string>& ids) {
  Write([ids](Database& database) { PlayerCache(database).SaveUnlockedRooms(ids); });
}

void CacheService::SaveUnlockedRoom(const std::string& id) {
  Write([id](Database& database) { PlayerCache(database).SaveUnlockedRoom(id); });
}

void CacheService::DropTables() {
  auto manager = GetDbManager();
  // No job of the worker may still use the tables when they are dropped.
  manager->FinishTask();
  // Only these three tables go. Others, such as `OwnRooms` and the A/B tests, stay for the next
  // account.
  for (const RecordClass* table : {&UserDataModel::Class(), &UserCollectionItemModel::Class(), &UnlockedRoomDataModel::Class()})
    manager->DropTable(*table);
  cacheState->isPlayerDropped = true;
}

std::shared_ptr<UserDataModel> CacheService::GetUserDataModel(bool isStartingData) {
  return PlayerCache(*GetDbManager()).GetUserDataModel(isStartingData);
}

Task<std::shared_ptr<UserDataModel>> CacheService::GetUserDataModelAsync() {
  auto manager = GetDbManager();
  return manager->AsyncCaller<std::shared_ptr<UserDataModel>>(
      [database = manager.get()] { return PlayerCache(*database).GetUserDataModel(false); });
}

bool CacheService::CheckUserExists() { return PlayerCache(*GetDbManager()).CheckUserExists(); }

bool CacheService::IsUserDataSynced() {
  auto user = PlayerCache(*GetDbManager()).GetUserRow(false);
  // False has two meanings here: no player is stored, or the stored one isn't synced.
  return user && user->IsUserDataSynced;
}

MaybeList<std::string> CacheService::GetUnlockedRooms() { return PlayerCache(*GetDbManager()).GetUnlockedRooms(); }

std::shared_ptr<UserAnalyticsDataModel> CacheService::GetUserAnalyticsData() { return PlayerCache(*GetDbManager()).GetUserAnalyticsData(); }

RecordList<LeaderBoardDataModel> CacheService::GetUserLeaderboards() { return PlayerCache(*GetDbManager()).GetUserLeaderboards(); }

void CacheService::SaveRooms(const std::string& rooms) {
  Write([rooms](Database& database) {
    database.Execute("CREATE TABLE IF NOT EXISTS OwnRooms (Id INTEGER PRIMARY KEY, Rooms BLOB)");
    // The fixed key 1 makes each save replace the one before, so the table never has more than one
    // row.
    database.Execute("INSERT OR REPLACE INTO OwnRooms VALUES (1, CAST(? AS BLOB))", {rooms});
  });
}

std::string CacheService::GetRooms() {
  const auto database = GetDbManager();
  // The table exists only after the first `SaveRooms`, and SQLite reports an error for a query on
  // a missing table.
  if (database->QueryRows("SELECT 1 FROM sqlite_master WHERE name='OwnRooms'").empty()) return {};
  const auto rows = database->QueryRows("SELECT Rooms FROM OwnRooms");
  return rows.empty() ? "" : rows[0][0].AsText().value_or("");
}

void CacheService::SaveABTestStartInfo(const std::string& abTestKey, bool abTestValue) {
  Write([=](Database& database) {
    UserABTestConfigDataModel test;
    test.ABTestKey = abTestKey;
    test.ABTestValue = abTestValue;
    database.CreateTable(test.GetClass());
    database.Insert(test);
  });
}

// Null means that no row has this key. That differs from a stored test whose value is false, so
// check the pointer before the value.
std::shared_ptr<UserABTestConfigDataModel> CacheService::GetABTestStartInfo(const std::string& abTestKey) {
  auto tests = GetDbManager()->Rows<UserABTestConfigDataModel>("ABTestKey=?", {abTestKey});
  return tests.empty() ? nullptr : tests[0];
}

// Returns the first row, or null instead of a record of zeros when the table has none.
std::shared_ptr<UserResourcesDataModel> CacheService::GetUserResourcesDataModel() {
  auto rows = GetDbManager()->Rows<UserResourcesDataModel>();
  return rows.empty() ? nullptr : rows[0];
}

}  // namespace ludo
