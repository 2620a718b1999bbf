// The moments of a match.

#include "app/app_start.h"
#include "platform/base/random.h"
#include "snap.h"

namespace ludo {
namespace {

const Snap running("match_running", "some time into a match of four", [](AppTest& app) {
  Random::Seed(7);
  StartApp({.gameMode = "Quick", .playersCount = 4});
  const char* seconds = std::getenv("SNAP_SECONDS");
  app.Wait(seconds ? std::atof(seconds) : 10);
});

}  // namespace
}  // namespace ludo
