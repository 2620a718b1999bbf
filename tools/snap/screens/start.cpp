// How the game starts.

#include "app/app_start.h"
#include "snap.h"

namespace ludo {
namespace {

const Snap loadingScene("loading", "the picture that the game starts with", [](AppTest& app) {
  StartApp();
  app.Wait(0.4);
});

}  // namespace
}  // namespace ludo
