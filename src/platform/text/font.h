#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace ludo {

// One typeface file, measured in parts of its size, so that a layout is the same on every screen. Fonts never change, and stay loaded when
// the app restarts within its process. For the main thread.
class Font {
 public:
  // A packaged font by file name ("Lemonada-Bold"). A missing or broken file gives one log line and a font that still works.
  static const Font& Get(std::string_view name);
  // For headings, buttons and Arabic.
  static const Font& Heading();
  // For running text, and for letters that another font lacks.
  static const Font& Running();

  ~Font();
  Font(const Font&) = delete;
  Font& operator=(const Font&) = delete;

  const std::string& Name() const { return name; }
  // Whether the font can show this character.
  bool Has(char32_t character) const;
  // Heights above and below the baseline that one line takes, for size 1.
  float Ascent() const { return ascent; }
  float Descent() const { return descent; }

  // One drawn letter, or part of one, in its place within a run; lengths for size 1.
  struct Placed {
    uint32_t glyph = 0;
    uint32_t cluster = 0;  // the character (an index into the run's paragraph) that it belongs to
    float x = 0, y = 0;    // offset from the pen
    float advance = 0;
  };
  // Shapes characters `first` to `first + count` of a paragraph, which all run in one direction, and adds the glyphs to `out` from left to
  // right.
  void Shape(std::u32string_view paragraph, size_t first, size_t count, bool rightToLeft, std::vector<Placed>& out) const;

  // The coverage of one glyph: rows from the bottom up, one byte a pixel.
  struct Bitmap {
    int left = 0, bottom = 0;  // where the lower left pixel lies, seen from the pen
    int width = 0, height = 0;
    std::vector<uint8_t> coverage;
  };
  // Draws a glyph `pixels` large, moved right by `shift` (0..1 pixel) and grown by `outline` pixels all around.
  Bitmap Rasterise(uint32_t glyph, float pixels, float shift, float outline) const;
  // A small number that tells this font from all others.
  uint8_t Number() const { return number; }

 private:
  struct Face;
  Font(std::string name, uint8_t number);

  std::string name;
  uint8_t number;
  std::shared_ptr<const Face> face;  // none when not even the font for running text can be read
  float ascent = 0, descent = 0;
};

}  // namespace ludo
