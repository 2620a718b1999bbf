/*
 * Loads fonts and turns text into pictures of letters in two steps. `Shape` has HarfBuzz choose
 * and place the glyphs of a piece of text, measured for size 1, and `Rasterise` has FreeType draw
 * one such glyph at a given size. Both work on the same `Face`, which several fonts share when
 * their own files are unusable. The FreeType library, the map of fonts and the shaping buffer are
 * shared without a lock, so calls must not overlap.
 */
#include "platform/text/font.h"

#include <ft2build.h>
#include <hb.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>
#include <utility>

#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H
#include FT_TRUETYPE_TABLES_H

#include "platform/base/log.h"
#include "platform/storage/resources.h"

namespace ludo {

namespace {

// The height of a line for size 1: room for capitals with tone marks above and for dots below.
constexpr float lineHeight = 1.34F;

// Made at the first use and never released, since faces need it for as long as they exist.
FT_Library Library() {
  static const FT_Library library = [] {
    FT_Library made = nullptr;
    FT_Init_FreeType(&made);
    return made;
  }();
  return library;
}

// FreeType measures in 64ths of a pixel: 1.5 becomes 96.
int ToFixed(float value) { return static_cast<int>(std::lround(value * 64)); }

// Joins two coverages: where either covers a pixel, the result does.
void Join(Font::Bitmap& into, const FT_BitmapGlyph glyph) {
  const FT_Bitmap& from = glyph->bitmap;
  // `top` counts upwards from the baseline to the upper edge. With a top of 10 and a height of 12,
  // the bottom is -2: the letter reaches two pixels below the baseline.
  const int width = static_cast<int>(from.width), height = static_cast<int>(from.rows), bottom = glyph->top - height;
  for (int y = 0; y < height; y++) {
    // FreeType's rows start at the top, those of `into` at the bottom, so y = 0 reads the last
    // row. Rows can be padded, hence `pitch` instead of the width.
    const uint8_t* row = from.buffer + static_cast<ptrdiff_t>(height - 1 - y) * from.pitch;
    for (int x = 0; x < width; x++) {
      const int toX = glyph->left + x - into.left, toY = bottom + y - into.bottom;
      // Pixels that fall outside `into` are dropped; it never grows.
      if (toX < 0 || toY < 0 || toX >= into.width || toY >= into.height) continue;
      uint8_t& pixel = into.coverage[static_cast<size_t>(toY) * static_cast<size_t>(into.width) + static_cast<size_t>(toX)];
      // The larger value, not the sum, which could exceed 255 where both cover a pixel.
      pixel = std::max(pixel, row[x]);
    }
  }
}

// What stands for a letter when there is no font at all.
Font::Bitmap Box(float pixels) {
  // At least 3 pixels each way, so that the frame has a hollow middle even at tiny sizes.
  Font::Bitmap box{1, 0, std::max(3, static_cast<int>(pixels * 0.5F)), std::max(3, static_cast<int>(pixels * 0.7F)), {}};
  for (int y = 0; y < box.height; y++)
    for (int x = 0; x < box.width; x++) box.coverage.push_back(x == 0 || y == 0 || x == box.width - 1 || y == box.height - 1 ? 255 : 0);
  return box;
}

}  // namespace

// One font file, opened for both libraries. Fonts hold it by shared pointer, and the last one to
// go closes it.
struct Font::Face {
  // Both libraries read from these bytes without copying them, so they must neither change nor
  // move while `shapes` and `shaper` exist.
  std::vector<uint8_t> bytes;
  FT_Face shapes = nullptr;
  hb_font_t* shaper = nullptr;
  float unitsPerEm = 1000;
  // The height of capitals for size 1, used when the file doesn't tell.
  float capitals = 0.7F;

