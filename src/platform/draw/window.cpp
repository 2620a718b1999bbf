/*
 * Shows draw lists in an SDL window by one of two paths, chosen once when the window opens. If the
 * driver accepts the blend mode for premultiplied colours, batches go to it as triangles, with
 * textures cached by picture and level. Otherwise `ImageRenderer` paints the whole frame in memory
 * and a single texture carries it to the screen. `Render` advances the frame number and clears the
 * cache before either path runs, because the age of cached textures is counted in frames. Both
 * paths turn the picture over, since draw lists count y from the bottom and SDL from the top.
 */
#include "platform/draw/window.h"

#include <SDL.h>

#include <algorithm>
#include <atomic>
#include <cmath>
#include <map>
#include <utility>

#include "platform/base/log.h"

namespace ludo {

namespace {

// The source colour is already multiplied by its opacity, so it is added whole and only what lies
// beneath is reduced. Half-opaque white is stored as 0.5 and gives 0.5 over black; SDL's ordinary
// blending would multiply it again and give 0.25.
SDL_BlendMode Premultiplied() {
  return SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD, SDL_BLENDFACTOR_ONE,
                                    SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
}

// Adding a half before the cast rounds to the nearest value: 0.5 becomes 127.5 + 0.5 = 128.
uint8_t Byte(float part) { return static_cast<uint8_t>(Clamp01(part) * 255 + 0.5F); }

}  // namespace

struct Window::State {
  struct Uploaded {
    SDL_Texture* texture = nullptr;
    // The version last uploaded, or last tried in vain. Versions of a `Texture` begin at 1, so 0
    // matches none of them at first.
    uint32_t version = 0;
    uint64_t usedIn = 0;
  };

  SDL_Window* window = nullptr;
  SDL_Renderer* renderer = nullptr;
  bool geometry = false;  // whether the graphics driver can blend as the draw list needs; otherwise the processor draws
  uint64_t frame = 0;
  // Atomic, because SDL may call the event watch on another thread than the one that draws.
  std::atomic<bool> texturesLost{false};
  std::map<std::pair<uint64_t, int>, Uploaded> uploaded;  // by texture and level
  // A member only so that its memory is reused; it is refilled for each batch.
  std::vector<SDL_Vertex> vertices;
  ImageRenderer processor;
  SDL_Texture* screen = nullptr;

  // This also cleans up when `Open` gives up halfway, hence the checks for null. The watch goes
  // first, so that no event reaches a half-destroyed state; then textures before their renderer,
  // and the renderer before its window.
  ~State() {
    SDL_DelEventWatch(Watch, this);
    for (auto& [key, entry] : uploaded) SDL_DestroyTexture(entry.texture);
    if (screen) SDL_DestroyTexture(screen);
    if (renderer) SDL_DestroyRenderer(renderer);
    if (window) SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
  }

  // Phones take the textures away while the app is in the background.
  static int SDLCALL Watch(void* self, SDL_Event* event) {
    if (event->type == SDL_RENDER_DEVICE_RESET) static_cast<State*>(self)->texturesLost = true;
    return 0;
  }

  // Finds out by trying: SDL returns an error when the renderer doesn't support a composed blend
  // mode.
  bool CanBlend() const {
    SDL_Texture* probe = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, 1, 1);
    const bool can = probe && SDL_SetTextureBlendMode(probe, Premultiplied()) == 0;
    if (probe) SDL_DestroyTexture(probe);
    return can;
  }

