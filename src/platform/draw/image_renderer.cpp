/*
 * Draws a list into an image in memory, on several threads. `Render` finishes the list, unloads
 * textures that have not been shown for a while, and gives the workers two rounds: the first
 * fetches the pixels of each batch, the second draws the image in strips of rows. `Run` returns
 * only when a round is done, so the second can rely on the pictures of the first. A strip belongs
 * to one thread, which goes through the batches in order, so pixels need no locks and later
 * pictures cover earlier ones. `Triangle` finds the pixels of each row and blends them with
 * premultiplied colours.
 */
#include <algorithm>
#include <array>
#include <atomic>
#include <bit>
#include <cmath>
#include <condition_variable>
#include <cstring>
#include <functional>
#include <mutex>
#include <thread>

#include "platform/draw/renderer.h"

namespace ludo {

// Threads that share out numbered pieces of work. They start with the first frame, so that an unused renderer costs nothing.
class ImageRenderer::Workers {
 public:
  Workers() {
    const unsigned count = std::clamp(std::thread::hardware_concurrency(), 1U, 8U);
    // Counts from 1 because the thread that calls `Run` works too: with 8 there are 7 more. If the
    // number of processors is unknown it is reported as 0, and the caller works alone.
    for (unsigned i = 1; i < count; i++) threads.emplace_back([this](const std::stop_token& stop) { Work(stop); });
  }
  ~Workers() {
    // All threads are asked to stop before the first is joined, so that they end side by side.
    for (std::jthread& thread : threads) thread.request_stop();
    wake.notify_all();
  }

  // Calls `piece` with 0 to `count` - 1, on all threads, and returns when all are done.
  void Run(int count, const std::function<void(int)>& piece) {
    {
      std::scoped_lock lock(mutex);
      // `busy` counts threads, not pieces: every thread reports back in every round, even if no
      // piece was left for it. So nobody still uses `piece` or `next` when `Run` returns and the
      // next round resets them.
      work = &piece, total = count, next = 0, busy = static_cast<int>(threads.size()), round++;
    }
    wake.notify_all();
    TakePieces(piece, count);
    std::unique_lock lock(mutex);
    done.wait(lock, [this] { return busy == 0; });
  }

 private:
  void TakePieces(const std::function<void(int)>& piece, int count) {
    // The atomic increment gives each number to one thread only. Numbers from `count` on are
    // thrown away.
    for (int i = next++; i < count; i = next++) piece(i);
  }
  void Work(const std::stop_token& stop) {
    uint64_t seen = 0;
    while (true) {
      const std::function<void(int)>* piece = nullptr;
      int count = 0;
      {
        std::unique_lock lock(mutex);
        // Comparing rounds lets a thread sleep on after a false wake-up and join each round just
        // once. The wait gives false when a stop is requested and no new round has begun.
        if (!wake.wait(lock, stop, [&] { return round != seen; })) return;
        seen = round, piece = work, count = total;
      }
      TakePieces(*piece, count);
      std::scoped_lock lock(mutex);
      if (--busy == 0) done.notify_one();
    }
  }

