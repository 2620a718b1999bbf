/*
 * Times three database operations on a temporary file: saving the configuration, reading it back
 * and saving a player who owns something of each collectible. Every round does them in this order,
 * so there is a saved configuration to read. The medians are printed, so that a single slow round
 * hardly counts.
 */
#include <filesystem>

#include "bench.h"
#include "data/models/config_document.h"
#include "data/models/user_models.h"
#include "persistence/cache/config_cache.h"
#include "persistence/cache/player_cache.h"

namespace ludo {
namespace {

// A player who has something of every collectible.
std::shared_ptr<UserDataModel> FullPlayer(const ConfigDataModel& config) {
  auto user = std::make_shared<UserDataModel>();
  user->UserPublicId = "bench";
  for (auto& item : config.CollectionItems) {
    auto own = std::make_shared<UserCollectionItemModel>();
    own->CollectionItemDataId = item->Id;
    user->UserDiceDataModels.push_back(own);
  }
  return user;
}

void MeasureConfig(int count) {
  std::filesystem::path file = std::filesystem::temp_directory_path() / "ludo_bench.db";
  // A file left by a run that broke off would otherwise be opened again with its old contents.
  std::filesystem::remove(file);
  std::vector<double> saves, reads, players;
  {
    // The braces end the life of the database before its file is removed.
    Database database(file);
    auto config = ReadConfigDocument();
    auto user = FullPlayer(*config);
    for (int i = 0; i < (count ? count : 10); i++) {
      saves.push_back(Bench::Milliseconds([&] { ConfigCache(database).SaveConfigDataModel(*config); }));
      reads.push_back(Bench::Milliseconds([&] { ConfigCache(database).GetConfigDataModel(); }));
      // Odd rounds raise each count by one and even rounds leave them, so both changed and
      // unchanged players are saved.
      for (auto& item : user->UserDiceDataModels) item->Count += i % 2;
      players.push_back(Bench::Milliseconds([&] { PlayerCache(database).SaveUserData(*user, false); }));
    }
  }
  std::filesystem::remove(file);
  Bench::Print("config_read_ms", Bench::Median(reads));
  Bench::Print("config_save_ms", Bench::Median(saves));
  Bench::Print("player_save_ms", Bench::Median(players));
}

const Bench config("config", "reading and saving the configuration, and saving a player", MeasureConfig);

}  // namespace
}  // namespace ludo
