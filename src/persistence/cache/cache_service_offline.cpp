/*
 * Adds up the player's offline gains and losses in a single row, and empties that table only while
 * the game is online.
 */
#include "data/game_data.h"
#include "data/models/user_models.h"
#include "persistence/cache/cache_service.h"

namespace ludo {

void CacheService::SaveUserResourcesDelta(const std::string& userId, int coins, int gems, int exp) {
  if (!GameData::IsOffline()) return;
  Write([=](Database& database) {
    database.CreateTable(UserResourcesDataModel::Class());
    // No row changed means no sum yet, so the first delta is inserted. Stored Coins 50 and a delta
    // of -20 give 30.
    if (database.Execute("UPDATE UserResourcesDataModel SET Coins=Coins+?, Gems=Gems+?, Exp=Exp+?", {coins, gems, exp}) > 0) return;
    UserResourcesDataModel sum;
    sum.Id = userId;
    sum.Coins = coins;
    sum.Gems = gems;
    sum.Exp = exp;
    database.Insert(sum);
  });
}

void CacheService::ClearUserResourcesDelta() {
  if (GameData::IsOffline()) return;
  Write([](Database& database) { database.TruncateTable(UserResourcesDataModel::Class()); });
}

}  // namespace ludo
