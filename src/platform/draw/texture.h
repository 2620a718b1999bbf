#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/math.h"

namespace ludo {

// A picture in memory, shared by the sprites cut out of it. Pixels are red, green, blue, opacity, one byte each, premultiplied (which keeps
// filtered edges free of dark fringes), in rows from the bottom up like every other coordinate here. A texture may load its pixels only
// when it is drawn; renderers keep their own copies, and renew them when `Version` has changed.
class Texture : public std::enable_shared_from_this<Texture> {
 public:
  // What lies outside the picture when a rectangle reaches beyond it.
  enum class Wrap { Clamp, Repeat };

  // A transparent picture of that size.
  Texture(int width, int height);
  // A picture whose pixels are fetched when they are first needed, on whichever thread needs them. `load` returns width * height * 4 bytes.
  Texture(int width, int height, std::function<std::vector<uint8_t>()> load);

  // Reads PNG or JPEG bytes, on any thread. None when they are damaged; the log then has one line that names `name`.
  static std::shared_ptr<Texture> Decode(std::span<const uint8_t> bytes, std::string_view name);
  // The picture as a PNG file.
  std::vector<uint8_t> EncodePng() const;
  // One white pixel: what plain coloured shapes are drawn with.
  static const std::shared_ptr<Texture>& White();
  // The pattern that stands where a picture is missing or broken.
  static const std::shared_ptr<Texture>& Missing();

  int Width() const { return width; }
  int Height() const { return height; }
  Vec2 Size() const { return {static_cast<float>(width), static_cast<float>(height)}; }
  // Returns the pixels, and loads them first if need be.
  const uint8_t* Pixels() const;
  // Frees the pixels if they can be loaded again. Pointers from `Pixels` and `Reduced` are then invalid.
  void Unload() const;
  // Takes the pixels out of a texture that no other code uses.
  static std::vector<uint8_t> TakePixels(std::shared_ptr<Texture> last) { return std::move(last->pixels); }
  // The colour of one pixel, not premultiplied, counted from the lower left corner.
  Color PixelAt(int x, int y) const;
  // Returns the pixels for writing. Call it again for each later change, because renderers only notice the new `Version`.
  uint8_t* Edit();
  // Grows with each `Edit`.
  uint32_t Version() const { return version; }
  // No other texture of the process ever has the same number.
  uint64_t Id() const { return id; }

  // Smaller copies for drawing the picture reduced: level 1 has half the size, and so on. Not more than `MaxLevel`.
  struct Level {
    int width = 0, height = 0;
    std::vector<uint8_t> pixels;
  };
  static constexpr int MaxLevel = 3;
  const Level& Reduced(int level) const;
  // Whether the texture has smaller copies. Pages of letters need none, because they are drawn at their own size.
  bool hasLevels = true;
  Wrap wrap = Wrap::Clamp;

 private:
  void Load() const;

  int width, height;
  uint64_t id;
  uint32_t version = 1;
  mutable std::mutex mutex;
  std::function<std::vector<uint8_t>()> load;
  mutable std::vector<uint8_t> pixels;
  mutable std::vector<Level> levels;
};

using TexturePtr = std::shared_ptr<const Texture>;

}  // namespace ludo
