#pragma once

#include "core/localisation/language.h"
#include "platform/text/text_layout.h"
#include "platform/ui/label.h"

namespace ludo {

// The same anchor on the other side, such as right for left. Anchors in the middle column stay.
TextAnchor GetFlipAnchor(TextAnchor anchor);

// Makes the label on its object follow the reading direction of the language: the anchor changes sides, and the font is the one for that
// direction. In languages that are written from left to right, the label looks as it was built.
class LocalizeAlignment : public Component {
 public:
  // While this is off, font and anchor stay as they are.
  bool autoAlign = true;

  void OnCreate() override;
  void OnEnable() override;

 protected:
  // The label; none when the object has none.
  Label* Text() const { return Object().Get<Label>(); }
  virtual void OnLanguageChanged() { Align(); }
  void Align();

 private:
  LanguageAlignment currentAlignment = LanguageAlignment::LTR;
  const Font* ltrFont = nullptr;  // the font with which the label was built
  bool isInitialized = false;
};

}  // namespace ludo
