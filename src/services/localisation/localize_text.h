#pragma once

#include "services/localisation/localize_alignment.h"

namespace ludo {

// Makes the label on its object show a text in the player's language, now and when the language changes:
//   theme::Heading(panel, "Title").Object().Add<LocalizeText>([](LocalizeText& text) { text.key = LocalizeConstant::RETRY; });
class LocalizeText : public LocalizeAlignment {
 public:
  // Of a text of `Localize`.
  std::string key;
  // In capital letters.
  bool isUpper = false;

 protected:
  void OnLanguageChanged() override;
};

}  // namespace ludo
