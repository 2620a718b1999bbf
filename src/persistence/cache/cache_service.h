#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "persistence/cache/db_manager.h"
#include "platform/record/record.h"

namespace ludo {

class PlayerCache;
struct ConfigDataModel;
struct LeaderBoardDataModel;
struct UserABTestConfigDataModel;
struct UserAnalyticsDataModel;
struct UserCollectionItemModel;
struct UserDataModel;
struct UserProfile;
struct UserResourcesDataModel;

// Stores the last configuration and the player on the device, so that the game can start and go on without the backend. There is a function
// for every small change, which the game calls at the moment of the change. Everything that is written in one frame reaches the disk as a
// whole or not at all. So write together what belongs together, before any wait. These functions neither wait nor fail. While the worker
// uses the database, their changes wait and are then carried out in order. While the disk is full, the game goes on from memory. Called on
// the main thread.
class CacheService {
 public:
  // --- the database ---

  // The current database, opened on first use: the working one, or the template that came with this version of the app.
  static std::shared_ptr<DbManager> GetDbManager();
  static bool UseMainDB();
  static void ChangeDBManager(bool useMainDB);
  static void ChangeDBAndCloseTemplateDB(bool useMainDB);
  static void CloseTemplateDB();
  // Finishes all work and closes the current database, as before a restart of the app.
  static void CloseConnection();
  // DbService has opened the working database.
  static void OnOpened(DbManager& database);
  // Calls `write` before each save, so that other stores can add what has changed in them during the frame.
  static void AddWriter(std::function<void()> write);
  // Ends when the changes of this frame have reached the disk, or the disk has refused them.
  static Task<> Saved();
  // Whether the disk has room for a reward that the player is about to get. If not, the player is told why they don't get it.
  static bool CanSave();
  // Writes all changes to the disk at once. False when the disk refuses them.
  static bool SaveNow();

  // --- the configuration ---

  // Replaces the stored configuration on the worker. The models stay as they are; a failure is logged and leaves the old configuration.
  static Task<bool> SaveConfigDataModelAsync(std::shared_ptr<ConfigDataModel> config);
  // The stored configuration; null when there is none or it can't be read.
  static Task<std::shared_ptr<ConfigDataModel>> GetConfigDataModelLocalAsync();
  // 0 when none is stored.
  static int GetConfigDataVersion();

  // --- the player ---

  // Gives the models their ids, and stores the player as PlayerCache::SaveUserData describes.
  static void SaveUserData(const std::shared_ptr<UserDataModel>& user, bool isOffline);
  // The same with a newer record of the player, which replaces the stored one completely.
  static void ReplaceUserData(const std::shared_ptr<UserDataModel>& user);
  // Remembers the backend's id of the player with this model's public id.
  static void SaveUserId(const UserDataModel& user);
  // The same, and marks the player as matched with the backend.
  static void SyncUser(const UserDataModel& user);
  // Stores the balances. Call it after every change of one.
  static void SaveUserResources(const UserProfile& user);
  static void SaveUserProfileInfo(const std::string& userPublicId, const std::string& playerName, const std::string& userAvatarUrl);
  static void SaveUserLevel(int level);
  // Stores the room and the description of the match in it.
  static void SaveLastUncompleteRoomId(const std::string& id, const std::string& match = "");
  static void SaveWaitingMatch(const std::string& match);
  static void SaveLastUnlockedRoom(const std::string& lastUnlockedRoom);
  static void SaveUserCollectionItem(const UserCollectionItemModel& item);
  static void SaveUserCollectionItemState(const std::string& id, int state);
  static void SaveUserCollectionItemCount(const std::string& id, int count);
  static void SaveUserCollectionItemEquipped(const std::string& id, bool equipped);
  // The first function adds the cities that aren't stored yet. The second one adds a city without this check.
  static void SaveUnlockedRooms(const std::vector<std::string>& ids);
  static void SaveUnlockedRoom(const std::string& id);
  // Forgets the player, because the device's account is replaced. Nothing is written from then on until the app has restarted.
  static void DropTables();

  // The player, or the template of a new one, with all that belongs to it; null when there is none.
  static std::shared_ptr<UserDataModel> GetUserDataModel(bool isStartingData);
  static Task<std::shared_ptr<UserDataModel>> GetUserDataModelAsync();
  static bool CheckUserExists();
  static bool IsUserDataSynced();
  static MaybeList<std::string> GetUnlockedRooms();
  static std::shared_ptr<UserAnalyticsDataModel> GetUserAnalyticsData();
  static RecordList<LeaderBoardDataModel> GetUserLeaderboards();

  // --- beside the player: these outlive a change of account ---

  // The matches against this device's own bots, as the rooms service of this process saves them; empty when there are none.
  static void SaveRooms(const std::string& rooms);
  static std::string GetRooms();

  // The A/B tests in which the player takes part; null when not in this one.
  static void SaveABTestStartInfo(const std::string& abTestKey, bool abTestValue);
  static std::shared_ptr<UserABTestConfigDataModel> GetABTestStartInfo(const std::string& abTestKey);
  // The sum of what was gained and spent while the game ran offline: adds to it when offline, empties it when online.
  static void SaveUserResourcesDelta(const std::string& userId, int coins, int gems, int exp);
  static void ClearUserResourcesDelta();
  static std::shared_ptr<UserResourcesDataModel> GetUserResourcesDataModel();

 private:
  static void Write(std::function<void(Database&)> write);
  static void FinishFrame(DbManager& database);
  static void SaveFrame();
};

}  // namespace ludo
