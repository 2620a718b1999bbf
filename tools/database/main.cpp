#include <cstdio>
#include <ctime>
#include <filesystem>

#include "data/models/config_document.h"
#include "persistence/cache/config_cache.h"

// Makes the database that comes with the app: database ASSETS OUT
int main(int count, char** arguments) {
  if (count != 3) return std::fprintf(stderr, "usage: database ASSETS OUT\n"), 2;
  try {
    auto config = ludo::ReadConfigDocument(ludo::Resources(arguments[1]));
    config->ServerTime = static_cast<double>(std::time(nullptr));
    std::filesystem::path out = arguments[2], draft = out.string() + ".new";
    std::filesystem::remove(draft);
    {
      ludo::Database database(draft);
      ludo::ConfigCache(database).SaveConfigDataModel(*config);
      // Makes it a single file, which can also be opened in a folder that is read-only.
      database.QueryRows("PRAGMA journal_mode=DELETE");
      database.Execute("VACUUM");
    }
    std::filesystem::rename(draft, out);
    return 0;
  } catch (const std::exception& error) {
    return std::fprintf(stderr, "%s\n", error.what()), 1;
  }
}
