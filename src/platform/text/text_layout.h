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
  bool balance = false;   // give the lines of a centred text about the same length, so that no single word is left for the last one
  bool truncate = false;  // leave out lines that don't fit in the height
  // Obey <color=#RRGGBB>, <color=#RRGGBBAA> and </color>. Off for texts that other players typed.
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
    uint32_t byte = 0;    // index into the text as given
    int color = -1;       // index into `colors`, or none
    uint8_t level = 0;    // reading direction: even from left to right, odd from right to left
    bool arabic = false;  // shaped apart from other scripts
    const Font* font = nullptr;
    float advance = 0;          // for size 1
    float left = 0, width = 0;  // where it stands in its line, in units from the box
  };
  struct Glyph {
    const Font* font;
    uint32_t id;
    int color;
    Vec2 pen;  // units, inside the box
  };
  struct Line {
    size_t begin = 0, end = 0;  // characters; `end` counts the spaces and the break after the last word
    size_t textEnd = 0;         // where the last word ends
    float width = 0;            // up to `textEnd`, for size 1
    float baseline = 0;
  };
  struct Run {  // characters of one line that are shaped in one go
    size_t begin, end;
  };
  struct PageRun {  // glyph pictures on one page, in one colour
    size_t page;
    uint32_t stamp;
    size_t begin, end;
    int color;
  };

  void Parse();
  bool ParseTag(size_t& at, std::vector<int>& open);
  void ChooseFonts();
  void ChooseDirections();
  void Measure();
  float LineHeight(float size) const;
  bool Break(float limit, std::vector<Line>& out) const;
  void BreakParagraph(size_t begin, size_t end, float limit, std::vector<Line>& out, bool& wordsWhole) const;
  bool Fits(float size, std::vector<Line>& out) const;
  void LayOut();
  void BalanceLines();
  void SetLine(const Line& line);
  void Runs(size_t begin, size_t end, std::vector<Run>& out) const;
  void Prepare(const DrawList& list, const Affine& toScreen, Vec2 corner);
  void PreparePass(const DrawList& list, const Affine& toScreen, Vec2 corner, float outline, int color);
  const Line& LineOf(size_t character);
  size_t CharacterAt(size_t index) const;

  std::string text;
  TextStyle style;
  Vec2 box;
  bool parsed = false, laidOut = false;
  std::u32string codes;
  std::vector<Character> characters;
  std::vector<Color> colors;  // of the markup
  std::vector<Line> lines;
  std::vector<Glyph> glyphs;
  float fontSize = 0;

  // What was drawn last, in screen pixels, to be used again while nothing moves.
  bool prepared = false;
  Affine preparedFor;
  Vec2 preparedCorner;
  float wantedPixels = 0, glyphPixels = 0;
  std::vector<DrawList::Glyph> pictures;
  std::vector<PageRun> pageRuns;
};

}  // namespace ludo
