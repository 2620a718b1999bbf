#include "platform/text/text_layout.h"

#include <fribidi.h>

#include <algorithm>
#include <cmath>
#include <limits>

namespace ludo {

namespace {

constexpr char32_t lineBreak = U'\n';

bool IsArabic(char32_t c) {
  return (c >= 0x0600 && c <= 0x06FF) || (c >= 0x0750 && c <= 0x077F) || (c >= 0x08A0 && c <= 0x08FF) || (c >= 0xFB50 && c <= 0xFDFF) ||
         (c >= 0xFE70 && c <= 0xFEFC);
}
// Signs that sit on the letter before them: no caret goes between, and no line ends there.
bool IsMark(char32_t c) {
  return (c >= 0x0300 && c <= 0x036F) || (c >= 0x064B && c <= 0x065F) || c == 0x0670 || (c >= 0x1AB0 && c <= 0x1AFF) ||
         (c >= 0x1DC0 && c <= 0x1DFF) || c == 0x200D || (c >= 0x20D0 && c <= 0x20FF) || (c >= 0xFE00 && c <= 0xFE0F) ||
         (c >= 0x1F3FB && c <= 0x1F3FF);
}
bool IsSpace(char32_t c) { return c == U' ' || c == U'\t' || c == 0x3000 || (c >= 0x2000 && c <= 0x200A) || c == lineBreak; }
bool IsBracket(char32_t c) { return c == U'(' || c == U')' || c == U'[' || c == U']' || c == U'{' || c == U'}' || c == 0xAB || c == 0xBB; }
bool IsLetter(char32_t c) { return (c >= 0xC0 && c < 0x2000) || (c >= U'A' && c <= U'Z') || (c >= U'a' && c <= U'z'); }

// Reads one character. For a byte that is not valid UTF-8, returns the replacement character.
char32_t Decode(std::string_view text, size_t& at) {
  const auto lead = static_cast<unsigned char>(text[at++]);
  if (lead < 0x80) return lead;
  const int more = lead >= 0xF0 && lead < 0xF5 ? 3 : lead >= 0xE0 ? 2 : lead >= 0xC2 ? 1 : 0;
  if (more == 0 || lead >= 0xF5 || at + static_cast<size_t>(more) > text.size()) return 0xFFFD;
  char32_t code = lead & (0x3F >> more);
  for (int i = 0; i < more; i++) {
    const auto next = static_cast<unsigned char>(text[at + static_cast<size_t>(i)]);
    if ((next & 0xC0) != 0x80) return 0xFFFD;
    code = code << 6 | (next & 0x3F);
  }
  at += static_cast<size_t>(more);
  return code;
}

TextStyle WithoutColors(TextStyle style) {
  const TextStyle plain;
  style.color = plain.color, style.outlineColor = plain.outlineColor, style.shadowColor = plain.shadowColor;
  return style;
}

}  // namespace

void TextLayout::Set(std::string_view newText, const TextStyle& newStyle, Vec2 newBox) {
  const bool sameText = newText == text, sameStyle = newStyle == style;
  if (sameText && sameStyle && newBox == box) return;
  if (!sameText || newStyle.markup != style.markup || newStyle.font != style.font) parsed = false;
  if (!sameText || newBox != box || WithoutColors(newStyle) != WithoutColors(style)) laidOut = false;
  prepared = false;
  if (!sameText) text = newText;
  style = newStyle, box = newBox;
}

// Reads "<color=...>" or "</color>" at `at` and moves behind it. Anything else is text.
bool TextLayout::ParseTag(size_t& at, std::vector<int>& open) {
  const std::string_view rest = std::string_view(text).substr(at);
  constexpr std::string_view begin = "<color=", end = "</color>";
  if (rest.starts_with(end) && !open.empty()) {
    open.pop_back();
    at += end.size();
    return true;
  }
  if (!rest.starts_with(begin)) return false;
  const size_t close = rest.find('>');
  if (close == std::string_view::npos) return false;
  const std::optional<Color> color = Color::Parse(rest.substr(begin.size(), close - begin.size()));
  if (!color) return false;
  open.push_back(static_cast<int>(colors.size()));
  colors.push_back(*color);
  at += close + 1;
  return true;
}

void TextLayout::Parse() {
  if (parsed) return;
  parsed = true, laidOut = false;
  codes.clear(), characters.clear(), colors.clear();
  std::vector<int> open;
  for (size_t at = 0; at < text.size();) {
    if (style.markup && text[at] == '<' && ParseTag(at, open)) continue;
    Character character;
    character.byte = static_cast<uint32_t>(at);
    character.color = open.empty() ? -1 : open.back();
    const char32_t code = Decode(text, at);
    if (code == U'\r') continue;
    codes.push_back(code < U' ' && code != lineBreak ? U' ' : code);
    character.arabic = IsArabic(codes.back());
    characters.push_back(character);
  }
  ChooseFonts();
  ChooseDirections();
  Measure();
}

// If the wanted font lacks a letter, the whole text is set in the font for running text, because single letters from another font would
// look like mistakes. For a missing sign or Arabic letter, only that character changes its font.
void TextLayout::ChooseFonts() {
  const Font& wanted = style.font ? *style.font : Font::Running();
  const Font* latin = &wanted;
  for (char32_t code : codes)
    if (IsLetter(code) && !IsArabic(code) && !wanted.Has(code) && Font::Running().Has(code)) latin = &Font::Running();
  for (size_t i = 0; i < codes.size(); i++) {
    const char32_t code = codes[i];
    const Font* font = characters[i].arabic ? &wanted : latin;
    if (IsMark(code) && i > 0) {
      font = characters[i - 1].font;
    } else if (code != lineBreak && !font->Has(code)) {
      for (const Font* other : {&Font::Running(), &Font::Heading()})
        if (other->Has(code)) {
          font = other;
          break;
        }
    }
    characters[i].font = font;
  }
  // Spaces and punctuation between Arabic words are shaped with them. Brackets are not, because then the two brackets around a foreign word
  // could look different.
  for (size_t i = 1; i < codes.size(); i++)
    if (!characters[i].arabic && !IsLetter(codes[i]) && !IsBracket(codes[i]) && characters[i - 1].arabic &&
        characters[i - 1].font->Has(codes[i]))
      characters[i].arabic = true, characters[i].font = characters[i - 1].font;
}

void TextLayout::ChooseDirections() {
  static_assert(sizeof(FriBidiChar) == sizeof(char32_t));
  std::vector<FriBidiCharType> types;
  std::vector<FriBidiBracketType> brackets;
  std::vector<FriBidiLevel> levels;
  for (size_t begin = 0; begin < codes.size();) {
    size_t end = std::min(codes.find(lineBreak, begin), codes.size());
    const auto count = static_cast<FriBidiStrIndex>(end - begin);
    const auto* paragraph = reinterpret_cast<const FriBidiChar*>(codes.data() + begin);
    types.resize(end - begin), brackets.resize(end - begin), levels.assign(end - begin, 0);
    FriBidiParType direction = FRIBIDI_PAR_ON;
    if (count > 0) {
      fribidi_get_bidi_types(paragraph, count, types.data());
      fribidi_get_bracket_types(paragraph, count, types.data(), brackets.data());
      if (fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), count, &direction, levels.data()) == 0)
        levels.assign(end - begin, 0);
    }
    for (size_t i = begin; i < end; i++) characters[i].level = static_cast<uint8_t>(levels[i - begin]);
    if (end < codes.size()) characters[end++].level = FRIBIDI_IS_RTL(direction) ? 1 : 0;
    begin = end;
  }
}

