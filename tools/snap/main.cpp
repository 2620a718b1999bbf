// snap SCREEN FILE.png [WIDTH HEIGHT [PICTURES [SECONDS]]]: plays the game to a named screen, without a display, and saves a picture of it.
// With PICTURES, saves a strip of so many pictures, one frame or SECONDS apart. SNAP_LANGUAGE=DE shows the screen in another language.

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <string_view>

#include "core/localisation/localize.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/draw/renderer.h"
#include "platform/loop/time.h"
#include "platform/scene/camera.h"
#include "platform/scene/visual.h"
#include "snap.h"

namespace ludo {

namespace {

int List() {
  std::vector<const Snap*> all = Snap::All();
  std::ranges::sort(all, {}, &Snap::name);
  for (const Snap* snap : all) std::printf("%-24s %s\n", snap->name.c_str(), snap->about.c_str());
  return 0;
}

std::shared_ptr<Texture> TakePicture() {
  DrawList list;
  DrawScene(list);
  ImageRenderer renderer;
  renderer.Render(list, Camera::Main() ? Camera::Main()->background : colors::Black);
  return renderer.Image();
}

double BrightnessOf(const Texture& picture) {
  int64_t sum = 0;
  const auto count = static_cast<int64_t>(picture.Width()) * picture.Height();
  for (int64_t i = 0; i < count; i++) {
    const uint8_t* pixel = picture.Pixels() + i * 4;
    sum += 30 * pixel[0] + 59 * pixel[1] + 11 * pixel[2];
  }
  return static_cast<double>(sum) / static_cast<double>(count) / 100;
}

// Reports the frames in which the whole screen suddenly became brighter or darker, and by how much, on a scale from 0 to 255.
class FlashWatch : public GameStage {
 public:
  using GameStage::GameStage;
  void Frames(int count = 1) override {
    for (int i = 0; i < count; i++) {
      GameStage::Frames();
      const double now = BrightnessOf(*TakePicture());
      if (last >= 0 && std::abs(now - last) > 12) std::printf("%8.2f s: %4.0f to %4.0f\n", Time::UnscaledNow(), last, now);
      last = now;
    }
  }

 private:
  double last = -1;
};

// Pictures in rows of at most ten, each as large as the screen.
void SaveStrip(GameStage& game, const char* path, int pictures, double seconds) {
  const int columns = std::min(pictures, 10), rows = (pictures + columns - 1) / columns;
  std::shared_ptr<Texture> strip;
  for (int i = 0; i < pictures; i++) {
    if (i > 0) seconds > 0 ? game.Wait(seconds) : game.Frames();
    const std::shared_ptr<Texture> picture = TakePicture();
    const int width = picture->Width(), height = picture->Height();
    if (!strip) strip = std::make_shared<Texture>(columns * width, rows * height);
    const size_t left = static_cast<size_t>(i % columns * width), bottom = static_cast<size_t>((rows - 1 - i / columns) * height);
    for (size_t y = 0; y < static_cast<size_t>(height); y++)
      std::memcpy(strip->Edit() + ((bottom + y) * static_cast<size_t>(strip->Width()) + left) * 4,
                  picture->Pixels() + y * static_cast<size_t>(width) * 4, static_cast<size_t>(width) * 4);
  }
  const std::vector<uint8_t> png = strip->EncodePng();
  std::ofstream(path, std::ios::binary).write(reinterpret_cast<const char*>(png.data()), static_cast<std::streamsize>(png.size()));
}

int Run(int count, char** arguments) {
  if (count == 2 && std::string_view(arguments[1]) == "--list") return List();
  if (count < 3 || count == 4 || count > 7) {
    std::fprintf(stderr, "usage: snap SCREEN FILE.png [WIDTH HEIGHT [PICTURES [SECONDS]]]\n       snap --list\n");
    return 2;
  }
  Vec2 screen{1080, 1920};
  if (count >= 5) screen = {static_cast<float>(std::atoi(arguments[3])), static_cast<float>(std::atoi(arguments[4]))};
  for (const Snap* snap : Snap::All()) {
    if (snap->name != arguments[1]) continue;
    const std::unique_ptr<GameStage> stage =
        std::getenv("SNAP_FLASHES") ? std::make_unique<FlashWatch>(screen) : std::make_unique<GameStage>(screen);
    GameStage& player = *stage;
    if (const char* language = std::getenv("SNAP_LANGUAGE"))
      player.onEveryLife = [language] { PreferenceManager::Store().SetText(Localize::KEY_LOCALIZE, language); };
    snap->play(player);
    SaveStrip(player, arguments[2], count > 5 ? std::max(1, std::atoi(arguments[5])) : 1, count > 6 ? std::atof(arguments[6]) : 0);
    return testing::Test::HasFailure() ? 1 : 0;
  }
  std::fprintf(stderr, "There is no screen \"%s\"; snap --list names them.\n", arguments[1]);
  return 2;
}

}  // namespace
}  // namespace ludo

int main(int count, char** arguments) { return ludo::Run(count, arguments); }
