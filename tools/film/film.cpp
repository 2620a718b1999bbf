// film clip|skeleton|effect NAME OUT.png [OPTION=VALUE ...]
// Draws an animation as a strip of pictures, from its first moment to its end, so that its author can check it.
// Options: seconds (length of the strip), frames, size (units that a picture shows), state (of a clip or skeleton), skin. For a clip,
// picture=ID gives the animated object its picture, and PART=ID adds a child with one.

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <fstream>
#include <map>
#include <stdexcept>

#include "platform/animation/animation_loop.h"
#include "platform/animation/animator.h"
#include "platform/animation/skeleton.h"
#include "platform/device/screen.h"
#include "platform/draw/renderer.h"
#include "platform/draw/sprite_library.h"
#include "platform/loop/engine.h"
#include "platform/object/build.h"
#include "platform/object/scenes.h"
#include "platform/scene/camera.h"
#include "platform/scene/particles.h"
#include "platform/scene/sprite_renderer.h"

namespace ludo {
namespace {

using Options = std::map<std::string, std::string>;
// A picture is cell pixels wide and high, which is also the size given to the screen, so the rows
// of both can be copied as they are.
constexpr int cell = 320, frameMicros = 10'000;

// Removes the option from the map as it reads it. What is left afterwards can be treated as the
// parts of a clip.
std::string Take(Options& options, const std::string& name, const std::string& otherwise) {
  auto found = options.extract(name);
  return found ? found.mapped() : otherwise;
}

void AddPicture(SceneObject& object, const std::string& id) {
  object.Add<SpriteRenderer>([&](SpriteRenderer& renderer) { renderer.sprite = SpriteLibrary::Packaged().Get(id); });
}

// Builds the animated object, and returns how many seconds the animation lasts.
double BuildSubject(const std::string& kind, const std::string& name, Options& options) {
  SceneObject& object = SceneObject::New(name);
  if (kind == "clip") {
    Animator* animator = nullptr;
    // Has to be taken before the loop over the options below, which would otherwise add a child
    // called "state". Run takes frames, seconds and size before this call for the same reason.
    const std::string state = Take(options, "state", "");
    Build([&] {
      if (auto picture = options.extract("picture")) AddPicture(object, picture.mapped());
      for (auto& [part, id] : options) AddPicture(object.AddChild(part), id);
      animator = &object.Add<Animator>([&](Animator& one) { one.SetController(name); });
    });
    auto controller = AnimatorController::Get(name);
    if (!state.empty()) animator->Play(state);
    // Sets the switch that keeps the animator in this state. Otherwise it would leave the state at once.
    for (auto& one : controller->Switches())
      if (one.on >= 0 && controller->States()[static_cast<size_t>(one.on)].name == state) animator->SetBool(one.name, true);
    // Asks the animator for its state instead of using the option, so the length is also right
    // when no state was named.
    return controller->States()[static_cast<size_t>(controller->Find(animator->State()))].clip->Seconds();
  }
  if (kind == "skeleton") {
    auto& skeleton = object.Add<Skeleton>([&](Skeleton& one) {
      one.initialSkin = Take(options, "skin", "");
      one.SetData(name);
    });
    // Must come before the next line, which calls front() even when a state is given, because the
    // default is worked out before Take runs.
    if (skeleton.Data().Animations().empty()) throw std::runtime_error("the skeleton has no animations");
    const std::string state = Take(options, "state", skeleton.Data().Animations().front().name);
    if (!skeleton.SetAnimation(state, false)) throw std::runtime_error("the skeleton has no animation " + state);
    return skeleton.Data().Duration(state);
  }
  if (kind != "effect") throw std::runtime_error("the first word must be clip, skeleton or effect");
  // An effect is built directly under the root of the scene, so the object made above isn't
  // needed.
  object.DestroyNow();
  BuildEffect(Scenes::Root(), name);
  // Stands in for a length when the seconds option is absent: 12 frames are then 1/11 of a second
  // apart.
  return 1;
}

void Run(int count, char** arguments) {
  if (count < 4) throw std::runtime_error("usage: film clip|skeleton|effect NAME OUT.png [OPTION=VALUE ...]");
  Options options;
  for (int i = 4; i < count; i++) {
    // Splits at the first sign, so a value may contain more of them. If a name is repeated, the
    // last value wins.
    const char* sign = std::strchr(arguments[i], '=');
    if (!sign) throw std::runtime_error(std::string("an option looks like NAME=VALUE, not ") + arguments[i]);
    options[std::string(arguments[i], static_cast<size_t>(sign - arguments[i]))] = sign + 1;
  }
  auto clock = std::make_shared<VirtualClock>(frameMicros);
  Engine engine(clock);
  AnimationLoop::Start(engine);
  Screen::Set({cell, cell});
  // At least two, because the step below divides by frames - 1.
  const int frames = std::clamp(std::stoi(Take(options, "frames", "12")), 2, 100);
  // Zero or less means the animation's own length.
  const double seconds = std::stod(Take(options, "seconds", "0"));
  const float size = std::stof(Take(options, "size", "500"));
  SceneObject::New("Camera").Add<Camera>([&](Camera& camera) { camera.SetSize(size / 2 / Sprite::UnitsPerWorldUnit); });
  const double length = BuildSubject(arguments[1], arguments[2], options);
  // There is one gap fewer than there are pictures, so the first shows the start and the last the
  // end: 1.1 seconds in 12 frames gives steps of 0.1.
  const double step = (seconds > 0 ? seconds : length) / (frames - 1);

  // Rounds the rows up: 12 frames fill 2 rows of 6, and 13 need a third.
  const int columns = std::min(frames, 6), rows = (frames + columns - 1) / columns;
  Texture strip(columns * cell, rows * cell);
  ImageRenderer renderer;
  DrawList list;
  int64_t passed = -frameMicros;
  for (int i = 0; i < frames; i++) {
    // The target is worked out from i, not added up, so rounding to whole frames doesn't
    // accumulate. With a step of 0.025, passed stops at 10000, 30000, 60000 and 80000.
    for (; passed < static_cast<int64_t>(i * step * 1e6 + 1); passed += frameMicros) engine.RunFrame();
    DrawScene(list);
    // Alternates two grounds like a chessboard. Without i / columns, rows of six would put the
    // same colour in a whole column.
    renderer.Render(list, (i + i / columns) % 2 == 0 ? Color::Hex(0x2B3A8B) : Color::Hex(0x34449A));
    // The first row of pictures goes to the highest y of the strip and the last row to y = 0.
    for (int y = 0; y < cell; y++)
      std::memcpy(strip.Edit() + ((static_cast<size_t>(rows - 1 - i / columns) * cell + y) * columns + i % columns) * cell * 4,
                  renderer.Image()->Pixels() + static_cast<size_t>(y) * cell * 4, cell * 4);
  }
  std::vector<uint8_t> png = strip.EncodePng();
  // If the file can't be opened, the stream is already in a failed state, so the check after
  // writing reports that too.
  std::ofstream file(arguments[3], std::ios::binary);
  file.write(reinterpret_cast<const char*>(png.data()), static_cast<std::streamsize>(png.size()));
  if (!file) throw std::runtime_error(std::string("can't write ") + arguments[3]);
}

}  // namespace
}  // namespace ludo

int main(int count, char** arguments) {
  try {
    ludo::Run(count, arguments);
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "film: %s\n", error.what());
    return 1;
  }
}
