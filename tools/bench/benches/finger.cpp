/*
 * Replays every saved screen in a forked child and taps one target per replay, so that no tap sees
 * the effects of another. The child's exit code carries its count of extra presses back to the
 * parent. The parent keeps at most Bench::Jobs() children running and sums what they return.
 */
#include <sys/wait.h>
#include <unistd.h>

#include "bench.h"
#include "snap.h"
#include "support/monkey/sight.h"

namespace ludo {
namespace {

// Plays to the screen anew for each thing that can be tapped there. Returns how often the finger has pressed something else, too.
int TapEverythingOn(const Snap& screen, int output) {
  int others = 0;
  // The number of targets is known only after a replay, so the count starts at 1 and is corrected
  // inside the loop.
  for (size_t i = 0, count = 1; i < count; i++) {
    GameStage game;
    screen.play(game);
    const std::vector<Target> targets = Sight().targets;
    count = targets.size();
    const std::optional<Vec2> point = i < count ? targets[i].Reach() : std::nullopt;
    if (!point) continue;
    game.Wait(0.5);
    const std::vector<std::string> names = game.TapOn(*point, 2.5);
    for (size_t j = 1; j < names.size(); j++, others++)
      dprintf(output, "  %s: %s, then %s\n", screen.name.c_str(), names[0].c_str(), names[j].c_str());
  }
  return others;
}

const Bench finger("finger", "taps on in one place, five times a second, on everything that every screen offers", [](int) {
  int running = 0, others = 0;
  const auto awaitOne = [&] {
    int status = 0;
    running -= wait(&status) > 0;
    others += WIFEXITED(status) ? WEXITSTATUS(status) : 1;
  };
  for (const Snap* screen : Snap::All()) {
    if (running == Bench::Jobs()) awaitOne();
    std::fflush(stdout);
    if (fork() == 0) {
      const int output = dup(STDOUT_FILENO);
      if (!std::freopen("/dev/null", "w", stderr) || !std::freopen("/dev/null", "w", stdout)) _exit(1);
      // An exit status keeps eight bits: 256 would arrive as 0.
      _exit(std::min(TapEverythingOn(*screen, output), 255));
    }
    running++;
  }
  while (running > 0) awaitOne();
  Bench::Print("finger_others_pressed", others);
});

}  // namespace
}  // namespace ludo
