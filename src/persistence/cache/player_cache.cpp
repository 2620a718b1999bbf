/*
 * Maps the nested player object onto flat tables and back. Saving stamps each collectible with the
 * type of its list and puts all four lists into one table; reading splits them again by that
 * stamp. The player and the template of a new player share the user and collectible tables, where
 * IsStartingData tells them apart. Collectibles and cities are merged into what is stored, while
 * races are replaced as a whole. The larger writes open a transaction and call smaller ones inside
 * it.
 */
#include "persistence/cache/player_cache.h"

#include <algorithm>
#include <map>

#include "data/enums/items.h"
#include "data/models/user_models.h"
#include "platform/record/describe.h"

namespace ludo {
namespace {

// The player's lists of collectibles, each under the type that marks its rows in the table.
std::map<CollectionItemType, RecordList<UserCollectionItemModel>*> CollectionLists(UserDataModel& user) {
  return {{CollectionItemType::Key, &user.UserKeyDataModels},
          {CollectionItemType::Dice, &user.UserDiceDataModels},
          {CollectionItemType::Token, &user.UserTokenDataModels},
          {CollectionItemType::Emoji, &user.UserEmojiDataModels}};
}

// Joins the four lists into one and leaves out null entries. The items are shared with `user`, not
// copied, so the stamp appears in the user's own lists too. Without it, `GetUserDataModel`
// couldn't tell to which list a row belongs.
RecordList<UserCollectionItemModel> MarkedItems(UserDataModel& user) {
  auto items = RecordList<UserCollectionItemModel>::Empty();
  for (auto& [type, list] : CollectionLists(user)) {
    for (auto& item : *list) {
      if (!item) continue;
      item->CollectionItemType = static_cast<int>(type);
      items.push_back(item);
    }
  }
  return items;
}

// The values of this record's row, without the columns in `except`.
Database::Values ColumnsOf(Record& record, const std::vector<std::string_view>& except = {}) {
  FillJsonTexts(record);
  Database::Values values;
  for (const Field* field : record.GetClass().Columns())
    if (std::ranges::find(except, field->name) == except.end())
      values.emplace_back(field->name, static_cast<const ScalarType&>(*field->type).Get(field->In(record)));
  return values;
}

}  // namespace

void PlayerCache::SaveUserData(UserDataModel& user, bool isOffline) {
  Database::Transaction transaction(database);
  database.CreateTable(UserDataModel::Class());
  // Asked before the insert below, since afterwards a new player would count as known, and the
  // previous player's counters and races would stay.
  const bool isKnown = CheckUserExists();
  if (isKnown)
    // A player without an id must not delete the stored id. IsUserDataSynced of a stored player is only changed by CacheService::SyncUser.
    database.Update(UserDataModel::Class(), ColumnsOf(user, {user.Id ? "" : "Id", "IsUserDataSynced"}), {{"IsStartingData", false}});
  else
    database.Insert(user);
  SaveUserCollectionItems(MarkedItems(user));
  SaveUnlockedRooms(user.UnlockedRooms);
  // If this player wasn't stored yet, the stored match counters and races belong to the previous player and must go.
  if (!isKnown) database.TruncateTable(UserAnalyticsDataModel::Class());
  SaveUserAnalyticsData(user.UserAnalyticsDataModel);
  // Only a stored player who is offline keeps the stored races. For a new player they are replaced
  // even offline, because they belong to someone else.
  if (!isOffline || !isKnown) SaveUserLeaderboards(user.QuickLeaderBoardDataModels);
  transaction.Commit();
}

void PlayerCache::DeleteUserData() {
  Database::Transaction transaction(database);
  // These two tables also hold the template, so they can't be emptied whole like the two below.
  // The races stay for now; `SaveUserData` replaces them when it next stores a player it doesn't
  // know.
  for (const RecordClass* table : {&UserDataModel::Class(), &UserCollectionItemModel::Class()})
    if (database.TableExists(*table)) database.Execute("DELETE FROM " + Database::Quote(table->Name()) + " WHERE IsStartingData=0");
  for (const RecordClass* table : {&UnlockedRoomDataModel::Class(), &UserAnalyticsDataModel::Class()}) database.TruncateTable(*table);
  transaction.Commit();
}

void PlayerCache::DeleteUserStartingData() {
  for (const RecordClass* table : {&UserDataModel::Class(), &UserCollectionItemModel::Class()}) {
    // The DELETE would fail on a missing table, and `SaveUserStartingData` inserts into both
    // tables right afterwards.
    database.CreateTable(*table);
    database.Execute("DELETE FROM " + Database::Quote(table->Name()) + " WHERE IsStartingData=1");
  }
}

void PlayerCache::SaveUserStartingData(const std::shared_ptr<UserDataModel>& user) {
  Database::Transaction transaction(database);
  DeleteUserStartingData();
  // With a null user, only the old template is removed.
  if (user) {
    user->IsStartingData = true;
    database.Insert(*user);
    auto items = MarkedItems(*user);
    // Each item needs the marker as well as the user row. Unmarked, it would be read as a
    // collectible of the player.
    for (auto& item : items) item->IsStartingData = true;
    database.InsertAll(items);
    SaveUnlockedRooms(user->UnlockedRooms);
  }
  transaction.Commit();
}

void PlayerCache::SaveUserCollectionItems(const RecordList<UserCollectionItemModel>& items) {
  Database::Transaction transaction(database);
  database.CreateTable(UserCollectionItemModel::Class());
  // The player's stored rows by collectible id. The template's rows are left out, because it may
  // have the same collectibles. Stored rows that `items` doesn't mention stay as they are.
  std::map<MaybeText, std::shared_ptr<UserCollectionItemModel>> known;
  for (auto& row : database.Rows<UserCollectionItemModel>("IsStartingData=0")) known.emplace(row->CollectionItemDataId, row);
  for (auto& item : items) {
    auto values = [](const UserCollectionItemModel& of) { return std::tuple(of.State, of.Equipped, of.Count, of.IsSeen); };
    // An unknown id gets a null entry here, which leads to the insert. If Count is 2 in the stored
    // row and 3 in the item, the row is updated; if all four values agree, nothing is written.
    auto& row = known[item->CollectionItemDataId];
    if (!row)
      database.Insert(*item);
    else if (values(*row) != values(*item))  // usually nothing has changed
      database.Update(UserCollectionItemModel::Class(),
                      {{"State", item->State}, {"Equipped", item->Equipped}, {"Count", item->Count}, {"IsSeen", item->IsSeen}},
                      {{"CollectionItemDataId", item->CollectionItemDataId}, {"IsStartingData", false}});
    // Now stands for what the table holds, so a second item with the same id is compared with this
    // one and not inserted again.
    row = item;
  }
  transaction.Commit();
}

void PlayerCache::SetCollectionItem(const std::string& id, std::string_view column, const Scalar& value) {
  database.Update(UserCollectionItemModel::Class(), {{column, value}}, {{"CollectionItemDataId", id}, {"IsStartingData", false}});
}

// Never removes a city, even if the list is absent, empty or shorter than what is stored.
void PlayerCache::SaveUnlockedRooms(const MaybeList<std::string>& ids) {
  if (ids.IsAbsent()) return;
  Database::Transaction transaction(database);
  for (const std::string& id : ids) SaveUnlockedRoom(id);
  transaction.Commit();
}

void PlayerCache::SaveUnlockedRoom(const std::string& id) {
  database.CreateTable(UnlockedRoomDataModel::Class());
  // Reads the stored ids anew on each call, so an id that occurs twice in one list is also stored
  // only once.
  if (std::ranges::count(GetUnlockedRooms(), id)) return;
  UnlockedRoomDataModel room;
  room.Id = id;
  database.Insert(room);
}

void PlayerCache::SaveUserAnalyticsData(const std::shared_ptr<UserAnalyticsDataModel>& analytics) {
  if (!analytics) return;
  database.CreateTable(UserAnalyticsDataModel::Class());
  // Keeps the table at one row: the first save inserts it, and later ones update it, which is why
  // the update needs no condition.
  if (!GetUserAnalyticsData()) return database.Insert(*analytics);
  database.Update(UserAnalyticsDataModel::Class(), ColumnsOf(*analytics));
}

void PlayerCache::SaveUserLeaderboards(const RecordList<LeaderBoardDataModel>& races) {
  Database::Transaction transaction(database);
  for (const RecordClass* table :
       {&LeaderBoardDataModel::Class(), &UserScheduleConfigModel::Class(), &LeaderBoardPlayerDataModel::Class()}) {
    // All three tables are emptied even when `races` is empty, so an empty list removes the stored
    // races.
    database.CreateTable(*table);
    database.TruncateTable(*table);
  }
  for (auto& race : races) {
    if (!race) continue;
    // Has to come before the inserts, because `GetUserLeaderboards` finds the players and the
    // schedule of a race by a ReferenceId that equals its Id.
    race->InitReferences();
    database.Insert(*race);
    database.InsertAll(race->ListPlayers);
    if (!race->LeaderBoardSchedule) continue;
    // The schedules of the player's races have a table of their own, which needs a class of its own. The backend sends them as the class
    // that the configuration uses.
    UserScheduleConfigModel schedule;
    static_cast<ScheduleConfigModel&>(schedule) = *race->LeaderBoardSchedule;
    database.Insert(schedule);
  }
  transaction.Commit();
}

std::shared_ptr<UserDataModel> PlayerCache::GetUserRow(bool isStartingData) {
  for (auto& row : database.Rows<UserDataModel>())
    if (row->IsStartingData == isStartingData) return row;
  return nullptr;
}

std::shared_ptr<UserDataModel> PlayerCache::GetUserDataModel(bool isStartingData) {
  auto user = GetUserRow(isStartingData);
  if (!user) return nullptr;
  if (database.TableExists(UserCollectionItemModel::Class())) {
    auto lists = CollectionLists(*user);
    for (auto& [type, list] : lists) list->Edit();
    // Reads the table once for all four lists. Rows of the other owner, and rows whose type
    // matches none of the lists, are passed over.
    for (auto& item : database.Rows<UserCollectionItemModel>()) {
      auto list = lists.find(static_cast<CollectionItemType>(item->CollectionItemType));
      if (item->IsStartingData == isStartingData && list != lists.end()) list->second->push_back(item);
    }
  }
  if (isStartingData) return user;
  user->UnlockedRooms = GetUnlockedRooms();
  user->UserAnalyticsDataModel = GetUserAnalyticsData();
  user->QuickLeaderBoardDataModels = GetUserLeaderboards();
  return user;
}

MaybeList<std::string> PlayerCache::GetUnlockedRooms() {
  MaybeList<std::string> ids;
  // An existing table without rows gives an empty list, a missing table an absent one.
  if (database.TableExists(UnlockedRoomDataModel::Class())) ids.Edit();
  for (auto& room : database.Rows<UnlockedRoomDataModel>()) ids.push_back(room->Id.value_or(""));
  return ids;
}

std::shared_ptr<UserAnalyticsDataModel> PlayerCache::GetUserAnalyticsData() {
  auto rows = database.Rows<UserAnalyticsDataModel>();
  return rows.empty() ? nullptr : rows[0];
}

RecordList<LeaderBoardDataModel> PlayerCache::GetUserLeaderboards() {
  auto races = RecordList<LeaderBoardDataModel>::Empty();
  for (auto& race : database.Rows<LeaderBoardDataModel>()) {
    // The players of all races share one table. A race with the Id "a" gets just the rows whose
    // ReferenceId is "a".
    race->ListPlayers = database.Rows<LeaderBoardPlayerDataModel>("ReferenceId=?", {race->Id});
    auto schedules = database.Rows<UserScheduleConfigModel>("ReferenceId=?", {race->Id});
    // A race that was saved without a schedule has no row there, and its field is left alone.
    if (!schedules.empty()) race->LeaderBoardSchedule = schedules[0];
    races.push_back(race);
  }
  return races;
}

}  // namespace ludo
