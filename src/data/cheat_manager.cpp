/*
 * Testing tools that act on the running game, compiled only when LUDO_DEVELOPMENT is defined.
 * Coins, gems and key counts are changed in the player record of DataManager first and then stored
 * through CacheService. Experience takes the general reward path instead, and a reset goes to
 * RestartManager once the dialog is confirmed.
 */
#include "data/cheat_manager.h"

#ifdef LUDO_DEVELOPMENT

#include "core/localisation/localization_service.h"
#include "core/ui/info_dialog.h"
#include "data/data_manager.h"
#include "data/enums/items.h"
#include "data/enums/rewards.h"
#include "data/records/building.h"
#include "data/records/user_data.h"
#include "persistence/cache/cache_service.h"
#include "services/startup/restart_manager.h"

namespace ludo {

void CheatManager::AddCoins() {
  UserData& user = *DataManager::Instance()->userData;
  user.coins += CoinsCheatAmount;
  // This call takes the change alone, here 10000 coins, while the next one takes the record with
  // its new total, so the addition has to come before both.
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
  data.GetUserLevelUpData();  // this call also makes the table of levels long enough
  auto experience = std::make_shared<RewardData>();
  experience->Init(RewardType::Exp, data.GetLevelUpDataByLevel(data.userData->level)->exp);
  data.GiveRewardsToUser({experience});
}

void CheatManager::CollectNeededKeys() {
  const auto next = DataManager::Instance()->NextLockedCity();
  if (!next) return;
  for (const auto& [key, needed] : next->unlockKeys) {
    const auto held = DataManager::Instance()->userData->GetUserCollectionItem(*key, CollectionItemType::Key);
    // A key without an entry in the player's collection is skipped, and a count is never lowered:
    // with 5 needed, 3 held keys become 5, but 7 stay 7.
    if (!held || held->Count() >= needed) continue;
    held->SetCount(needed);
    CacheService::SaveUserCollectionItemCount(key->id, needed);
  }
}

void CheatManager::ResetAccount() {
  const auto keep = [] { DialogManager::Instance()->Hide<InfoDialog>(); };
  const auto reset = [] { RestartManager::Instance()->ForgetAll(); };
  DialogManager::Instance()->Show<InfoDialog>(InfoDialog::ConstructParameters(
      "", LocalizationService::ProgressReset, LocalizationService::No, keep, LocalizationService::Yes, reset, true));
}

}  // namespace ludo

#endif
