#include "persistence/cache/db_service.h"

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
  const char* workingName;
  bool overwriteIfExists;  // a new version of the app brings a new template
};
constexpr Settings allSettings[] = {{"DBSettings", "cache.db", false}, {"DBSettingsTemplate", "template.db", true}};

const Settings& SettingsOf(std::string_view name) {
  for (const Settings& settings : allSettings)
    if (settings.name == name) return settings;
  throw ArgumentError("There is no database called " + std::string(name));
}

// A database without tables is a new one, or one whose copy an earlier start didn't finish.
void SeedIfEmpty(Database& database) {
  if (!database.QueryRows("SELECT 1 FROM sqlite_master LIMIT 1").empty()) return;
  if (auto packaged = Resources::Packaged().Find(packagedDatabase))
    database.CopyFrom(*packaged);
  else
    Log::Warning("The app comes without a database; without a network it can't start");
}

// The files that SQLite keeps for a database belong together.
void ForEachFile(const fs::path& file, const std::function<void(const fs::path&)>& action) {
  for (const char* ending : {"", "-wal", "-shm"}) {
    fs::path one = file;
    one += ending;
    if (fs::exists(one)) action(one);
  }
}

// Never over one that was set aside before: somebody may still save a player from it.
void SetAside(const fs::path& file) {
  std::string ending = ".damaged";
  for (int number = 2; fs::exists(file.string() + ending); number++) ending = ".damaged" + std::to_string(number);
  ForEachFile(file, [&](const fs::path& one) { fs::rename(one, one.string() + ending); });
}

// Only damage begins a database anew. Any other failure is passed on, and leaves the file as it is.
std::shared_ptr<DbManager> Open(const Settings& settings) {
  if (Device::DataFolder().empty()) {
    auto manager = std::make_shared<DbManager>();
    SeedIfEmpty(*manager);
    return manager;
  }
  fs::path file = fs::path(Device::DataFolder()) / settings.workingName;
  if (settings.overwriteIfExists) ForEachFile(file, [](const fs::path& one) { fs::remove(one); });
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
  auto& manager = (*dbManagers)[dbSettings];
  if (!manager) manager = Open(SettingsOf(dbSettings));
  return manager;
}

void DbService::DisposeManager(const std::string& dbSettings) {
  auto manager = dbManagers->Get(dbSettings);
  if (!manager) return;
  manager->FinishTask();
  manager->Close();
  dbManagers->Erase(dbSettings);
}

}  // namespace ludo
