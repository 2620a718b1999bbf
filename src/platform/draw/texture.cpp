/*
 * Keeps pictures as RGBA pixels multiplied by their alpha, lowest row first. `Decode` brings files
 * into this form, and `EncodePng` and `PixelAt` turn it back into plain colours. A texture with a
 * loader has no pixels until `Pixels`, `Edit` or `Reduced` calls `Load`, which relies on its
 * caller holding the mutex. `Unload` drops the pixels and the next access loads them again, until
 * `Edit` gives up the loader to keep the changes.
 */
#include "platform/draw/texture.h"

#include <SDL_image.h>

#include <atomic>
#include <bit>
#include <cstring>
#include <utility>

#include "platform/base/errors.h"
#include "platform/base/log.h"

namespace ludo {

static_assert(std::endian::native == std::endian::little, "Pixels are read as numbers with red in the lowest byte");

namespace {

// Atomic, so that textures created on different threads still get different ids.
std::atomic<uint64_t> nextId{1};

struct FreeSurface {
  void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, FreeSurface>;

// Widens before multiplying, so the product does not overflow an int. With a row number as the
// height it gives the offset of that row.
size_t ByteCount(int width, int height) { return static_cast<size_t>(width) * static_cast<size_t>(height) * 4; }

// Whether the header of a PNG or JPEG promises a bearable size. A small downloaded file can unpack to gigabytes.
bool HasBearableSize(std::span<const uint8_t> bytes) {
  // 16,777,216 pixels, which take 64 MiB once unpacked.
  constexpr uint64_t MaxPixels = 4096 * 4096;
  // Reads a number with its highest byte first. Bytes past the end count as zero, so a file that
  // is cut short needs no further checks and also ends the loop below.
  const auto number = [&](size_t at, size_t length) {
    uint64_t value = 0;
    for (size_t i = at; i < at + length; i++) value = value << 8 | (i < bytes.size() ? bytes[i] : 0);
    return value;
  };
  constexpr uint64_t JpegStart = 0xFFD8, PngHeader = 0x49484452;
  // A PNG has its IHDR chunk name at byte 12, then width and height with four bytes each. Their
  // product fits into 64 bits.
  if (number(0, 2) != JpegStart) return number(12, 4) == PngHeader && number(16, 4) * number(20, 4) <= MaxPixels;
  for (size_t at = 2; number(at, 1) == 0xFF;) {
    const uint64_t marker = number(at + 1, 1);
    if (marker < 0xC0 || (marker >= 0xD0 && marker <= 0xDA)) break;  // these markers have no length, or come only after the size
    // The other markers from C0 to CF start a frame, with height and width after the marker, the
    // length and one byte of precision. C4 and CC carry coding tables instead.
    if (marker <= 0xCF && marker != 0xC4 && marker != 0xCC) return number(at + 5, 2) * number(at + 7, 2) <= MaxPixels;
    // A repeated FF is padding and is skipped alone. Otherwise the length counts its own two bytes
    // but not the marker's: a segment at 2 with length 16 is followed by one at 20.
    at += marker == 0xFF ? 1 : 2 + number(at + 2, 2);
  }
  return false;
}

Surface DecodeSurface(std::span<const uint8_t> bytes) {
  if (!HasBearableSize(bytes)) return {};
  SDL_RWops* input = SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()));
  if (!input) return {};
  // Reads only PNG and JPEG. The decoder knows more formats, but its code for them is rarely tested, and downloaded files could exploit its
  // faults.
  SDL_Surface* raw = IMG_isPNG(input) ? IMG_LoadPNG_RW(input) : IMG_isJPG(input) ? IMG_LoadJPG_RW(input) : nullptr;
  SDL_RWclose(input);
  Surface decoded(raw);
  if (!decoded || decoded->format->format == SDL_PIXELFORMAT_RGBA32) return decoded;
  return Surface(SDL_ConvertSurfaceFormat(decoded.get(), SDL_PIXELFORMAT_RGBA32, 0));
}

// Works on two channels at once, each in half of a number. Atlas pages have millions of pixels, and the first frame waits for them.
void Premultiply(const uint8_t* from, uint8_t* to, int count) {
  // `pair` selects red and blue, and `half` adds 128 to each for rounding.
  constexpr uint32_t pair = 0x00FF00FF, half = 0x00800080;
  for (int i = 0; i < count; i++, from += 4, to += 4) {
    uint32_t pixel = 0;
    std::memcpy(&pixel, from, 4);
    const uint32_t alpha = from[3];
    uint32_t even = (pixel & pair) * alpha + half, odd = (pixel >> 8 & 0xFF) * alpha + 0x80;
    // Divides by 255 with correct rounding and without a division: 200 at alpha 128 gives 25728,
    // plus 100 is 25828, and shifted by 8 that is 100. A half never exceeds 65407, so nothing
    // carries into its neighbour.
    even = (even + (even >> 8 & pair)) >> 8 & pair;
    // Green already sits in the second byte after the sum, so it is masked in place instead of
    // shifted down.
    odd = (odd + (odd >> 8)) & 0xFF00;
    pixel = even | odd | alpha << 24;
    std::memcpy(to, &pixel, 4);
  }
}

void Unmultiply(const uint8_t* from, uint8_t* to, int count) {
  for (int i = 0; i < count; i++, from += 4, to += 4) {
    const unsigned alpha = from[3];
    // Rounding loses a little: 200 at alpha 128 was stored as 100 and comes back as 199. The limit
    // of 255 matters for edited pixels whose colour is greater than their alpha, and alpha zero
    // gives black instead of a division by zero.
    for (int c = 0; c < 3; c++) to[c] = alpha == 0 ? 0 : static_cast<uint8_t>(std::min(255U, (from[c] * 255 + alpha / 2) / alpha));
    to[3] = from[3];
  }
}

// Averages blocks of two by two pixels. Odd sizes round up and the last column or row counts
// twice: a width of 5 becomes 3, and the last pixel takes column 4 for both sides. As colours are
// already multiplied by alpha, transparent pixels don't tint their neighbours.
Texture::Level Halve(int width, int height, const uint8_t* from) {
  Texture::Level half{(width + 1) / 2, (height + 1) / 2, {}};
  half.pixels.resize(ByteCount(half.width, half.height));
  uint8_t* to = half.pixels.data();
  for (int y = 0; y < half.height; y++) {
    const uint8_t* lower = from + ByteCount(width, 2 * y);
    const uint8_t* upper = from + ByteCount(width, std::min(2 * y + 1, height - 1));
    for (int x = 0; x < half.width; x++, to += 4) {
      const int left = 8 * x, right = 4 * std::min(2 * x + 1, width - 1);
      for (int c = 0; c < 4; c++)
        to[c] = static_cast<uint8_t>((lower[left + c] + lower[right + c] + upper[left + c] + upper[right + c] + 2) / 4);
    }
  }
  return half;
}

// The memory that the PNG encoder writes to. The encoder may go back and overwrite what it has written.
struct Output {
  std::vector<uint8_t> bytes;
  size_t position = 0;