  std::mutex mutex;
  // This kind of condition variable is needed because its `wait` takes a stop token.
  std::condition_variable_any wake;
  std::condition_variable done;
  const std::function<void(int)>* work = nullptr;
  // Atomic because pieces are taken without the lock. The other values of a round are read and
  // written under `mutex`.
  std::atomic<int> next{0};
  int total = 0, busy = 0;
  uint64_t round = 0;
  std::vector<std::jthread> threads;  // the last member, so that the threads stop before the other members are destroyed
};

namespace {

using Vertex = DrawList::Vertex;

// Two colour channels of a pixel are worked on at once, each in half of a 32-bit number.
constexpr uint32_t Pair = 0x00FF00FF, Half = 0x00800080;

// The colour between `a` (step 0) and `b` (step 256).
uint32_t Mix(uint32_t a, uint32_t b, uint32_t step) {
  const uint32_t rest = 256 - step;
  // Each product sum is at most 255 * 256 + 128 = 65408, which fits in 16 bits, so the lower
  // channel never spills into the upper one. `Half` rounds: 0 and 255 at step 128 give 128.
  const uint32_t low = ((a & Pair) * rest + (b & Pair) * step + Half) >> 8 & Pair;
  const uint32_t high = ((a >> 8 & Pair) * rest + (b >> 8 & Pair) * step + Half) & ~Pair;
  return low | high;
}

// Each channel times share / 255, rounded.
uint32_t Scale(uint32_t color, uint32_t share) {
  uint32_t low = (color & Pair) * share + Half, high = (color >> 8 & Pair) * share + Half;
  // Adding the upper byte before the shift turns a division by 256 into one by 255. For 200 and a
  // share of 128: 25728 + 100 = 25828, and shifted 100, as 100.39 rounds to.
  low = (low + (low >> 8 & Pair)) >> 8 & Pair;
  high = (high + (high >> 8 & Pair)) & ~Pair;
  return low | high;
}

// Adds two channels at once and stops each at 255. 200 + 100 = 300 sets the bit above the channel;
// `over` turns it into 255, which fills the channel.
uint32_t AddPair(uint32_t a, uint32_t b) {
  const uint32_t sum = a + b, over = sum >> 8 & 0x00010001;
  return (sum | ((over << 8) - over)) & Pair;
}

// Source plus what its opacity leaves of the target. A source with opacity 0 leaves the target
// whole and only adds light, which is where sums can pass 255.
uint32_t Over(uint32_t source, uint32_t target) {
  const uint32_t below = Scale(target, 255 - (source >> 24));
  return AddPair(source & Pair, below & Pair) | AddPair(source >> 8 & Pair, below >> 8 & Pair) << 8;
}

uint32_t Tint(uint32_t color, const std::array<uint32_t, 4>& tint) {
  uint32_t result = 0;
  for (unsigned i = 0; i < 4; i++) {
    const uint32_t part = (color >> 8 * i & 255) * tint[i] + 128;
    result |= (part + (part >> 8)) >> 8 << 8 * i;
  }
  return result;
}

// The pixels from which a triangle is drawn.
struct Picture {
  const uint32_t* pixels = nullptr;
  int width = 0, height = 0;

  // The colour at a point. The coordinates are in 256ths of a pixel, counted from the middle of the first pixel.
  uint32_t At(int x, int y) const {
    // The lowest eight bits also fit negative coordinates, since the shift rounds down: -64 is
    // pixel -1 with step 192. Both neighbours are then clamped to pixel 0, so the edge colour
    // continues outwards.
    const uint32_t stepX = static_cast<uint32_t>(x) & 255, stepY = static_cast<uint32_t>(y) & 255;
    const int left = std::clamp(x >> 8, 0, width - 1), right = std::clamp((x >> 8) + 1, 0, width - 1);
    const uint32_t* lower = pixels + static_cast<ptrdiff_t>(std::clamp(y >> 8, 0, height - 1)) * width;
    if ((stepX | stepY) == 0) return lower[left];
    const uint32_t* upper = pixels + static_cast<ptrdiff_t>(std::clamp((y >> 8) + 1, 0, height - 1)) * width;
    return Mix(Mix(lower[left], lower[right], stepX), Mix(upper[left], upper[right], stepX), stepY);
  }
};

// A value that changes evenly over a triangle.
struct Slope {
  float atOrigin = 0, perX = 0, perY = 0;
  float At(float x, float y) const { return atOrigin + perX * x + perY * y; }
};

// The rows from `firstRow` up to but not including `endRow` may be written. `pixels` is the start
// of the whole image, not of the strip.
struct Target {
  uint32_t* pixels;
  int width, firstRow, endRow;
};

// Where the edge from `a` to `b` meets a row. Both triangles at an edge get the same answer, so that no pixel between them is left out
// or drawn twice.
float Crossing(const Vertex* a, const Vertex* b, float y) {
  // Sorting the ends makes both triangles do the same arithmetic, and so round alike, whichever
  // way round they name the edge.
  if (a->position.y > b->position.y || (a->position.y == b->position.y && a->position.x > b->position.x)) std::swap(a, b);
  return a->position.x + (y - a->position.y) / (b->position.y - a->position.y) * (b->position.x - a->position.x);
}

// Refers to its corners and picture without copying them, so they must outlive it. `Draw` may be
// called for any strip and writes only the rows of its target.
class Triangle {
 public:
  Triangle(const Vertex& a, const Vertex& b, const Vertex& c, const Picture& picture) : corners{&a, &b, &c}, picture(picture) {
    std::sort(corners.begin(), corners.end(), [](const Vertex* p, const Vertex* q) { return p->position.y < q->position.y; });
    plain = std::memcmp(a.color, b.color, 4) == 0 && std::memcmp(a.color, c.color, 4) == 0;
    for (unsigned i = 0; i < 4; i++) tint[i] = a.color[i];
    white = plain && tint == std::array<uint32_t, 4>{255, 255, 255, 255};
  }

