/*
 * Measures a frame under load and a minute of frames with almost nothing to do. Both benches drive
 * an Engine on a virtual clock, so the figures hold computing time and no waiting for the next
 * frame. The engine and the animation loop must exist before a scene is built. The busy scene
 * turns each of its sprites in every frame, which gives both the update and the draw list real
 * work.
 */
#include "bench.h"
#include "core/theme/theme.h"
#include "platform/animation/animation_loop.h"
#include "platform/draw/sprite_library.h"
#include "platform/loop/engine.h"
#include "platform/object/build.h"
#include "platform/object/scenes.h"
#include "platform/scene/sprite_renderer.h"
#include "platform/ui/canvas.h"

namespace ludo {
namespace {

// Moves its sprite a little in each frame, so that no frame can reuse the last one.
struct Wanderer : Component {
  float step = 0;
  void OnUpdate() override {
    step += 0.1F;
    Object().SetLocalRotation(step);
  }
};

void BuildBusyScene(SceneObject& root) {
  for (int i = 0; i < 1000; i++) {
    SceneObject& object = root.AddChild("Token");
    // Forty columns, 25 rows: token 41 is in column 1 of row 1, at x = 0.25 - 5 = -4.75 and y =
    // 0.6 - 7 = -6.4.
    object.SetLocalPosition({static_cast<float>(i % 40) * 0.25F - 5, static_cast<float>(i / 40) * 0.6F - 7});
    object.Add<SpriteRenderer>([i](SpriteRenderer& shown) {
      shown.sprite = SpriteLibrary::Packaged().Get(i % 2 ? "tokens/red" : "tokens/blue");
      shown.order = i % 7;
    });
    object.Add<Wanderer>();
  }
  SceneObject& canvas = Canvas::New(root).Object();
  for (int i = 0; i < 100; i++) {  // a button is a picture, a text and the button itself
    Button& button = theme::TextButton(canvas, "Button", Tone::Green, "Play " + std::to_string(i), {100, 60});
    button.Object().Rect().SetAnchoredPosition({static_cast<float>(i % 10) * 105 - 480, static_cast<float>(i / 10) * 70 - 300});
  }
}

const Bench frame("frame", "one frame of 300 widgets and 1,000 sprites", [](int count) {
  Engine engine(std::make_shared<VirtualClock>());
  AnimationLoop::Start(engine);
  Build([&] { BuildBusyScene(Scenes::Root()); });
  DrawList list;
  std::vector<double> updates, drawings;
  for (int i = 0; i < (count > 0 ? count : 300); i++) {
    updates.push_back(Bench::Milliseconds([&] { engine.RunFrame(); }));
    drawings.push_back(Bench::Milliseconds([&] { DrawScene(list); }));
  }
  Bench::Print("frame_update_ms", Bench::Median(updates));
  Bench::Print("frame_draw_list_ms", Bench::Median(drawings));
});

const Bench idle("idle", "a virtual minute of an empty scene", [](int) {
  Engine engine(std::make_shared<VirtualClock>());
  AnimationLoop::Start(engine);
  Canvas::New(Scenes::Root());
  // The first frame after building the scene runs outside the timing.
  engine.RunFrame();
  std::vector<double> minutes;
  for (int i = 0; i < 9; i++) {
    minutes.push_back(Bench::Milliseconds([&] {
      // At 60 frames a second, 3600 frames make one minute.
      for (int j = 0; j < 3600; j++) engine.RunFrame();
    }));
  }
  Bench::Print("idle_minute_ms", Bench::Median(minutes));
});

}  // namespace
}  // namespace ludo
