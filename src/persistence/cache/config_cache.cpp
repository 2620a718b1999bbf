/*
 * Spreads the configuration over tables, a row per record, and leaves the template of a new player
 * to `PlayerCache`, which keeps it in the player's tables. Saving clears both parts before it
 * writes, and reading joins them again.
 */
#include "persistence/cache/config_cache.h"

#include "persistence/cache/player_cache.h"
#include "persistence/cache/record_tree.h"

namespace ludo {

void ConfigCache::SaveConfigDataModel(ConfigDataModel& config) {
  Database::Transaction transaction(database);
  // Has to come before `StoreTree`, because `LoadTree` later finds nested rows by a ReferenceId
  // that equals their parent's Id.
  config.InitReferences();
  ClearAllConfigData();
  for (const RecordClass* table : TablesBelow(ConfigDataModel::Class())) database.CreateTable(*table);
  StoreTree(database, config);
  PlayerCache(database).SaveUserStartingData(config.UserStartingDataModel);
  transaction.Commit();
}

void ConfigCache::ClearAllConfigData() {
  Database::Transaction transaction(database);
  for (const RecordClass* table : TablesBelow(ConfigDataModel::Class())) database.DropTable(*table);
  PlayerCache(database).DeleteUserStartingData();
  transaction.Commit();
}

std::shared_ptr<ConfigDataModel> ConfigCache::GetConfigDataModel() {
  auto configs = database.Rows<ConfigDataModel>();
  if (configs.empty()) return nullptr;
  LoadTree(database, *configs[0]);
  configs[0]->UserStartingDataModel = PlayerCache(database).GetUserDataModel(true);
  return configs[0];
}

int ConfigCache::GetConfigDataVersion() {
  auto settings = database.Rows<ConfigModel>();
  return settings.empty() ? 0 : settings[0]->configDataVersion;
}

}  // namespace ludo
