/*
 * Runs the game in a desktop window, from the command line to the exit code. The arguments become
 * options, or a message and an early end. With options, the folder is locked and the window
 * opened, and then the device, engine, sound and online services are set up in that order, because
 * the app's start relies on them. After that, one loop takes the window's events, runs a frame and
 * rests, until the engine has quit. Drawing happens inside the frame, through a hook on the
 * engine.
 */
#include "app/program.h"

#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <string_view>

#include "app/app_start.h"
#include "app/online.h"
#include "net/web/net_util_functions.h"
#include "platform/animation/animation_loop.h"
#include "platform/audio/audio_device.h"
#include "platform/base/errors.h"
#include "platform/device/device.h"
#include "platform/device/screen.h"
#include "platform/device/window_events.h"
#include "platform/draw/window.h"
#include "platform/loop/clock.h"
#include "platform/loop/engine.h"
#include "platform/loop/frame_pacer.h"
#include "platform/outside/attribution.h"
#include "platform/scene/camera.h"
#include "platform/scene/visual.h"
#include "platform/storage/folder_lock.h"

namespace ludo {
namespace {

constexpr const char* Help = R"(ludo: race your tokens home.

  --window WxH       shape of the window in pixels, such as 1080x1920
  --data FOLDER      where the game keeps what it saves
  --server URL       play on a ludo-server, such as http://127.0.0.1:7450; without it the game is its own server
  --offline          play as a phone without a network does
  --open LINK        start the game through a friend's invitation
)";

// With XDG_DATA_HOME set to "/data" the folder is "/data/ludo". If it is unset or empty, the
// folder lies below HOME, or below the current folder if there is no HOME either.
std::string DefaultDataFolder() {
  if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data) return std::string(data) + "/ludo";
  const char* home = std::getenv("HOME");
  return std::string(home ? home : ".") + "/.local/share/ludo";
}

// The whole text must be a number: "1080" is read, but "1080px", an empty text and a number too
// big for an int give none.
std::optional<int> ReadNumber(std::string_view text) {
  int number = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return number;
}

// This looks only at the environment. A window can still fail to open, so the caller checks for
// that too.
bool HasDisplay() {
  auto isSet = [](const char* name) {
    const char* value = std::getenv(name);
    return value && *value;
  };
  return isSet("DISPLAY") || isSet("WAYLAND_DISPLAY") || isSet("SDL_VIDEODRIVER");
}

}  // namespace

// The exit code is 0 after the help or a normal end, 1 if there is no display or the storage
// fails, and 2 if the command line is refused.
int Program::Run(int count, char** arguments) {
  int exitCode = 0;
  std::optional<Options> options = Read(count, arguments, exitCode);
  try {
    return options ? Play(*options) : exitCode;
  } catch (const StorageError& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}

std::optional<Program::Options> Program::Read(int count, char** arguments, int& exitCode) {
  Options options;
  auto refuse = [&](const std::string& why) {
    std::fprintf(stderr, "%s\nludo --help lists the options.\n", why.c_str());
    exitCode = 2;
    return std::nullopt;
  };
  for (int i = 1; i < count; i++) {
    std::string_view name = arguments[i];
    if (name == "--help") {
      std::fputs(Help, stdout);
      return std::nullopt;
    }
    if (name == "--offline") {
      options.isOffline = true;
      continue;
    }
    // Options without a value are dealt with above. From here on a value must follow, and this
    // check keeps the next read inside the arguments.
    if (i + 1 == count) return refuse("\"" + std::string(name) + "\" is no option, or its value is missing.");
    std::string_view value = arguments[++i];
    if (name == "--data") {
      options.dataFolder = value;
    } else if (name == "--server") {
      if (!NetUtilFunctions::IsWebAddress(value)) return refuse("A server's address begins with http:// or https://.");
      options.server = value;
    } else if (name == "--open") {
      if (!NetUtilFunctions::IsWebAddress(value)) return refuse("A link begins with http:// or https://.");
      options.link = value;
    } else if (name == "--window") {
      size_t cross = value.find('x');
      // In "1080x1920" the cross is at 4, which leaves "1080" and "1920". Without a cross the
      // whole text is read as the width, and the missing height refuses it.
      auto width = ReadNumber(value.substr(0, cross));
      auto height = cross == std::string_view::npos ? std::nullopt : ReadNumber(value.substr(cross + 1));
      if (!width || !height || *width < 100 || *height < 100) return refuse("A window's shape looks like 1080x1920.");
      options.width = *width;
      options.height = *height;
    } else {
      return refuse("There is no option \"" + std::string(name) + "\".");
    }
  }
  // This waits until all arguments are read, so that the order of the two options doesn't matter.
  if (options.isOffline && !options.server.empty()) return refuse("There is no server without a network: give --server or --offline.");
  if (options.dataFolder.empty()) options.dataFolder = DefaultDataFolder();
  return options;
}

int Program::Play(const Options& options) {
  // The lock is the first local object and so the last to be destroyed: the folder stays locked
  // until the engine and the window are gone.
  const FolderLock lock(options.dataFolder);
  std::unique_ptr<Window> window = HasDisplay() ? Window::Open("Ludo", options.width, options.height) : nullptr;
  if (!window) {
    std::fprintf(stderr, "There is no display to play on: use a desktop session or xvfb-run, or save pictures with build/snap --list.\n");
    return 1;
  }
  // The folder must be set before the online services are chosen: without one, the embedded
  // backend would keep its data only in memory.
  Device::SetDataFolder(options.dataFolder);
  Screen::Set({static_cast<float>(window->PixelWidth()), static_cast<float>(window->PixelHeight())});

  Engine engine(std::make_shared<WallClock>());
  AnimationLoop::Start(engine);
  AudioDevice::Use(AudioDevice::OpenSpeakers());
  AudioDevice::Follow(engine);
  if (options.isOffline)
    Online::UseNothing();
  else if (options.server.empty())
    Online::UseEmbedded();
  else
    Online::UseServer(options.server);
  DrawList list;
  engine.AddHook(FrameStep::Draw, [&] {
    if (!Camera::Main()) return;  // the old scene has ended, and the next one comes in the next frame
    DrawScene(list);
    window->Render(list, Camera::Main()->background);
  });
  // The link is handed over before the first scene is loaded, so that it is there from the start.
  if (!options.link.empty()) LocalAttribution::OpenAppWith(options.link);
  StartApp();
  FramePacer pacer;
  while (!engine.HasQuit()) {
    HandleWindowEvents(*window);
    engine.RunFrame();
    if (engine.IsSuspended() && !engine.HasQuit())
      WaitForWindowEvent(0.05);  // not for long, because the next frames silence the speakers and send what was saved at the pause
    else
      pacer.Rest(window->RefreshRate());
  }
  AudioDevice::Use(nullptr);  // the speakers close before the window system does
  return 0;
}

}  // namespace ludo
