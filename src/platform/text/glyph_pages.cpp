/*
 * Caches rasterised glyphs in shared textures. Get looks a glyph up by a packed key; on a miss it
 * rasterises it, lets MakeRoom pick a page and copies the coverage there. Get and Keep mark pages
 * with the frame number, by which MakeRoom decides what it may clear, so frame numbers must never
 * go down.
 */
#include "platform/text/glyph_pages.h"

#include <algorithm>
#include <cstring>

namespace ludo {

GlyphPages& GlyphPages::Instance() {
  static GlyphPages instance;
  return instance;
}

// A stale stamp leaves `usedIn` alone, so a text with outdated letters doesn't hold the page back
// from being cleared.
bool GlyphPages::Keep(size_t page, uint32_t stamp, uint64_t frame) {
  if (page >= pages.size() || pages[page].stamp != stamp) return false;
  pages[page].usedIn = frame;
  return true;
}

bool GlyphPages::Place(Page& page, int width, int height, Rect& place) const {
  // One pixel stays free around each picture. At x = 1000, a width of 30 gives 1031 > 1024, so a
  // new row starts below the tallest picture of this one.
  if (page.x + width + 1 > Side) page.x = 1, page.y += page.rowHeight + 1, page.rowHeight = 0;
  if (page.y + height + 1 > Side) return false;
  place = {static_cast<float>(page.x), static_cast<float>(page.y), static_cast<float>(width), static_cast<float>(height)};
  page.x += width + 1;
  page.rowHeight = std::max(page.rowHeight, height);
  return true;
}

size_t GlyphPages::MakeRoom(int width, int height, Rect& place, uint64_t frame) {
  if (current < pages.size() && Place(pages[current], width, height, place)) return current;
  // Without pages this is the end iterator, so the size test below has to come before
  // `oldest->usedIn`.
  auto oldest = std::min_element(pages.begin(), pages.end(), [](const Page& a, const Page& b) { return a.usedIn < b.usedIn; });
  // The draw list of the frame before may not be on the screen yet, so its pages must not be cleared.
  if (pages.size() < Usual || oldest->usedIn + 1 >= frame) {
    pages.emplace_back();
    pages.back().texture = std::make_shared<Texture>(Side, Side);
    pages.back().texture->hasLevels = false;
    current = pages.size() - 1;
  } else {
    current = static_cast<size_t>(oldest - pages.begin());
    // These entries must go together with the pixels, or Get would return places that now hold
    // other letters.
    std::erase_if(pictures, [&](const auto& item) { return item.second.page == current; });
    std::memset(oldest->texture->Edit(), 0, static_cast<size_t>(Side) * Side * 4);
    oldest->stamp++, oldest->x = oldest->y = 1, oldest->rowHeight = 0;
  }
  // This can't fail: the page is empty here, and Get only asks for sizes that leave a pixel free
  // on both sides.
  Place(pages[current], width, height, place);
  return current;
}

// The reference holds until a later call clears its page and erases the entry, so use it before
// asking for the next glyph.
const GlyphPages::Picture& GlyphPages::Get(const Font& font, uint32_t glyph, int size, int shift, int outline, uint64_t frame) {
  const uint64_t key = static_cast<uint64_t>(font.Number()) << 56 | static_cast<uint64_t>(glyph & 0xFFFFFF) << 32 |
                       static_cast<uint64_t>(size & 0x3FFF) << 18 | static_cast<uint64_t>(shift & 3) << 16 |
                       static_cast<uint64_t>(outline & 0xFFFF);
  if (auto found = pictures.find(key); found != pictures.end()) {
    // An empty picture has page 0 without lying on it, and there may be no page at all yet.
    if (found->second.pixels.width > 0) pages[found->second.page].usedIn = frame;
    return found->second;
  }
  const Font::Bitmap bitmap =
      font.Rasterise(glyph, static_cast<float>(size) / 8, static_cast<float>(shift) / ShiftSteps, static_cast<float>(outline) / 8);
  Picture picture{0, 0, {}, bitmap.left, bitmap.bottom};
  // Empty or oversized glyphs are stored without pixels, so they aren't rasterised again at each
  // request.
  if (bitmap.width > 0 && bitmap.height > 0 && bitmap.width + 2 <= Side && bitmap.height + 2 <= Side) {
    picture.page = MakeRoom(bitmap.width, bitmap.height, picture.pixels, frame);
    // Taken only after MakeRoom, which may grow `pages` and move its elements.
    Page& page = pages[picture.page];
    picture.stamp = page.stamp, page.usedIn = frame;
    uint8_t* pixels = page.texture->Edit();
    const auto x = static_cast<size_t>(picture.pixels.x), y = static_cast<size_t>(picture.pixels.y);
    const auto width = static_cast<size_t>(bitmap.width);
    for (size_t row = 0; row < static_cast<size_t>(bitmap.height); row++)
      for (size_t column = 0; column < width; column++)
        std::memset(pixels + ((y + row) * Side + x + column) * 4, bitmap.coverage[row * width + column], 4);
  }
  return pictures[key] = picture;
}

}  // namespace ludo
