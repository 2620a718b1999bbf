#pragma once

#include <memory>

#include "data/models/config_models.h"
#include "platform/storage/database.h"

namespace ludo {

// Reads and writes the configuration in a database. Each of its models has a row, and the template of a new player lies beside the player's
// rows. Can be used on any thread.
class ConfigCache {
 public:
  explicit ConfigCache(Database& database) : database(database) {}

  // Replaces the whole stored configuration. If that fails, the old one stays as it was. Also sets the ids and markers in `config` by which
  // its rows are found again.
  void SaveConfigDataModel(ConfigDataModel& config);
  // Removes the configuration and the template of a new player. The player stays.
  void ClearAllConfigData();
  // The stored configuration; null when there is none.
  std::shared_ptr<ConfigDataModel> GetConfigDataModel();
  // The version of the stored configuration; 0 when none is stored.
  int GetConfigDataVersion();

 private:
  Database& database;
};

}  // namespace ludo
