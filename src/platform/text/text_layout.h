#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/draw/draw_list.h"
#include "platform/text/font.h"

namespace ludo {

enum class TextAnchor : uint8_t {
  UpperLeft,
  UpperCenter,
  UpperRight,
  MiddleLeft,
  MiddleCenter,
  MiddleRight,
  LowerLeft,
  LowerCenter,
  LowerRight
};

struct TextStyle {
  const Font* font = nullptr;  // none: the font for running text
  float size = 40;
  bool bestFit = false;  // the largest size from minSize to maxSize at which the whole text fits
  float minSize = 28, maxSize = 40;
  TextAnchor anchor = TextAnchor::MiddleCenter;
  float lineSpacing = 1;
  bool wrap = true;       // break lines that are too long
  bool truncate = false;  // leave out lines that don't fit in the height
  // Obey <color=#RRGGBB>, <color=#RRGGBBAA> and </color>. Off for whatever strangers typed.
  bool markup = false;

  Color color;
  float outline = 0;  // width of the line around the letters, in units
  Color outlineColor = colors::Black;
  Vec2 shadow;  // where the shadow falls, in units; (0, 0) is no shadow
  Color shadowColor{0, 0, 0, 0.5F};

  friend bool operator==(const TextStyle&, const TextStyle&) = default;
};

// A text set into a box: shaped, put in reading order, broken into lines, fitted and placed. Owned by the widget that shows it. Setting
// the same text again costs nothing, drawing it unchanged next to nothing. Indices are bytes of the text as given.
class TextLayout {
 public:
  // Takes over text, style and box size (units). Lays out only what changed.
  void Set(std::string_view text, const TextStyle& style, Vec2 box);

  // The size that the text takes when lines may be `width` long at most; without a width, only the text's own breaks count.
  Vec2 PreferredSize(std::optional<float> width = {});
  // The font size in use, after best fit.
  float FontSize();
  // Where the text lies inside the box, whose lower left corner is (0, 0).
  Rect TextBounds();
  size_t LineCount();

  // Draws the text with the box's lower left corner at `corner`; `tint` multiplies all colours, outline and shadow included.
  void Draw(DrawList& list, const Affine& toScreen, Vec2 corner, Color tint = {});

  // --- for input fields ---

  // An upright line before the character at `index` (or after the last one): its lower end, and its height.
  struct Caret {
    Vec2 bottom;
    float height = 0;
  };
  Caret CaretAt(size_t index);
  // The caret index nearest to a point in the box.
  size_t IndexAt(Vec2 point);
  // Rectangles behind the characters from `begin` up to `end`.
  std::vector<Rect> SelectionBoxes(size_t begin, size_t end);

 private:
  struct Character {
    char32_t code = 0;
    uint32_t byte = 0;  // index into the text as given
    int color = -1;     // index into `markupColors`, or none
    uint8_t level = 0;  // even: left to right
    const Font* font = nullptr;
    float advance = 0;  // for size 1
  };
  struct Glyph {
    const Font* font = nullptr;
    uint32_t id = 0;
    int color = -1;
    Vec2 pen;  // units, inside the box
  };
  struct Line {
    size_t begin = 0, end = 0;  // characters
    float width = 0;            // for size 1
    float left = 0, baseline = 0;
    std::vector<float> edges;  // per character: its left edge, then its width, in units from the box
  };
  struct Image {  // a glyph in a texture page
    size_t page = 0;
    uint32_t stamp = 0;
    DrawList::Glyph quad;
  };

  void Parse();
  void Measure();
  float Break(float limit, std::vector<Line>& out) const;
  void LayOut();
  void Place(Line& line, float size);
  void Prepare(DrawList& list, const Affine& toScreen, Vec2 corner);

  std::string text;
  TextStyle style;
  Vec2 box;
  bool parsed = false, laidOut = false;
  float fontSize = 0;
  std::vector<Color> markupColors;
  std::u32string codes;
  std::vector<Character> characters;
  std::vector<bool> rightToLeft;  // per paragraph
  std::vector<Line> lines;
  std::vector<Glyph> glyphs;
};

}  // namespace ludo
