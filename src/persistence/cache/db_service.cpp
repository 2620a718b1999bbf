#include "persistence/cache/db_service.h"

#include "persistence/cache/cache_service.h"
#include "platform/base/app_static.h"
#include "platform/device/device.h"
#include "platform/storage/resources.h"

namespace ludo {
namespace fs = std::filesystem;
namespace {

AppStatic<OrderedMap<std::string, std::shared_ptr<DbManager>>> dbManagers;

constexpr const char* packagedDatabase = "database/configuration.db";

struct Settings {
  const char* name;
  const char* workingName;  // of the database's file; null: the database lives only in memory
};
constexpr Settings allSettings[] = {{"DBSettings", "cache.db"}, {"DBSettingsTemplate", nullptr}};

const Settings& SettingsOf(std::string_view name) {
  for (const Settings& settings : allSettings)
    if (settings.name == name) return settings;
  throw ArgumentError("There is no database called " + std::string(name));
}

// Copies the packaged database into one that has no tables yet. A database has none when it is new, or when the app was killed before its
// first save.
void SeedIfEmpty(DbManager& database) {
  if (!database.QueryRows("SELECT 1 FROM sqlite_master LIMIT 1").empty()) return;
  if (auto packaged = Resources::Packaged().Find(packagedDatabase))
    database.BeginAs(*packaged);
  else
    Log::Warning("The app comes without a database; without a network it can't start");
}

// Calls `action` for the database's file and for the two files that SQLite may keep beside it.
void ForEachFile(const fs::path& file, const std::function<void(const fs::path&)>& action) {
  for (const char* ending : {"", "-wal", "-shm"}) {
    fs::path one = file;
    one += ending;
    if (fs::exists(one)) action(one);
  }
}

// Renames a damaged database. Never overwrites one that was renamed earlier, because its player's progress may still be rescued from it.
void SetAside(const fs::path& file) {
  std::string ending = ".damaged";
  for (int number = 2; fs::exists(file.string() + ending); number++) ending = ".damaged" + std::to_string(number);
  ForEachFile(file, [&](const fs::path& one) { fs::rename(one, one.string() + ending); });
}

// Renames a damaged file and begins a new database. After any other failure the file stays as it is, and the caller gets the error.
std::shared_ptr<DbManager> Open(const Settings& settings) {
  if (!settings.workingName || Device::DataFolder().empty()) {
    auto manager = std::make_shared<DbManager>();
    SeedIfEmpty(*manager);
    return manager;
  }
  fs::path file = fs::path(Device::DataFolder()) / settings.workingName;
  std::shared_ptr<DbManager> manager;
  try {
    manager = std::make_shared<DbManager>(file);
  } catch (const DataError& error) {
    Log::Error(std::string(error.what()) + "; it is set aside and begun anew");
    SetAside(file);
    manager = std::make_shared<DbManager>(file);
  }
  SeedIfEmpty(*manager);
  return manager;
}

}  // namespace

std::shared_ptr<DbManager> DbService::GetOrCreateDbManager(const std::string& dbSettings) {
  if (const auto manager = Find(dbSettings)) return manager;
  const Settings& settings = SettingsOf(dbSettings);
  const std::shared_ptr<DbManager> manager = (*dbManagers)[dbSettings] = Open(settings);
  if (settings.workingName) CacheService::OnOpened(*manager);
  return manager;
}

std::shared_ptr<DbManager> DbService::Find(const std::string& dbSettings) { return dbManagers->Get(dbSettings); }

void DbService::DisposeManager(const std::string& dbSettings) {
  const auto manager = Find(dbSettings);
  if (!manager || !manager->SaveNow()) return;
  manager->Close();
  dbManagers->Erase(dbSettings);
}

}  // namespace ludo