  // Returns the driver's copy of the picture, which stays owned by `uploaded`, or null if it can't
  // be created.
  SDL_Texture* Upload(const Texture& texture, int level) {
    Uploaded& entry = uploaded[{texture.Id(), level}];
    entry.usedIn = frame;
    // A copy that is up to date is returned before `Pixels` or `Reduced` is called, so pixels that
    // were freed needn't be loaded again.
    if (entry.texture && entry.version == texture.Version()) return entry.texture;
    const Texture::Level* reduced = level > 0 ? &texture.Reduced(level) : nullptr;
    const int width = reduced ? reduced->width : texture.Width(), height = reduced ? reduced->height : texture.Height();
    if (!entry.texture) {
      entry.texture = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, width, height);
      if (!entry.texture) {
        // Creation is tried again at the next call, but the noted version keeps this to one log
        // line for each version while the entry lives.
        if (entry.version != texture.Version())
          Log::Error(std::string("A picture does not fit into the graphics memory: ") + SDL_GetError());
        entry.version = texture.Version();
        return nullptr;
      }
      SDL_SetTextureBlendMode(entry.texture, Premultiplied());
      SDL_SetTextureScaleMode(entry.texture, SDL_ScaleModeLinear);
    }
    entry.version = texture.Version();
    SDL_UpdateTexture(entry.texture, nullptr, reduced ? reduced->pixels.data() : texture.Pixels(), width * 4);
    return entry.texture;
  }

  // After a device reset every entry goes, whatever its age, and `Upload` makes new ones.
  // `exchange` reads and clears the flag in one step, so a reset that comes right after it is kept
  // for the next frame.
  void DropUnused() {
    const bool lost = texturesLost.exchange(false);
    std::erase_if(uploaded, [&](auto& item) {
      if (!lost && item.second.usedIn + KeptFrames > frame) return false;
      if (item.second.texture) SDL_DestroyTexture(item.second.texture);
      return true;
    });
  }

  // Only positions are turned over: at height 600, y = 0 becomes 600. Texture coordinates stay,
  // because pixel rows already begin at the bottom. Pixels are freed after the last batch, as
  // several batches may use one picture.
  void DrawGeometry(const DrawList& list) {
    const auto height = static_cast<float>(list.Height());
    for (const DrawList::Batch& batch : list.Batches()) {
      SDL_Texture* texture = Upload(*batch.texture, batch.level);
      if (!texture) continue;
      vertices.clear();
      for (uint32_t i = batch.first; i < batch.first + batch.count; i++) {
        const DrawList::Vertex& v = list.Vertices()[list.Indices()[i]];
        vertices.push_back(
            {{v.position.x, height - v.position.y}, {v.color[0], v.color[1], v.color[2], v.color[3]}, {Clamp01(v.uv.x), Clamp01(v.uv.y)}});
      }
      SDL_RenderGeometry(renderer, texture, vertices.data(), static_cast<int>(vertices.size()), nullptr, 0);
    }
    // The graphics driver has its own copies now, so these pixels can be freed.
    for (const DrawList::Batch& batch : list.Batches()) batch.texture->Unload();
  }

  void DrawImage(DrawList& list, Color background) {
    processor.Render(list, background);
    const Texture& image = *processor.Image();
    int width = 0, height = 0;
    if (screen) SDL_QueryTexture(screen, nullptr, nullptr, &width, &height);
    // Without a screen texture both sizes are still 0, so this also covers the first frame.
    if (width != image.Width() || height != image.Height()) {
      if (screen) SDL_DestroyTexture(screen);
      screen = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STREAMING, image.Width(), image.Height());
      if (!screen) return;
      // The image already contains the background, so it replaces what is there instead of
      // blending with it.
      SDL_SetTextureBlendMode(screen, SDL_BLENDMODE_NONE);
    }
    SDL_UpdateTexture(screen, nullptr, image.Pixels(), image.Width() * 4);
    SDL_RenderCopyEx(renderer, screen, nullptr, nullptr, 0, nullptr, SDL_FLIP_VERTICAL);
  }
};

Window::Window(std::unique_ptr<State> state) : state(std::move(state)) {}
Window::~Window() = default;

