#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>

#include "app/app_start.h"
#include "app/online.h"
#include "bench.h"
#include "platform/animation/animation_loop.h"
#include "platform/device/device.h"
#include "platform/device/screen.h"
#include "platform/draw/renderer.h"
#include "platform/loop/engine.h"
#include "platform/loop/frame_pacer.h"
#include "platform/object/scenes.h"
#include "platform/scene/visual.h"
#include "services/consent/consent_service.h"

namespace ludo {
namespace {

// Measures the start of the program: until the first frame is drawn, as it would be in a window, and until the lobby is shown.
void MeasureOneStart(const std::filesystem::path& folder) {
  const auto clock = std::make_shared<WallClock>();
  const auto seconds = [&, begin = clock->Monotonic()] { return static_cast<double>(clock->Monotonic() - begin) / 1e6; };
  const auto draw = [] {
    DrawList list;
    DrawScene(list);
    ImageRenderer().Render(list, colors::Black);
  };
  Screen::Set({1080, 1920});
  Device::SetDataFolder(folder);
  Engine engine(clock);
  AnimationLoop::Start(engine);
  Online::UseEmbedded();
  StartApp();
  engine.RunFrame();
  draw();
  Bench::Print("start_first_picture_s", seconds());
  for (FramePacer pacer; Scenes::ActiveName() != "MainScreen" && seconds() < 30; pacer.Rest(60)) engine.RunFrame();
  draw();
  Bench::Print("start_lobby_s", seconds());
}

// Measures a second launch with the embedded backend. The first one runs in a process of its own, so that only its files remain.
void MeasureStart(int) {
  const auto folder = std::filesystem::temp_directory_path() / ("ludo-bench-" + std::to_string(getpid()));
  std::filesystem::create_directory(folder);
  if (fork() == 0) {
    {
      Device::SetDataFolder(folder);
      Engine engine(std::make_shared<VirtualClock>());
      AnimationLoop::Start(engine);
      LocalConsentService::Remember(true);
      Online::UseEmbedded();
      StartApp();
      for (int frame = 0; frame < 600; frame++) engine.RunFrame();
    }
    _exit(0);
  }
  wait(nullptr);
  MeasureOneStart(folder);
  std::filesystem::remove_all(folder);
}

const Bench start("start", "from the start of the program to its first picture, and to the lobby", MeasureStart);

}  // namespace
}  // namespace ludo
