#pragma once

#include <memory>

#include "platform/record/record.h"
#include "platform/storage/database.h"

namespace ludo {

struct LeaderBoardDataModel;
struct UserAnalyticsDataModel;
struct UserCollectionItemModel;
struct UserDataModel;

// The player as it lies in a database: one row that most changes reach by a statement of their own, and the rows of collectibles, cities,
// counters and races. The template of a new player lies in the same tables, marked by IsStartingData. Can be used on any thread;
// CacheService decides when.
class PlayerCache {
 public:
  explicit PlayerCache(Database& database) : database(database) {}

  // Stores the whole player. If the player is stored already, the races are only replaced in a run with the backend.
  void SaveUserData(UserDataModel& user, bool isOffline);
  // Removes the player, to make room for a newer record of them.
  void DeleteUserData();
  // Replaces the template of a new player.
  void SaveUserStartingData(const std::shared_ptr<UserDataModel>& user);
  void DeleteUserStartingData();
  // Adds the collectibles, or changes those that the player has.
  void SaveUserCollectionItems(const RecordList<UserCollectionItemModel>& items);
  // Changes one column of a collectible that the player has.
  void SetCollectionItem(const std::string& id, std::string_view column, const Scalar& value);
  // Adds the cities that are not stored yet.
  void SaveUnlockedRooms(const MaybeList<std::string>& ids);
  // Adds a city without looking whether it is there.
  void SaveUnlockedRoom(const std::string& id);
  void SaveUserAnalyticsData(const std::shared_ptr<UserAnalyticsDataModel>& analytics);
  void SaveUserLeaderboards(const RecordList<LeaderBoardDataModel>& races);

  bool CheckUserExists() { return GetUserRow(false) != nullptr; }
  // The player's row, or the template's, alone; null when there is none.
  std::shared_ptr<UserDataModel> GetUserRow(bool isStartingData);
  // The same with everything that belongs to it. A template has only collectibles.
  std::shared_ptr<UserDataModel> GetUserDataModel(bool isStartingData);
  MaybeList<std::string> GetUnlockedRooms();
  std::shared_ptr<UserAnalyticsDataModel> GetUserAnalyticsData();
  RecordList<LeaderBoardDataModel> GetUserLeaderboards();

 private:
  Database& database;
};

}  // namespace ludo