  static std::shared_ptr<const Face> Read(const std::string& name) {
    std::optional<std::vector<uint8_t>> bytes = Resources::Packaged().ReadBytes("fonts/" + name);
    auto face = std::make_shared<Face>();
    if (bytes) face->bytes = std::move(*bytes);
    // `bytes` still counts as filled after its content was moved away, so it goes on telling a
    // missing file from a broken one. On failure, the destructor of `face` closes whatever was
    // opened.
    if (!bytes || FT_New_Memory_Face(Library(), face->bytes.data(), static_cast<FT_Long>(face->bytes.size()), 0, &face->shapes) != 0 ||
        !FT_IS_SCALABLE(face->shapes)) {
      Log::Error("The font " + name + (bytes ? " is broken" : " is missing"));
      return {};
    }
    face->unitsPerEm = face->shapes->units_per_EM;
    const auto* table = static_cast<const TT_OS2*>(FT_Get_Sfnt_Table(face->shapes, FT_SFNT_OS2));
    // The table has a height of capitals only from version 2 on. For example, 1400 of 2000 units
    // per em give 0.7.
    if (table && table->version >= 2 && table->sCapHeight > 0) face->capitals = static_cast<float>(table->sCapHeight) / face->unitsPerEm;

    hb_blob_t* blob = hb_blob_create(reinterpret_cast<const char*>(face->bytes.data()), static_cast<unsigned>(face->bytes.size()),
                                     HB_MEMORY_MODE_READONLY, nullptr, nullptr);
    hb_face_t* shaped = hb_face_create(blob, 0);
    face->shaper = hb_font_create(shaped);
    // The shaper keeps its own reference to the face, and the face to the blob, so both can be let
    // go here.
    hb_face_destroy(shaped);
    hb_blob_destroy(blob);
    return face;
  }

  Face() = default;
  Face(const Face&) = delete;
  Face& operator=(const Face&) = delete;
  ~Face() {
    if (shaper) hb_font_destroy(shaper);
    if (shapes) FT_Done_Face(shapes);
  }
};

const Font& Font::Get(std::string_view name) {
  // Fonts are never removed, and each has its own allocation, so returned references stay valid
  // while the map grows.
  static std::map<std::string, std::unique_ptr<Font>, std::less<>> fonts;
  auto found = fonts.find(name);
  if (found == fonts.end()) {
    const auto number = static_cast<uint8_t>(fonts.size());
    found = fonts.emplace(std::string(name), std::unique_ptr<Font>(new Font(std::string(name), number))).first;
  }
  return *found->second;
}

const Font& Font::Heading() {
  static const Font& heading = Get("Lemonada-Bold");
  return heading;
}

const Font& Font::Running() {
  static const Font& running = Get("Andika-Bold");
  return running;
}

Font::Font(std::string fontName, uint8_t number) : name(std::move(fontName)), number(number), face(Face::Read(name)) {
  // A font without a usable file borrows the face of the running font. That font itself is
  // excepted, because `Running` would otherwise call itself while it is still being set up. If its
  // file fails too, `face` stays null and boxes are drawn.
  if (!face && name != "Andika-Bold") face = Running().face;
  // Capitals and digits stand in the middle of their line, whatever the file says about its heights: labels then sit in the middle of
  // their buttons, and lines keep their distance when a letter comes from another font.
  const float capitals = face ? face->capitals : 0.7F;
  // With capitals of 0.7, these are 1.02 and 0.32. That leaves 0.32 both above and below the
  // capitals, and the sum is always `lineHeight`.
  ascent = (lineHeight + capitals) / 2, descent = (lineHeight - capitals) / 2;
}

Font::~Font() = default;

// Glyph 0 stands for a missing character. A font with a borrowed face answers for that face.
bool Font::Has(char32_t character) const { return face && FT_Get_Char_Index(face->shapes, character) != 0; }

void Font::Shape(std::u32string_view paragraph, size_t first, size_t count, bool rightToLeft, std::vector<Placed>& out) const {
  if (!face) {
    for (size_t i = 0; i < count; i++) {
      // Glyphs go from left to right, so right-to-left text is added backwards: for `first` 5 and
      // `count` 3, the characters are 7, 6, 5.
      const size_t character = first + (rightToLeft ? count - 1 - i : i);
      out.push_back({0, static_cast<uint32_t>(character), 0, 0, 0.6F});
    }
    return;
  }
  static hb_buffer_t* const buffer = hb_buffer_create();
  hb_buffer_reset(buffer);
  // HarfBuzz gets the whole paragraph but shapes only the given part. The text around it decides
  // how letters at the edges join, as in Arabic, and clusters become positions in the paragraph.
  hb_buffer_add_utf32(buffer, reinterpret_cast<const uint32_t*>(paragraph.data()), static_cast<int>(paragraph.size()),
                      static_cast<unsigned>(first), static_cast<int>(count));
  hb_buffer_set_direction(buffer, rightToLeft ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
  // Fills in script and language from the text; the direction set before stays.
  hb_buffer_guess_segment_properties(buffer);
  hb_shape(face->shaper, buffer, nullptr, 0);

  unsigned length = 0;
  const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &length);
  const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, &length);
  // A new HarfBuzz font measures in the units of its file, so 600 of 1000 units per em become 0.6.
  auto part = [&](hb_position_t units) { return static_cast<float>(units) / face->unitsPerEm; };
  for (unsigned i = 0; i < length; i++)
    out.push_back(
        {infos[i].codepoint, infos[i].cluster, part(positions[i].x_offset), part(positions[i].y_offset), part(positions[i].x_advance)});
}