  void Draw(const Target& target) {
    const Vec2 lowest = corners[0]->position, middle = corners[1]->position, highest = corners[2]->position;
    // A row counts if its middle lies in the triangle. From 1.2 to 3.5 these are rows 1 and 2; row
    // 3, whose middle lies exactly on 3.5, is left to the triangle above. Columns follow the same
    // rule.
    const int first = std::max(target.firstRow, static_cast<int>(std::ceil(lowest.y - 0.5F)));
    const int end = std::min(target.endRow, static_cast<int>(std::ceil(highest.y - 0.5F)));
    if (first >= end || !Prepare()) return;
    for (int row = first; row < end; row++) {
      const float y = static_cast<float>(row) + 0.5F;
      float left = Crossing(corners[0], corners[2], y);
      // The row's middle lies between the ends of the chosen edge, so that edge is not horizontal
      // and `Crossing` doesn't divide by zero.
      float right = y < middle.y ? Crossing(corners[0], corners[1], y) : Crossing(corners[1], corners[2], y);
      if (left > right) std::swap(left, right);
      const int from = std::max(0, static_cast<int>(std::ceil(left - 0.5F)));
      const int to = std::min(target.width, static_cast<int>(std::ceil(right - 0.5F)));
      if (from < to) Row(target.pixels + static_cast<ptrdiff_t>(row) * target.width, from, to, y);
    }
  }

 private:
  bool Prepare() {
    const Vec2 a = corners[0]->position, ab = corners[1]->position - a, ac = corners[2]->position - a;
    const float area = ab.x * ac.y - ab.y * ac.x;
    // A triangle without area has no slopes; computing them would divide by zero.
    if (std::abs(area) < 1e-9F) return false;
    auto slope = [&](float atA, float atB, float atC) {
      const float toB = atB - atA, toC = atC - atA;
      // Solves for the two steps that lead from the value at `a` to those at the other corners.
      // With `ab` (4, 0), `ac` (0, 2) and differences of 8 and 6, the area is 8, `perX` is 2 and
      // `perY` is 3.
      Slope s{0, (toB * ac.y - toC * ab.y) / area, (toC * ab.x - toB * ac.x) / area};
      s.atOrigin = atA - s.perX * a.x - s.perY * a.y;
      return s;
    };
    const auto width = static_cast<float>(picture.width), height = static_cast<float>(picture.height);
    u = slope(corners[0]->uv.x * width, corners[1]->uv.x * width, corners[2]->uv.x * width);
    v = slope(corners[0]->uv.y * height, corners[1]->uv.y * height, corners[2]->uv.y * height);
    if (!plain)
      for (size_t i = 0; i < 4; i++) color[i] = slope(corners[0]->color[i], corners[1]->color[i], corners[2]->color[i]);
    return true;
  }

  void Row(uint32_t* row, int from, int to, float y) const {
    const float x = static_cast<float>(from) + 0.5F;
    if (plain && picture.width == 1 && picture.height == 1) return Fill(row, from, to);
    // Texture points are counted in 2^-24 parts of a pixel, so that rounding errors don't add up over a row.
    constexpr double one = 1 << 24;
    // Half a pixel is taken off because `At` counts from the middle of the first pixel. `At` wants
    // 256ths, which is 16 bits less; adding 1 << 15 makes that shift round to the nearest. A point
    // at 2.5 becomes 512: pixel 2, step 0.
    auto atU = static_cast<int64_t>((u.At(x, y) - 0.5F) * one) + (1 << 15),
         atV = static_cast<int64_t>((v.At(x, y) - 0.5F) * one) + (1 << 15);
    const auto stepU = static_cast<int64_t>(u.perX * one), stepV = static_cast<int64_t>(v.perX * one);
    for (int i = from; i < to; i++, atU += stepU, atV += stepV) {
      uint32_t source = picture.At(static_cast<int>(atU >> 16), static_cast<int>(atV >> 16));
      // All four channels are 0, so the pixel neither covers nor adds anything.
      if (source == 0) continue;
      if (!plain)
        source = Tint(source, ColorAt(static_cast<float>(i) + 0.5F, y));
      else if (!white)
        source = Tint(source, tint);
      row[i] = source >> 24 == 255 ? source : Over(source, row[i]);
    }
  }

  void Fill(uint32_t* row, int from, int to) const {
    const uint32_t source = Tint(picture.pixels[0], tint);
    for (int i = from; i < to; i++) row[i] = Over(source, row[i]);
  }

  std::array<uint32_t, 4> ColorAt(float x, float y) const {
    std::array<uint32_t, 4> at{};
    // Rounding can carry a value slightly past the corners' colours, and a negative one must not
    // be converted to an unsigned number.
    for (size_t i = 0; i < 4; i++) at[i] = static_cast<uint32_t>(std::clamp(color[i].At(x, y) + 0.5F, 0.0F, 255.0F));
    return at;
  }

