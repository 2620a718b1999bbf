#pragma once

#include <memory>
#include <string>
#include <vector>

namespace ludo {

struct UserCollectionItemModel;
struct UserData;
struct UserDataModel;

class CacheService {
 public:
  static std::shared_ptr<UserDataModel> GetUserDataModel(bool isStartingData);
  static void SaveUserData(const std::shared_ptr<UserDataModel>& model, bool isOffline);
  static void SaveUserResources(const UserData& userData);
  static void SaveUserResourcesDelta(const std::string& userId, int coins, int gems, int exp);
  static void ClearUserResourcesDelta();
  static void SaveUserLevel(int level);
  static void SaveLastUncompleteRoomId(const std::string& id);
  static void SaveUnlockedRooms(const std::vector<std::string>& ids);
  static void SaveUserCollectionItem(const UserCollectionItemModel& item);
  static void SaveUserCollectionItemCount(const std::string& id, int count);
  static void SaveUserCollectionItemState(const std::string& id, int state);
  static void SaveUserCollectionItemEquipped(const std::string& id, bool equipped);
  static void CloseConnection();
};

}  // namespace ludo
