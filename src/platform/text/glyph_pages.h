#pragma once

#include <cstdint>
#include <memory>
#include <unordered_map>
#include <vector>

#include "platform/draw/draw_list.h"
#include "platform/text/font.h"

namespace ludo {

// Keeps the letters that were drawn lately as pictures on a few texture pages, shared by all texts. When the pages are full, the one that
// went unused for longest is cleared and gets a new stamp. By this stamp, texts notice that they have to ask for their letters again. For
// the main thread.
class GlyphPages {
 public:
  static constexpr int ShiftSteps = 4;  // letters are drawn at quarters of a pixel

  struct Picture {
    size_t page = 0;
    uint32_t stamp = 0;
    Rect pixels;               // on the page; empty for a space
    int left = 0, bottom = 0;  // from the pen
  };

  static GlyphPages& Instance();

  // The picture of a glyph: `size` and `outline` in eighths of a pixel, `shift` in steps.
  const Picture& Get(const Font& font, uint32_t glyph, int size, int shift, int outline, uint64_t frame);
  // Whether the page still has this stamp, and so the same letters. If so, it isn't cleared during this frame.
  bool Keep(size_t page, uint32_t stamp, uint64_t frame);
  const Texture& TextureOf(size_t page) const { return *pages[page].texture; }

 private:
  struct Page {
    std::shared_ptr<Texture> texture;
    uint32_t stamp = 1;
    uint64_t usedIn = 0;
    int x = 1, y = 1, rowHeight = 0;  // where the next letter goes
  };
  static constexpr int Side = 1024;
  static constexpr size_t Usual = 6;  // number of pages; there are more only if one frame needs them

  bool Place(Page& page, int width, int height, Rect& place) const;
  size_t MakeRoom(int width, int height, Rect& place, uint64_t frame);

  std::vector<Page> pages;
  size_t current = 0;
  std::unordered_map<uint64_t, Picture> pictures;
};

}  // namespace ludo