  std::array<const Vertex*, 3> corners;
  const Picture& picture;
  bool plain = true, white = true;
  std::array<uint32_t, 4> tint{};
  Slope u, v;
  std::array<Slope, 4> color;
};

uint32_t PackBackground(Color color) {
  uint32_t packed = 0;
  // The background is premultiplied like everything else, with red in the lowest byte.
  const float parts[4] = {color.r * color.a, color.g * color.a, color.b * color.a, color.a};
  for (unsigned i = 0; i < 4; i++) packed |= static_cast<uint32_t>(Clamp01(parts[i]) * 255 + 0.5F) << 8 * i;
  return packed;
}

}  // namespace

static_assert(std::endian::native == std::endian::little, "Pixels are read as numbers with red in the lowest byte");

// Constructor and destructor are defined here because `Workers` is a complete type only in this
// file.
ImageRenderer::ImageRenderer() = default;
ImageRenderer::~ImageRenderer() = default;

void ImageRenderer::UnloadUnseen(const DrawList& list) {
  frame++;
  // Weak pointers, so that this record doesn't keep textures alive. Needs the batches of a
  // finished list.
  for (const DrawList::Batch& batch : list.Batches()) shown[batch.texture->Id()] = {batch.texture->weak_from_this(), frame};
  std::erase_if(shown, [&](const auto& entry) {
    // A texture seen in this frame or recently stays. Otherwise the entry goes, and the texture is
    // unloaded if it still exists.
    if (entry.second.frame + KeptFrames > frame) return false;
    if (const TexturePtr texture = entry.second.texture.lock()) texture->Unload();
    return true;
  });
}

void ImageRenderer::Render(DrawList& list, Color background) {
  list.Finish();
  UnloadUnseen(list);
  if (!workers) workers = std::make_unique<Workers>();
  if (!image || image->Width() != list.Width() || image->Height() != list.Height())
    image = std::make_shared<Texture>(list.Width(), list.Height());

  // First every picture is loaded and reduced, several at a time, then the image is drawn in strips.
  const std::vector<DrawList::Batch>& batches = list.Batches();
  std::vector<Picture> pictures(batches.size());
  // Each piece writes only its own entry of `pictures`, which has its full size beforehand, so no
  // lock is needed.
  workers->Run(static_cast<int>(batches.size()), [&](int i) {
    const DrawList::Batch& batch = batches[static_cast<size_t>(i)];
    Picture& picture = pictures[static_cast<size_t>(i)];
    if (batch.level == 0) {
      picture = {reinterpret_cast<const uint32_t*>(batch.texture->Pixels()), batch.texture->Width(), batch.texture->Height()};
    } else {
      const Texture::Level& level = batch.texture->Reduced(batch.level);
      picture = {reinterpret_cast<const uint32_t*>(level.pixels.data()), level.width, level.height};
    }
  });

  constexpr int strip = 32;
  auto* pixels = reinterpret_cast<uint32_t*>(image->Edit());
  const uint32_t ground = PackBackground(background);
  const Vertex* vertices = list.Vertices().data();
  const uint32_t* indices = list.Indices().data();
  // The division rounds up: 100 rows make 4 strips, the last with 4 rows.
  workers->Run((list.Height() + strip - 1) / strip, [&](int piece) {
    const Target target{pixels, list.Width(), piece * strip, std::min(list.Height(), (piece + 1) * strip)};
    std::fill(pixels + static_cast<ptrdiff_t>(target.firstRow) * target.width,
              pixels + static_cast<ptrdiff_t>(target.endRow) * target.width, ground);
    const auto low = static_cast<float>(target.firstRow), high = static_cast<float>(target.endRow);
    for (size_t i = 0; i < batches.size(); i++)
      for (const uint32_t *at = indices + batches[i].first, *end = at + batches[i].count; at < end; at += 3) {
        const Vertex &a = vertices[at[0]], &b = vertices[at[1]], &c = vertices[at[2]];
        // A quick test that spares most strips a triangle's setup. A triangle that spans several
        // strips is drawn in each, and `Draw` limits it to the strip's rows.
        const bool below = a.position.y < low && b.position.y < low && c.position.y < low;
        const bool above = a.position.y > high && b.position.y > high && c.position.y > high;
        if (!below && !above) Triangle(a, b, c, pictures[i]).Draw(target);
      }
  });
}

}  // namespace ludo