std::unique_ptr<Window> Window::Open(const std::string& title, int width, int height) {
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
    Log::Error(std::string("There is no display to open a window on: ") + SDL_GetError());
    return {};
  }
  // Without a display SDL chooses a driver that shows nothing. Such a driver is used only if the environment variable SDL_VIDEODRIVER asks
  // for one.
  const std::string_view driver = SDL_GetCurrentVideoDriver();
  if ((driver == "offscreen" || driver == "dummy") && !SDL_getenv("SDL_VIDEODRIVER")) {
    Log::Error("There is no display to open a window on");
    // No `State` exists yet whose destructor would do this.
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    return {};
  }
  SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");  // the click that brings the window to the front is a tap too
  auto state = std::make_unique<State>();
  SDL_Rect usable{0, 0, width, height};
  SDL_GetDisplayUsableBounds(0, &usable);
  const float frameHeight = 40;  // the title bar that most systems add
  // One factor for both sides keeps the shape, and the 1 keeps the window from growing. For 1000 x
  // 1600 in a usable area of 1920 x 1040 the smallest is (1040 - 40) / 1600 = 0.625, which gives
  // 625 x 1000.
  const float scale = std::min({1.0F, static_cast<float>(usable.w) / static_cast<float>(width),
                                (static_cast<float>(usable.h) - frameHeight) / static_cast<float>(height)});
  state->window = SDL_CreateWindow(
      title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, std::max(1, static_cast<int>(static_cast<float>(width) * scale)),
      std::max(1, static_cast<int>(static_cast<float>(height) * scale)), SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  if (state->window) state->renderer = SDL_CreateRenderer(state->window, -1, SDL_RENDERER_PRESENTVSYNC);
  if (state->window && !state->renderer) state->renderer = SDL_CreateRenderer(state->window, -1, SDL_RENDERER_SOFTWARE);
  // Also true when the window itself failed, because then no renderer was tried.
  if (!state->renderer) {
    Log::Error(std::string("The window could not be opened: ") + SDL_GetError());
    return {};
  }
  state->geometry = state->CanBlend();
  // The watch keeps this address. It stays valid because the move below hands over the pointer,
  // not the state.
  SDL_AddEventWatch(State::Watch, state.get());
  return std::unique_ptr<Window>(new Window(std::move(state)));
}

void Window::Render(DrawList& list, Color background) {
  list.Finish();
  state->frame++;
  state->DropUnused();
  SDL_SetRenderDrawColor(state->renderer, Byte(background.r), Byte(background.g), Byte(background.b), 255);
  SDL_RenderClear(state->renderer);
  if (state->geometry)
    state->DrawGeometry(list);
  else
    state->DrawImage(list, background);
  SDL_RenderPresent(state->renderer);
}

// Measured in pixels of the output, which can be more than the window's own units on dense
// displays. At least 1, also if the query fails.
int Window::PixelWidth() const {
  int width = 0;
  SDL_GetRendererOutputSize(state->renderer, &width, nullptr);
  return std::max(1, width);
}

int Window::PixelHeight() const {
  int height = 0;
  SDL_GetRendererOutputSize(state->renderer, nullptr, &height);
  return std::max(1, height);
}

int Window::RefreshRate() const {
  SDL_DisplayMode mode{};
  const bool isKnown = SDL_GetDesktopDisplayMode(SDL_GetWindowDisplayIndex(state->window), &mode) == 0 && mode.refresh_rate > 0;
  return isKnown ? mode.refresh_rate : 60;
}

// With a window of 800 x 600 units and 1600 x 1200 pixels, the event point (100, 50) becomes (200,
// 1200 - 100) = (200, 1100).
Vec2 Window::ToPixels(float eventX, float eventY) const {
  int width = 1, height = 1;
  SDL_GetWindowSize(state->window, &width, &height);
  const auto pixelWidth = static_cast<float>(PixelWidth()), pixelHeight = static_cast<float>(PixelHeight());
  return {eventX * pixelWidth / static_cast<float>(std::max(1, width)),
          pixelHeight - eventY * pixelHeight / static_cast<float>(std::max(1, height))};
}

}  // namespace ludo
