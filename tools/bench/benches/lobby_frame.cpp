#include "bench.h"
#include "data/records/config_data.h"
#include "frame_figures.h"
#include "lobby/cities/room_selection.h"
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
  PrintFrameFigures("lobby", count > 0 ? count : 1800, [&](int i) {
    if (i % framesOfJourney == 0) carousel.NavigateToNext(i / framesOfJourney % 2 == 0 ? cities.back() : cities.front(), nullptr, 0.3F);
    game.Frames();
  });
});

}  // namespace
}  // namespace ludo
