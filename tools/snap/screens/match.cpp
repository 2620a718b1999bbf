// A match, as the program leads into it.

#include "app/app_start.h"
#include "snap.h"

namespace ludo {
namespace {

const Snap match("match", "a match of four that has just begun", [](AppTest& app) {
  StartApp({.gameMode = "Quick", .playersCount = 4});
  app.Wait(30);
});
const Snap longMatch("match-long", "the same a few minutes later", [](AppTest& app) {
  StartApp({.gameMode = "Quick", .playersCount = 4});
  app.Wait(200);
});

}  // namespace
}  // namespace ludo