Font::Bitmap Font::Rasterise(uint32_t glyph, float pixels, float shift, float outline) const {
  if (!face) return Box(pixels);
  // The size is set anew at each call, since the face may last have been used for another. At 72
  // dots per inch, a point is a pixel.
  FT_Face shapes = face->shapes;
  Bitmap bitmap;
  FT_Glyph filled = nullptr;
  // Without hinting letters keep the widths they were measured with.
  if (FT_Set_Char_Size(shapes, 0, ToFixed(pixels), 72, 72) != 0 ||
      FT_Load_Glyph(shapes, glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0 || FT_Get_Glyph(shapes->glyph, &filled) != 0)
    return bitmap;

  FT_Glyph line = nullptr;
  // Stroking replaces the outline it is given, so it works on a copy and the filled letter
  // remains.
  if (outline > 0 && FT_Glyph_Copy(filled, &line) == 0) {
    FT_Stroker stroker = nullptr;
    FT_Stroker_New(Library(), &stroker);
    FT_Stroker_Set(stroker, ToFixed(outline), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    FT_Glyph_Stroke(&line, stroker, 1);
    FT_Stroker_Done(stroker);
  }
  // Moves the letter before it is drawn, so even a part of a pixel shows in the coverage: 0.25
  // becomes 16 of 64.
  FT_Vector origin{ToFixed(shift), 0};
  const bool drawn = FT_Glyph_To_Bitmap(&filled, FT_RENDER_MODE_NORMAL, &origin, 1) == 0;
  // When the line can't be drawn, the filled letter is still returned alone.
  const bool lined = line && FT_Glyph_To_Bitmap(&line, FT_RENDER_MODE_NORMAL, &origin, 1) == 0;
  if (drawn) {
    // The line lies on both sides of the edge, so it reaches around the filled letter everywhere.
    const auto* largest = reinterpret_cast<FT_BitmapGlyph>(lined ? line : filled);
    bitmap.left = largest->left, bitmap.bottom = largest->top - static_cast<int>(largest->bitmap.rows);
    bitmap.width = static_cast<int>(largest->bitmap.width), bitmap.height = static_cast<int>(largest->bitmap.rows);
    // Starts at zero everywhere, as `Join` only ever raises values.
    bitmap.coverage.resize(static_cast<size_t>(bitmap.width) * static_cast<size_t>(bitmap.height));
    Join(bitmap, reinterpret_cast<FT_BitmapGlyph>(filled));
    if (lined) Join(bitmap, reinterpret_cast<FT_BitmapGlyph>(line));
  }
  // `FT_Glyph_To_Bitmap` has freed the outlines it replaced, so one glyph each is left to free.
  FT_Done_Glyph(filled);
  if (line) FT_Done_Glyph(line);
  return bitmap;
}

}  // namespace ludo
