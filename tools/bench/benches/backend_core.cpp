/*
 * Times reading the packaged backend content, then saves that go straight to BackendCore::Handle.
 * One player object serves for all requests: `save` gives it another id, builds the request and
 * times only its handling. A first round saves each player once without counting the time, then
 * the counted saves pick among these players at random.
 */
#include "server/backend/backend_core.h"
#include "data/models/user_models.h"

#include <filesystem>
#include <random>

#include "bench.h"
#include "data/models/config_document.h"
#include "platform/base/guid.h"
#include "platform/base/secrets.h"
#include "platform/record/record_json.h"
#include "server/backend/backend_content.h"

namespace ludo {
namespace {

void MeasureBackendCore(int count) {
  const int players = count ? count : 10'000, saves = 5'000;
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("ludo_bench_" + NewGuid());
  std::shared_ptr<const BackendContent> content;
  Bench::Print("backend_content_ms", Bench::Milliseconds([&] { content = BackendContent::Read(Resources::Packaged()); }));

  // A player who has something of every collectible.
  const std::shared_ptr<UserDataModel> player = content->NewPlayer();
  for (const auto config = ReadConfigDocument(); const auto& item : config->CollectionItems) {
    player->UserDiceDataModels.push_back(std::make_shared<UserCollectionItemModel>());
    player->UserDiceDataModels->back()->CollectionItemDataId = item->Id;
  }
  {
    // The braces around it destroy the core before its folder is deleted below.
    BackendCore core({.content = content, .clock = [] { return int64_t{0}; }, .dataFolder = folder});
    const auto save = [&](int number) {
      player->Id = "player" + std::to_string(number);
      player->Coins++;
      // The device header is derived from the id, so later saves of the same player carry the same
      // one.
      const HttpRequest request{"POST", "/api/users/save_user_data", {{"ludo-device", Secrets::Hash(*player->Id)}}, WriteJson(*player)};
      return Bench::Milliseconds([&] {
        if (core.Handle(request).code != 200) throw std::runtime_error("a save was refused");
      });
    };
    for (int i = 0; i < players; i++) save(i);
    // The fixed seed picks the same players in each run with the same count, so that figures can
    // be compared.
    std::mt19937 random(1);
    double milliseconds = 0;
    for (int i = 0; i < saves; i++) milliseconds += save(static_cast<int>(random() % players));
    // 5000 saves in 2500 ms give 5000 * 1000 / 2500 = 2000.
    Bench::Print("backend_core_saves_per_second", saves * 1000 / milliseconds);
  }
  std::filesystem::remove_all(folder);
}

const Bench backendCore("backend-core", "saves among so many players, on disk but without sockets", MeasureBackendCore);

}  // namespace
}  // namespace ludo
