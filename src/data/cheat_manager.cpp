#include "data/cheat_manager.h"

#ifdef LUDO_DEVELOPMENT

#include "data/data_manager.h"
#include "persistence/cache/cache_service.h"

namespace ludo {

void CheatManager::AddCoins() {
  UserData& user = *DataManager::Instance()->userData;
  user.coins += CoinsCheatAmount;
  CacheService::SaveUserResourcesDelta(user.UserId, CoinsCheatAmount, 0, 0);
  CacheService::SaveUserResources(user);
}

void CheatManager::AddGems() {
  UserData& user = *DataManager::Instance()->userData;
  user.gems += GemsCheatAmount;
  CacheService::SaveUserResourcesDelta(user.UserId, 0, GemsCheatAmount, 0);
  CacheService::SaveUserResources(user);
}

void CheatManager::CheatLevelUp() {
  DataManager& data = *DataManager::Instance();
  data.GetUserLevelUpData();  // makes the table of levels long enough
  auto experience = std::make_shared<RewardData>();
  experience->Init(RewardType::Exp, data.GetLevelUpDataByLevel(data.userData->level)->exp);
  data.GiveRewardsToUser({experience});
}

}  // namespace ludo

#endif
