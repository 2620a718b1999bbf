#pragma once

#include <memory>
#include <string>

#include "persistence/cache/db_manager.h"

namespace ludo {

// The game's open databases by the name of their settings: "DBSettings" is the working one, which keeps what the game saves, and
// "DBSettingsTemplate" the configuration that came with this version of the app. Both begin as a copy of the packaged database, and only
// the first has a file, unless there is no data folder.
class DbService {
 public:
  // The database of this name, opened if need be. A damaged file is renamed, and a new one takes its place.
  static std::shared_ptr<DbManager> GetOrCreateDbManager(const std::string& dbSettings);
  // The same, but none when it isn't open.
  static std::shared_ptr<DbManager> Find(const std::string& dbSettings);
  // Finishes the work of a database and closes it. Does nothing when it isn't open. When the disk refuses the last changes, it stays open.
  static void DisposeManager(const std::string& dbSettings);
};

}  // namespace ludo
