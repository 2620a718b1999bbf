#pragma once

#include <memory>

#include "data/models/config_models.h"
#include "platform/storage/database.h"

namespace ludo {

// The configuration as it lies in a database: one row for each of its models, and the template of a new player beside the player's rows.
// Can be used on any thread; CacheService decides when.
class ConfigCache {
 public:
  explicit ConfigCache(Database& database) : database(database) {}

  // Replaces the stored configuration as a whole, or leaves it as it was when that fails. Gives the models their ids and markers.
  void SaveConfigDataModel(ConfigDataModel& config);
  // Removes the configuration and the template of a new player. The player stays.
  void ClearAllConfigData();
  // The stored configuration; null when there is none.
  std::shared_ptr<ConfigDataModel> GetConfigDataModel();
  // Its version; 0 when there is none.
  int GetConfigDataVersion();

 private:
  Database& database;
};

}  // namespace ludo
