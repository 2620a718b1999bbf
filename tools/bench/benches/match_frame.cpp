#include "bench.h"
#include "bot_match.h"
#include "frame_figures.h"
#include "platform/loop/engine.h"

namespace ludo {
namespace {

// Frames of all phases of a match: dice that roll, tokens that walk, bots that think.
const Bench matchFrame("match-frame", "one frame of a running match of four, and the memory it takes", [](int count) {
  BotMatch match("Quick", 4, 7);
  match.Run(20);
  PrintFrameFigures("match", count > 0 ? count : 3000, [](int) { Engine::Get().RunFrame(); });
});

}  // namespace
}  // namespace ludo