// Stretches of one font, script and direction, in the order of the text.
void TextLayout::Runs(size_t begin, size_t end, std::vector<Run>& out) const {
  out.clear();
  for (size_t i = begin; i < end; i++) {
    const Character& c = characters[i];
    const Character* before = i > begin ? &characters[i - 1] : nullptr;
    if (before && before->font == c.font && before->level == c.level && before->arabic == c.arabic)
      out.back().end = i + 1;
    else
      out.push_back({i, i + 1});
  }
}

void TextLayout::Measure() {
  std::vector<Run> runs;
  std::vector<Font::Placed> placed;
  for (Character& character : characters) character.advance = 0;
  for (size_t begin = 0; begin < codes.size();) {
    const size_t end = std::min(codes.find(lineBreak, begin), codes.size());
    Runs(begin, end, runs);
    for (const Run& run : runs) {
      placed.clear();
      characters[run.begin].font->Shape(codes, run.begin, run.end - run.begin, characters[run.begin].level % 2 == 1, placed);
      for (const Font::Placed& glyph : placed) characters[glyph.cluster].advance += glyph.advance;
    }
    begin = end + 1;
  }
}

float TextLayout::LineHeight(float size) const {
  const Font& font = style.font ? *style.font : Font::Running();
  return (font.Ascent() + font.Descent()) * size;
}

