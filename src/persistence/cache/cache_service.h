#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "persistence/cache/db_manager.h"
#include "platform/record/record.h"

namespace ludo {

struct ConfigDataModel;
struct LeaderBoardDataModel;
struct UserABTestConfigDataModel;
struct UserAnalyticsDataModel;
struct UserCollectionItemModel;
struct UserDataModel;
struct UserProfile;
struct UserResourcesDataModel;

// Stores the last configuration and the player's record on the device, so that the game can start and go on without the backend. There is a
// function for every small change, which the game calls at the moment of the change. All that is written in one frame reaches the disk as a
// whole or not at all. So write together what belongs together, before any wait. A change never fails and never blocks the game: while the
// worker uses the database, changes are queued, and while the disk is full, they stay in memory. Call everything here on the main thread.
class CacheService {
 public:
  // --- the database ---

  // The current database, opened on first use: the working one, or the template that came with this version of the app.
  static std::shared_ptr<DbManager> GetDbManager();
  static bool UseMainDB();
  static void ChangeDBManager(bool useMainDB);
  static void ChangeDBAndCloseTemplateDB(bool useMainDB);
  static void CloseTemplateDB();
  // Finishes all work, saves, and closes both databases. The app does this before it restarts.
  static void CloseConnection();
  // DbService calls this when it has opened the working database.
  static void OnOpened(DbManager& database);
  // Calls `write` before each save, so that other stores can add what has changed in them during the frame.
  static void AddWriter(std::function<void()> write);
  // The task ends when the changes of this frame have reached the disk, or the disk has refused them.
  static Task<> Saved();
  // Whether the disk has room for a reward that the player is about to get. If not, the player is told why they don't get it.
  static bool CanSave();
  // Writes all changes to the disk at once. False when the disk refuses them.
  static bool SaveNow();

  // --- the configuration ---

  // Replaces the stored configuration on the worker thread, and leaves `config` itself as it is. A failure is logged, and the old
  // configuration stays stored.
  static Task<bool> SaveConfigDataModelAsync(std::shared_ptr<ConfigDataModel> config);
  // The stored configuration; null when there is none or it can't be read.
  static Task<std::shared_ptr<ConfigDataModel>> GetConfigDataModelLocalAsync();
  // The version of the stored configuration; 0 when none is stored.
  static int GetConfigDataVersion();

  // --- the player ---

  // Gives the models their ids, and stores the whole player. If the player is stored already and the game is offline, the stored races
  // stay.
  static void SaveUserData(const std::shared_ptr<UserDataModel>& user, bool isOffline);
  // Replaces the stored player completely by a newer record.
  static void ReplaceUserData(const std::shared_ptr<UserDataModel>& user);
  // Stores the id that the backend has given to the player. The row is found by the public id.
  static void SaveUserId(const UserDataModel& user);
  // Stores the backend's id, as SaveUserId does, and the flag IsUserDataSynced.
  static void SyncUser(const UserDataModel& user);
  // Stores the player's coins, gems and experience. Call it after every change of one of them.
  static void SaveUserResources(const UserProfile& user);
  static void SaveUserProfileInfo(const std::string& userPublicId, const std::string& playerName, const std::string& userAvatarUrl);
  static void SaveUserLevel(int level);
  // Stores the unfinished match: the id of its room, and its description.
  static void SaveLastUncompleteRoomId(const std::string& id, const std::string& match = "");
  static void SaveWaitingMatch(const std::string& match);
  static void SaveLastUnlockedRoom(const std::string& lastUnlockedRoom);
  static void SaveUserCollectionItem(const UserCollectionItemModel& item);
  static void SaveUserCollectionItemState(const std::string& id, int state);
  static void SaveUserCollectionItemCount(const std::string& id, int count);
  static void SaveUserCollectionItemEquipped(const std::string& id, bool equipped);
  // Both add only cities that aren't stored yet.
  static void SaveUnlockedRooms(const std::vector<std::string>& ids);
  static void SaveUnlockedRoom(const std::string& id);
  // Deletes the player's record when the device changes to another account. Until the app has restarted, all later changes are ignored.
  static void DropTables();

  // The stored player, or the template of a new player, with all that belongs to them. Null when there is none.
  static std::shared_ptr<UserDataModel> GetUserDataModel(bool isStartingData);
  static Task<std::shared_ptr<UserDataModel>> GetUserDataModelAsync();
  static bool CheckUserExists();
  static bool IsUserDataSynced();
  static MaybeList<std::string> GetUnlockedRooms();
  static std::shared_ptr<UserAnalyticsDataModel> GetUserAnalyticsData();
  static RecordList<LeaderBoardDataModel> GetUserLeaderboards();

  // --- beside the player: these outlive a change of account ---

  // The rooms of matches that run inside this app, without a server, as one text. Empty when no rooms are stored.
  static void SaveRooms(const std::string& rooms);
  static std::string GetRooms();

  // The A/B tests in which the player takes part. The getter returns null when the player isn't in that test.
  static void SaveABTestStartInfo(const std::string& abTestKey, bool abTestValue);
  static std::shared_ptr<UserABTestConfigDataModel> GetABTestStartInfo(const std::string& abTestKey);
  // The sum of what the player gained and spent while offline. The first function only has an effect offline, the second one only online.
  static void SaveUserResourcesDelta(const std::string& userId, int coins, int gems, int exp);
  static void ClearUserResourcesDelta();
  static std::shared_ptr<UserResourcesDataModel> GetUserResourcesDataModel();

 private:
  static void Write(std::function<void(Database&)> write);
  static void FinishFrame(DbManager& database);
  static void SaveFrame();
};

}  // namespace ludo
