#include "net/backend/request_manager.h"

#include "data/data_manager.h"
#include "data/game_data.h"
#include "data/models/user_models.h"
#include "persistence/cache/cache_service.h"

namespace ludo {

Task<> RequestManager::SaveUserDataAsync() {
  DataManager* manager = DataManager::Instance();
  if (!manager || !manager->userData || !manager->userData->userDataInited) co_return;
  // The cache gives the models their ids, which are then sent along.
  std::shared_ptr<UserDataModel> model = DataManager::GetUserDataModel(*manager->userData);
  CacheService::SaveUserData(model, GameData::IsOffline());
  co_await SaveUserDataAsync(model);
}

Task<> RequestManager::SaveUserDataAsync(std::shared_ptr<UserDataModel> /*userDataModel*/) { co_return; }
Task<> RequestManager::SaveUserLevelAsync() { co_return; }
Task<> RequestManager::SetLastUncompleteRoomId(std::string /*userId*/, std::string /*lastUncompleteRoomId*/) { co_return; }

}  // namespace ludo
