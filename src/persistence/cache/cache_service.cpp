#include "persistence/cache/cache_service.h"

namespace ludo {

std::shared_ptr<UserDataModel> CacheService::GetUserDataModel(bool) { return nullptr; }
void CacheService::SaveUserData(const std::shared_ptr<UserDataModel>&, bool) {}
void CacheService::SaveUserResources(const UserData&) {}
void CacheService::SaveUserResourcesDelta(const std::string&, int, int, int) {}
void CacheService::ClearUserResourcesDelta() {}
void CacheService::SaveUserLevel(int) {}
void CacheService::SaveLastUncompleteRoomId(const std::string&) {}
void CacheService::SaveUnlockedRooms(const std::vector<std::string>&) {}
void CacheService::SaveUserCollectionItem(const UserCollectionItemModel&) {}
void CacheService::SaveUserCollectionItemCount(const std::string&, int) {}
void CacheService::SaveUserCollectionItemState(const std::string&, int) {}
void CacheService::SaveUserCollectionItemEquipped(const std::string&, bool) {}
void CacheService::CloseConnection() {}

}  // namespace ludo
