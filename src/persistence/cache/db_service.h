#pragma once

#include <memory>
#include <string>

#include "persistence/cache/db_manager.h"

namespace ludo {

// The game's open databases, each under a name. "DBSettings" is the working database, which keeps what the game saves. "DBSettingsTemplate"
// holds the configuration that came with this version of the app. Both begin as a copy of the packaged database. The working database has a
// file if the app has a data folder; the other one lives only in memory.
class DbService {
 public:
  // The database of this name, opened if need be. A damaged file is renamed, and a new one takes its place.
  static std::shared_ptr<DbManager> GetOrCreateDbManager(const std::string& dbSettings);
  // The database of this name; null when it isn't open.
  static std::shared_ptr<DbManager> Find(const std::string& dbSettings);
  // Finishes the work of a database and closes it. Does nothing when it isn't open. If the disk refuses the last changes, the database
  // stays open.
  static void DisposeManager(const std::string& dbSettings);
};

}  // namespace ludo
