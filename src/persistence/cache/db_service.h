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
  // The database of this name, opened if need be. A damaged file is set aside and begun anew.
  static std::shared_ptr<DbManager> GetOrCreateDbManager(const std::string& dbSettings);
  // The same, but none when it isn't open.
  static std::shared_ptr<DbManager> Find(const std::string& dbSettings);
  // Finishes its work and closes it. One that isn't open is passed over, and one that the disk doesn't take stays open.
  static void DisposeManager(const std::string& dbSettings);
};

}  // namespace ludo
