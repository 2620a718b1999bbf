#pragma once

#include <memory>

#include "platform/record/record.h"
#include "platform/storage/database.h"

namespace ludo {

struct LeaderBoardDataModel;
struct UserAnalyticsDataModel;
struct UserCollectionItemModel;
struct UserDataModel;

// Reads and writes the player in a database: one row for the player, and further rows for collectibles, cities, match counters and races.
// The template of a new player lies in the same tables, marked by IsStartingData. Can be used on any thread.
class PlayerCache {
 public:
  explicit PlayerCache(Database& database) : database(database) {}

  // Stores the whole player. If the player is stored already and the game is offline, the stored races stay.
  void SaveUserData(UserDataModel& user, bool isOffline);
  // Removes the player, so that a newer record of them can be stored.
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
  // Adds the city unless it is stored already.
  void SaveUnlockedRoom(const std::string& id);
  void SaveUserAnalyticsData(const std::shared_ptr<UserAnalyticsDataModel>& analytics);
  void SaveUserLeaderboards(const RecordList<LeaderBoardDataModel>& races);

  bool CheckUserExists() { return GetUserRow(false) != nullptr; }
  // Only the row of the player, or of the template of a new player, without collectibles, cities and races. Null when there is none.
  std::shared_ptr<UserDataModel> GetUserRow(bool isStartingData);
  // The player with collectibles, cities, match counters and races, or the template with its collectibles. Null when there is none.
  std::shared_ptr<UserDataModel> GetUserDataModel(bool isStartingData);
  MaybeList<std::string> GetUnlockedRooms();
  std::shared_ptr<UserAnalyticsDataModel> GetUserAnalyticsData();
  RecordList<LeaderBoardDataModel> GetUserLeaderboards();

 private:
  Database& database;
};

}  // namespace ludo