// Breaks a paragraph where words end, or inside a word that is longer than a whole line.
void TextLayout::BreakParagraph(size_t begin, size_t end, float limit, std::vector<Line>& out, bool& wordsWhole) const {
  Line line{begin, end, begin, 0, 0};
  size_t wordEnd = begin;      // where the line can end: behind the last word and its spaces
  size_t wordTextEnd = begin;  // where that last word ends, without the spaces
  float width = 0, wordWidth = 0;
  for (size_t i = begin; i < end; i++) {
    const char32_t code = codes[i];
    if (IsSpace(code)) {
      if (i > begin && !IsSpace(codes[i - 1])) wordTextEnd = i, wordWidth = width;
      width += characters[i].advance;
      wordEnd = i + 1;
      continue;
    }
    if (width + characters[i].advance > limit && i > line.begin && !IsMark(code)) {
      if (wordEnd == line.begin) {
        // A number such as "3-12" stays whole where it can, but a long identifier breaks between its groups.
        const size_t hyphen = codes.rfind(U'-', i - 1);
        if (hyphen != codes.npos && hyphen > line.begin) {
          wordEnd = wordTextEnd = hyphen + 1, wordWidth = width;
          for (size_t j = wordEnd; j < i; j++) wordWidth -= characters[j].advance;
        }
      }
      const bool atWord = wordEnd > line.begin;
      wordsWhole &= atWord;
      line.end = atWord ? wordEnd : i;
      line.textEnd = atWord ? wordTextEnd : i;
      line.width = atWord ? wordWidth : width;
      out.push_back(line);
      line = {line.end, end, line.end, 0, 0};
      width = 0;
      for (size_t j = line.begin; j < i; j++) width += characters[j].advance;
      wordEnd = wordTextEnd = line.begin;
    }
    width += characters[i].advance;
    const bool breaksAfter = code == U'-' || code == 0x2013 || code == 0x2014 || code == U'/';
    if (breaksAfter && i + 1 < end && IsLetter(codes[i + 1])) wordEnd = wordTextEnd = i + 1, wordWidth = width;
  }
  line.textEnd = end;
  while (line.textEnd > line.begin && IsSpace(codes[line.textEnd - 1])) width -= characters[--line.textEnd].advance;
  line.width = width;
  out.push_back(line);
}

// Returns whether all words could stay whole.
bool TextLayout::Break(float limit, std::vector<Line>& out) const {
  out.clear();
  bool wordsWhole = true;
  for (size_t begin = 0; begin <= codes.size();) {
    const size_t end = std::min(codes.find(lineBreak, begin), codes.size());
    BreakParagraph(begin, end, limit * 1.0005F, out, wordsWhole);
    if (end < codes.size()) out.back().end = end + 1;
    begin = end + 1;
  }
  return wordsWhole;
}

bool TextLayout::Fits(float size, std::vector<Line>& out) const {
  const bool wordsWhole = Break(style.wrap ? box.x / size : std::numeric_limits<float>::max(), out);
  const float height = LineHeight(size) * (1 + static_cast<float>(out.size() - 1) * style.lineSpacing);
  const float widest = std::max_element(out.begin(), out.end(), [](const Line& a, const Line& b) { return a.width < b.width; })->width;
  // A single line may be a little higher than the box, because its letters don't fill the height of the line.
  return wordsWhole && (out.size() == 1 ? height * 0.8F : height) <= box.y * 1.0005F && widest * size <= box.x * 1.0005F;
}

void TextLayout::LayOut() {
  Parse();
  if (laidOut) return;
  laidOut = true, prepared = false;
  glyphs.clear();
  fontSize = style.size;
  if (style.bestFit) {
    // Tries sizes in steps of half a unit. Smaller steps can't be seen.
    int low = static_cast<int>(std::floor(style.minSize * 2)), high = std::max(low, static_cast<int>(std::floor(style.maxSize * 2)));
    while (low < high) {
      const int middle = (low + high + 1) / 2;
      if (Fits(static_cast<float>(middle) / 2, lines))
        low = middle;
      else
        high = middle - 1;
    }
    fontSize = static_cast<float>(low) / 2;
  }
  fontSize = std::max(0.5F, fontSize);
  Break(style.wrap ? box.x / fontSize : std::numeric_limits<float>::max(), lines);
  if (style.balance && style.wrap && lines.size() > 1 && static_cast<int>(style.anchor) % 3 == 1) BalanceLines();

  const float lineHeight = LineHeight(fontSize), step = lineHeight * style.lineSpacing;
  if (style.truncate)
    while (lines.size() > 1 && lineHeight + static_cast<float>(lines.size() - 1) * step > box.y * 1.0005F) lines.pop_back();
  const float height = lineHeight + static_cast<float>(lines.size() - 1) * step;
  const int row = static_cast<int>(style.anchor) / 3;  // upper, middle, lower
  const float top = row == 0 ? box.y : row == 1 ? (box.y + height) / 2 : height;
  const Font& font = style.font ? *style.font : Font::Running();
  for (size_t i = 0; i < lines.size(); i++) {
    lines[i].baseline = top - font.Ascent() * fontSize - static_cast<float>(i) * step;
    SetLine(lines[i]);
  }
}