  static Output& Of(SDL_RWops* ops) { return *static_cast<Output*>(ops->hidden.unknown.data1); }
  static Sint64 Size(SDL_RWops* ops) { return static_cast<Sint64>(Of(ops).bytes.size()); }
  static Sint64 Seek(SDL_RWops* ops, Sint64 offset, int whence) {
    Output& out = Of(ops);
    const Sint64 base = whence == RW_SEEK_SET ? 0 : static_cast<Sint64>(whence == RW_SEEK_CUR ? out.position : out.bytes.size());
    // A target before the start is moved to the start. One past the end is allowed, and the next
    // write fills the gap with zeros.
    out.position = static_cast<size_t>(std::max<Sint64>(0, base + offset));
    return static_cast<Sint64>(out.position);
  }
  static size_t Read(SDL_RWops*, void*, size_t, size_t) { return 0; }
  static size_t Write(SDL_RWops* ops, const void* data, size_t size, size_t count) {
    Output& out = Of(ops);
    const size_t end = out.position + size * count;
    // Grows but never shrinks, so going back to overwrite a few bytes keeps what follows them.
    if (out.bytes.size() < end) out.bytes.resize(end);
    std::memcpy(out.bytes.data() + out.position, data, size * count);
    out.position = end;
    return count;
  }
  static int Close(SDL_RWops* ops) {
    // Frees just the handle; the bytes belong to the `Output` and outlive it.
    SDL_FreeRW(ops);
    return 0;
  }
};

}  // namespace

Texture::Texture(int width, int height) : width(width), height(height), id(nextId++) {
  if (width < 1 || height < 1) throw ArgumentError("A texture needs a width and a height");
  // The new pixels are all zero, which means fully transparent.
  pixels.resize(ByteCount(width, height));
}

Texture::Texture(int width, int height, std::function<std::vector<uint8_t>()> load)
    : width(width), height(height), id(nextId++), load(std::move(load)) {
  if (width < 1 || height < 1) throw ArgumentError("A texture needs a width and a height");
}

std::shared_ptr<Texture> Texture::Decode(std::span<const uint8_t> bytes, std::string_view name) {
  Surface surface = DecodeSurface(bytes);
  if (!surface || surface->w < 1 || surface->h < 1) {
    Log::Error("The picture " + std::string(name) + " is broken: it is neither a readable PNG nor JPEG, or too large");
    return {};
  }
  auto texture = std::make_shared<Texture>(surface->w, surface->h);
  // SDL stores the top row first, so the rows are turned over: with a height of 3, row 0 comes
  // from row 2. Rows of a surface may be padded, hence `pitch`.
  for (int y = 0; y < surface->h; y++)
    Premultiply(static_cast<const uint8_t*>(surface->pixels) + static_cast<ptrdiff_t>(surface->h - 1 - y) * surface->pitch,
                texture->pixels.data() + ByteCount(surface->w, y), surface->w);
  return texture;
}

