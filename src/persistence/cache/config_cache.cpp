#include "persistence/cache/config_cache.h"

#include "persistence/cache/player_cache.h"
#include "persistence/cache/record_tree.h"

namespace ludo {

void ConfigCache::SaveConfigDataModel(ConfigDataModel& config) {
  Database::Transaction transaction(database_);
  config.InitReferences();
  for (const RecordClass* table : TablesBelow(ConfigDataModel::Class())) {
    database_.DropTable(*table);
    database_.CreateTable(*table);
  }
  StoreTree(database_, config);
  PlayerCache(database_).SaveUserStartingData(config.UserStartingDataModel);
  transaction.Commit();
}

std::shared_ptr<ConfigDataModel> ConfigCache::GetConfigDataModel() {
  auto configs = database_.Rows<ConfigDataModel>();
  if (configs.empty()) return nullptr;
  LoadTree(database_, *configs[0]);
  configs[0]->UserStartingDataModel = PlayerCache(database_).GetUserDataModel(true);
  return configs[0];
}

int ConfigCache::GetConfigDataVersion() {
  auto settings = database_.Rows<ConfigModel>();
  return settings.empty() ? 0 : settings[0]->configDataVersion;
}

}  // namespace ludo