// Finds the smallest width at which the text needs no more lines than before.
void TextLayout::BalanceLines() {
  std::vector<Line> tried;
  float low = 0, high = box.x / fontSize;
  for (int i = 0; i < 8; i++) {
    const float middle = (low + high) / 2;
    if (Break(middle, tried) && tried.size() <= lines.size())
      high = middle, lines = tried;
    else
      low = middle;
  }
}

// Puts the runs of a line side by side in reading order, and shapes them.
void TextLayout::SetLine(const Line& line) {
  std::vector<Run> runs;
  Runs(line.begin, line.textEnd, runs);
  uint8_t highest = 0;
  for (const Run& run : runs) highest = std::max(highest, characters[run.begin].level);
  for (uint8_t level = highest; level > 0; level--)  // from the highest level down, reverses each stretch that has at least this level
    for (auto begin = runs.begin(); begin != runs.end();) {
      auto within = [&](const Run& run) { return characters[run.begin].level >= level; };
      begin = std::find_if(begin, runs.end(), within);
      const auto end = std::find_if_not(begin, runs.end(), within);
      std::reverse(begin, end);
      begin = end;
    }

  const int column = static_cast<int>(style.anchor) % 3;  // left, center, right
  const float left = (box.x - line.width * fontSize) * static_cast<float>(column) / 2;
  float pen = left;
  std::vector<Font::Placed> placed;
  for (const Run& run : runs) {
    const bool backwards = characters[run.begin].level % 2 == 1;
    placed.clear();
    characters[run.begin].font->Shape(codes, run.begin, run.end - run.begin, backwards, placed);
    for (size_t i = run.begin; i < run.end; i++) characters[i].width = 0;
    for (const Font::Placed& glyph : placed) {
      Character& character = characters[glyph.cluster];
      if (character.width == 0) character.left = pen;
      character.width += glyph.advance * fontSize;
      glyphs.push_back({character.font, glyph.glyph, character.color, {pen + glyph.x * fontSize, line.baseline + glyph.y * fontSize}});
      pen += glyph.advance * fontSize;
    }
    // Letters that the font joins into one glyph share its width. A mark has the same place as its letter.
    for (size_t i = run.begin; i < run.end;) {
      size_t end = i + 1, letters = 1;
      while (end < run.end && characters[end].width == 0) letters += IsMark(codes[end++]) ? 0 : 1;
      const float share = characters[i].width / static_cast<float>(letters), from = characters[i].left;
      size_t letter = 0;
      for (size_t j = i; j < end; j++) {
        if (j > i && !IsMark(codes[j])) letter++;
        characters[j].width = share;
        characters[j].left = from + static_cast<float>(backwards ? letters - 1 - letter : letter) * share;
      }
      i = end;
    }
  }
  // Spaces at the end of the line follow the paragraph's direction, so that the caret moves when the player types them.
  const bool backwards = line.textEnd < line.end && characters[line.textEnd].level % 2 == 1;
  float edge = backwards ? left : pen;
  for (size_t i = line.textEnd; i < line.end; i++) {
    characters[i].width = characters[i].advance * fontSize;
    if (backwards) edge -= characters[i].width;
    characters[i].left = edge;
    if (!backwards) edge += characters[i].width;
  }
}

Vec2 TextLayout::PreferredSize(std::optional<float> width) {
  Parse();
  const float size = std::max(0.5F, style.bestFit ? style.maxSize : style.size);
  std::vector<Line> broken;
  Break(width ? *width / size : std::numeric_limits<float>::max(), broken);
  float widest = 0;
  for (const Line& line : broken) widest = std::max(widest, line.width);
  return {widest * size, LineHeight(size) * (1 + static_cast<float>(broken.size() - 1) * style.lineSpacing)};
}

float TextLayout::FontSize() {
  LayOut();
  return fontSize;
}

size_t TextLayout::LineCount() {
  LayOut();
  return lines.size();
}

Rect TextLayout::TextBounds() {
  LayOut();
  const Font& font = style.font ? *style.font : Font::Running();
  float widest = 0;
  for (const Line& line : lines) widest = std::max(widest, line.width * fontSize);
  const float left = (box.x - widest) * static_cast<float>(static_cast<int>(style.anchor) % 3) / 2;
  return Rect::FromMinMax({left, lines.back().baseline - font.Descent() * fontSize},
                          {left + widest, lines.front().baseline + font.Ascent() * fontSize});
}

}  // namespace ludo
