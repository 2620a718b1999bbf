// Carets and selections in a text.

#include <algorithm>
#include <cmath>
#include <limits>

#include "platform/text/text_layout.h"

namespace ludo {

size_t TextLayout::CharacterAt(size_t index) const {
  auto found = std::lower_bound(characters.begin(), characters.end(), index, [](const Character& c, size_t byte) { return c.byte < byte; });
  return static_cast<size_t>(found - characters.begin());
}

// The line on which a caret before this character stands.
const TextLayout::Line& TextLayout::LineOf(size_t character) {
  auto found = std::find_if(lines.begin(), lines.end(), [&](const Line& line) { return character < line.end; });
  return found != lines.end() ? *found : lines.back();
}

TextLayout::Caret TextLayout::CaretAt(size_t index) {
  LayOut();
  const size_t character = CharacterAt(index);
  const Line& line = LineOf(character);
  const Font& font = style.font ? *style.font : Font::Running();
  // A little shorter than the line, so that carets of neighbouring lines stay apart.
  Caret caret{{0, line.baseline - font.Descent() * fontSize * 0.8F}, (font.Ascent() + font.Descent()) * fontSize * 0.8F};
  if (character < line.end) {
    const Character& c = characters[character];
    caret.bottom.x = c.level % 2 == 0 ? c.left : c.left + c.width;
  } else if (line.end > line.begin) {
    const Character& last = characters[line.end - 1];
    caret.bottom.x = last.level % 2 == 0 ? last.left + last.width : last.left;
  } else {
    caret.bottom.x = box.x * static_cast<float>(static_cast<int>(style.anchor) % 3) / 2;
  }
  return caret;
}

size_t TextLayout::IndexAt(Vec2 point) {
  LayOut();
  const Font& font = style.font ? *style.font : Font::Running();
  auto line = std::find_if(lines.begin(), lines.end(), [&](const Line& l) { return point.y > l.baseline - font.Descent() * fontSize; });
  if (line == lines.end()) line = lines.end() - 1;

  size_t best = line->begin < characters.size() ? characters[line->begin].byte : text.size();
  float nearest = std::numeric_limits<float>::max();
  // Tries all places for a caret in the line. Only the last line of the text has a place behind its last character.
  const bool last = line->end == characters.size() && (line->end == line->begin || codes[line->end - 1] != U'\n');
  for (size_t i = line->begin; i < line->end + (last ? 1 : 0); i++) {
    const size_t index = i < characters.size() ? characters[i].byte : text.size();
    if (i > line->begin && i < characters.size() && characters[i].left == characters[i - 1].left) continue;  // a mark on its letter
    const float distance = std::abs(CaretAt(index).bottom.x - point.x);
    if (distance < nearest) nearest = distance, best = index;
  }
  return best;
}

std::vector<Rect> TextLayout::SelectionBoxes(size_t begin, size_t end) {
  LayOut();
  std::vector<Rect> boxes;
  const Font& font = style.font ? *style.font : Font::Running();
  const size_t first = CharacterAt(begin), last = CharacterAt(end);
  for (const Line& line : lines)
    for (size_t i = std::max(first, line.begin); i < std::min(last, line.end); i++) {
      const Character& c = characters[i];
      const Rect box{c.left, line.baseline - font.Descent() * fontSize, c.width, (font.Ascent() + font.Descent()) * fontSize};
      // Joins boxes that touch, in both reading directions.
      Rect* before = !boxes.empty() && boxes.back().y == box.y ? &boxes.back() : nullptr;
      if (before && std::abs(before->Right() - box.x) < 0.1F)
        before->width = box.Right() - before->x;
      else if (before && std::abs(box.Right() - before->x) < 0.1F)
        before->width += box.width, before->x = box.x;
      else if (box.width > 0)
        boxes.push_back(box);
    }
  return boxes;
}

}  // namespace ludo
