/*
 * Holds a text with its look, and leaves line breaks and drawing to a `TextLayout`, which `Layout`
 * brings up to date before each use. Setters that can change the size of the text tell
 * `ludo::Layout`, while those for anchor, outline and shadow only store their value.
 */
#include "platform/ui/label.h"

#include <cmath>

#include "platform/ui/rect_transform.h"

namespace ludo {

void Label::SetText(std::string_view newText) {
  if (text == newText) return;
  text = newText;
  ludo::Layout::Changed(Object());
}

void Label::SetStyle(const TextStyle& newStyle) {
  color = newStyle.color;
  style = newStyle;
  // The opacity stays in `color` alone, and `Draw` applies it as a tint to the whole text. Kept
  // here too, 0.5 would count twice and give 0.25.
  style.color.a = 1;
  ludo::Layout::Changed(Object());
}

void Label::SetFont(const Font* font) {
  if (style.font == font) return;
  style.font = font;
  ludo::Layout::Changed(Object());
}

void Label::SetFontSize(float size) {
  if (style.size == size && style.maxSize == size) return;
  style.size = style.maxSize = size;
  ludo::Layout::Changed(Object());
}

void Label::SetAnchor(TextAnchor anchor) { style.anchor = anchor; }

void Label::SetOutline(float width, Color outlineColor) {
  style.outline = width;
  style.outlineColor = outlineColor;
}

void Label::SetOutlineColor(Color outlineColor) { style.outlineColor = outlineColor; }
void Label::SetShadowColor(Color shadowColor) { style.shadowColor = shadowColor; }

TextLayout& Label::Layout() {
  style.color = color.WithAlpha(1);
  layout.Set(text, style, Object().Rect().Size());
  return layout;
}

Vec2 Label::PreferredSize(std::optional<float> width) {
  // Rounded up, so that a label made exactly that large breaks its lines in the same places.
  Vec2 size = Layout().PreferredSize(width);
  return {std::ceil(size.x), std::ceil(size.y)};
}

void Label::Draw(DrawContext& context) {
  Color tint = context.Tinted(colors::White.WithAlpha(color.a));
  if (text.empty() || tint.a <= 0) return;
  // Nothing may return between this and `PopClip`, or the clip would hold for what is drawn next.
  if (isCut) context.list.PushClip(Object().Rect().BoundsIn(context.view));
  Layout().Draw(context.list, context.ToScreen(Object()), Object().Rect().Local().Min() - Vec2{scroll, 0}, tint);
  if (isCut) context.list.PopClip();
}

LayoutSizes Label::Measure(Axis axis) {
  if (axis == Axis::Horizontal) return {0, PreferredSize().x, -1};
  // The height of a wrapped text depends on its present width, so the width must be settled before
  // this is asked.
  return {0, style.wrap ? PreferredSize(Object().Rect().Size().x).y : PreferredSize().y, -1};
}

}  // namespace ludo