std::vector<uint8_t> Texture::EncodePng() const {
  Surface surface(SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32));
  if (!surface) throw std::runtime_error("No memory for a picture");
  const uint8_t* from = Pixels();
  for (int y = 0; y < height; y++)
    Unmultiply(from + ByteCount(width, y), static_cast<uint8_t*>(surface->pixels) + static_cast<ptrdiff_t>(height - 1 - y) * surface->pitch,
               width);
  Output output;
  SDL_RWops* ops = SDL_AllocRW();
  ops->type = SDL_RWOPS_UNKNOWN;
  ops->hidden.unknown.data1 = &output;
  ops->size = Output::Size, ops->seek = Output::Seek, ops->read = Output::Read, ops->write = Output::Write, ops->close = Output::Close;
  // The 1 makes the encoder close `ops`, which frees it through `Output::Close`.
  if (IMG_SavePNG_RW(surface.get(), ops, 1) != 0)
    throw std::runtime_error(std::string("A picture could not be encoded: ") + IMG_GetError());
  return std::move(output.bytes);
}

const std::shared_ptr<Texture>& Texture::White() {
  static const std::shared_ptr<Texture> white = [] {
    auto texture = std::make_shared<Texture>(1, 1);
    std::memset(texture->Edit(), 255, 4);
    texture->hasLevels = false;
    return texture;
  }();
  return white;
}

const std::shared_ptr<Texture>& Texture::Missing() {
  static const std::shared_ptr<Texture> missing = [] {
    constexpr int size = 64, stripe = 16;
    auto texture = std::make_shared<Texture>(size, size);
    uint8_t* pixel = texture->Edit();
    for (int y = 0; y < size; y++)
      for (int x = 0; x < size; x++, pixel += 4) {
        // Diagonal stripes that repeat every 32 pixels; as 64 is a multiple of that, copies laid
        // side by side join without a seam.
        const bool light = (x + y) / stripe % 2 == 0;
        const uint8_t color[4] = {255, static_cast<uint8_t>(light ? 214 : 64), static_cast<uint8_t>(light ? 236 : 160), 255};
        std::memcpy(pixel, color, 4);
      }
    texture->wrap = Wrap::Repeat;
    return texture;
  }();
  return missing;
}

void Texture::Load() const {
  if (!load || !pixels.empty()) return;
  pixels = load();
  if (pixels.size() != ByteCount(width, height)) throw DataError("A texture's loader returned a picture of another size");
}

// The lock covers the loading, not the use of the result: the pointer is valid until `Unload`
// frees the pixels.
const uint8_t* Texture::Pixels() const {
  std::scoped_lock lock(mutex);
  Load();
  return pixels.data();
}

void Texture::Unload() const {
  std::scoped_lock lock(mutex);
  // Without a loader the pixels could not be brought back, so they stay.
  if (!load) return;
  // Assigning an empty vector gives the memory back, whereas `clear` would keep it reserved.
  pixels = std::vector<uint8_t>();
  levels.clear();
}

uint8_t* Texture::Edit() {
  std::scoped_lock lock(mutex);
  // Loads first, because the caller may change just some of the pixels.
  Load();
  load = nullptr;
  // The levels are dropped now, not when the caller writes. Changes made after a later `Reduced`
  // need another call of `Edit`.
  levels.clear();
  version++;
  return pixels.data();
}

Color Texture::PixelAt(int x, int y) const {
  if (x < 0 || y < 0 || x >= width || y >= height) throw OutOfRangeError("There is no such pixel");
  uint8_t color[4];
  Unmultiply(Pixels() + ByteCount(width, y) + static_cast<size_t>(x) * 4, color, 1);
  return {static_cast<float>(color[0]) / 255, static_cast<float>(color[1]) / 255, static_cast<float>(color[2]) / 255,
          static_cast<float>(color[3]) / 255};
}

// `level` goes from 1, which is half the size, to `MaxLevel`. Missing levels are built in order,
// each from the one before: level 3 of a 64 pixel wide texture passes 32 and 16 to reach 8. The
// reference holds until `Edit` or `Unload` clears the levels.
const Texture::Level& Texture::Reduced(int level) const {
  std::scoped_lock lock(mutex);
  Load();
  levels.reserve(MaxLevel);  // adding a level must not move those that callers refer to
  while (static_cast<int>(levels.size()) < level) {
    const bool first = levels.empty();
    levels.push_back(Halve(first ? width : levels.back().width, first ? height : levels.back().height,
                           first ? pixels.data() : levels.back().pixels.data()));
  }
  return levels[static_cast<size_t>(level) - 1];
}

}  // namespace ludo
