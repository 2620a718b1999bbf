#include "app/app_start.h"
#include "bench.h"
#include "platform/animation/animation_loop.h"
#include "platform/device/screen.h"
#include "platform/draw/renderer.h"
#include "platform/loop/engine.h"
#include "platform/object/scenes.h"
#include "platform/scene/visual.h"

namespace ludo {
namespace {

// Everything from a cold start of the program to its first picture, which is drawn here as in a window.
void MeasureStart(int) {
  double milliseconds = Bench::Milliseconds([] {
    Screen::Set({1080, 1920});
    Engine engine(std::make_shared<WallClock>());
    AnimationLoop::Start(engine);
    StartApp();
    while (Scenes::ActiveName().empty()) engine.RunFrame();
    engine.RunFrame();
    DrawList list;
    DrawScene(list);
    ImageRenderer().Render(list, colors::Black);
  });
  Bench::Print("start_first_picture_s", milliseconds / 1000);
}

const Bench start("start", "from the start of the program to its first picture", MeasureStart);

}  // namespace
}  // namespace ludo
