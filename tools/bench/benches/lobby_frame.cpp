#include "bench.h"
#include "lobby/cities/room_selection.h"
#include "platform/device/device.h"
#include "platform/draw/renderer.h"
#include "platform/scene/visual.h"
#include "support/game_stage.h"

namespace ludo {
namespace {

// The carousel travels to and fro through all cities, half of them unlocked.
const Bench lobbyFrame("lobby-frame", "one frame of the lobby while its cities move, and the memory it takes", [](int count) {
  constexpr int framesOfJourney = 180;
  GameStage game;
  game.StartInLobby({.level = 4, .cities = 5});
  RoomSelection& carousel = *Scenes::Find<RoomSelection>();
  const DataList<RoomData>& cities = GameStage::Config().roomsData;
  DrawList list;
  ImageRenderer renderer;
  std::vector<double> updates, drawings;
  for (int i = 0; i < (count > 0 ? count : 1800); i++) {
    if (i % framesOfJourney == 0) carousel.NavigateToNext(i / framesOfJourney % 2 == 0 ? cities.back() : cities.front(), nullptr, 0.3F);
    updates.push_back(Bench::Milliseconds([&] { game.Frames(); }));
    drawings.push_back(Bench::Milliseconds([&] { DrawScene(list); }));
    if (i % 60 == 0) renderer.Render(list, colors::Black);  // has the pictures loaded
  }
  Bench::Print("lobby_update_ms", Bench::Median(updates));
  Bench::Print("lobby_draw_ms", Bench::Median(drawings));
  Bench::Print("lobby_memory_mb", static_cast<double>(Device::ProcessMemoryKb()) / 1024);
});

}  // namespace
}  // namespace ludo
