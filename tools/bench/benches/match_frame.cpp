#include "bench.h"
#include "bot_match.h"
#include "platform/device/device.h"
#include "platform/draw/renderer.h"
#include "platform/scene/visual.h"

namespace ludo {
namespace {

// Frames of all phases of a match: dice that roll, tokens that walk, bots that think.
const Bench matchFrame("match-frame", "one frame of a running match of four, and the memory it takes", [](int count) {
  BotMatch match("Quick", 4, 7);
  match.Run(20);
  DrawList list;
  ImageRenderer renderer;
  std::vector<double> updates, drawings;
  for (int i = 0; i < (count > 0 ? count : 3000); i++) {
    updates.push_back(Bench::Milliseconds([&] { Engine::Get().RunFrame(); }));
    drawings.push_back(Bench::Milliseconds([&] { DrawScene(list); }));
    if (i % 100 == 0) renderer.Render(list, colors::Black);  // has the pictures loaded
  }
  Bench::Print("match_update_ms", Bench::Median(updates));
  Bench::Print("match_draw_ms", Bench::Median(drawings));
  Bench::Print("match_memory_mb", static_cast<double>(Device::ProcessMemoryKb()) / 1024);
});

}  // namespace
}  // namespace ludo
