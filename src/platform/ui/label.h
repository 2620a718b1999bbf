#pragma once

#include "platform/text/text_layout.h"
#include "platform/ui/graphic.h"
#include "platform/ui/layout.h"

namespace ludo {

// A text in its rectangle. `color` is the colour of its letters; its opacity holds for outline and shadow too. Labels let taps through.
class Label final : public Graphic, public LayoutItem {
 public:
  Label() { takesTaps = false; }

  const std::string& Text() const { return text; }
  void SetText(std::string_view newText);

  // Everything about the look of the text except its colour, which is `color`.
  const TextStyle& Style() const { return style; }
  // Takes over a whole look, colour included.
  void SetStyle(const TextStyle& newStyle);
  // None is the font for running text.
  void SetFont(const Font* font);
  // Sets the font size. With best fit, it is the largest size allowed.
  void SetFontSize(float size);
  void SetAnchor(TextAnchor anchor);
  void SetOutline(float width, Color outlineColor);
  void SetOutlineColor(Color outlineColor);
  void SetShadowColor(Color shadowColor);

  // The size that the text takes when its lines are at most `width` long. Without a width, only the text's own line breaks count.
  Vec2 PreferredSize(std::optional<float> width = {});
  // The text as laid out in the present rectangle, whose lower left corner is its origin.
  TextLayout& Layout();

  void Draw(DrawContext& context) override;
  LayoutSizes Measure(Axis axis) override;

 private:
  friend class InputField;

  std::string text;
  TextStyle style;
  TextLayout layout;
  // For input fields: cuts the text off at the rectangle, and moves it to keep the caret in sight.
  bool isCut = false;
  float scroll = 0;
};

}  // namespace ludo
