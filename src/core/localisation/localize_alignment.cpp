#include "core/localisation/localize_alignment.h"

#include "core/localisation/localize.h"

namespace ludo {

TextAnchor GetFlipAnchor(TextAnchor anchor) {
  const int place = static_cast<int>(anchor);
  return static_cast<TextAnchor>(place / 3 * 3 + 2 - place % 3);
}

void LocalizeAlignment::OnCreate() { Localize::OnLanguageChanged->Add({this, &LocalizeAlignment::OnLanguageChanged}); }

// Aligns the label here and not in `OnStart`, which comes a frame after the player has first seen the label.
void LocalizeAlignment::OnEnable() {
  if (isInitialized) return;
  isInitialized = true;
  OnLanguageChanged();
}

void LocalizeAlignment::Align() {
  Label* label = Text();
  const LanguageAlignment alignment = Localize::GetSupportedAlignment();
  if (!autoAlign || !label || alignment == currentAlignment) return;
  currentAlignment = alignment;
  if (alignment == LanguageAlignment::RTL) {
    ltrFont = label->Style().font;
    label->SetFont(&Font::Heading());
  } else {
    label->SetFont(ltrFont ? ltrFont : &Font::Running());
  }
  label->SetAnchor(GetFlipAnchor(label->Style().anchor));
}

}  // namespace ludo
