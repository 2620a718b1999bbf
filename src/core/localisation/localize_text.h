#pragma once

#include "core/localisation/localize_alignment.h"

namespace ludo {

// Makes the label on its object show a text in the player's language, now and when the language changes:
//   Localized(theme::Heading(panel, "Title"), LocalizeConstant::RETRY);
class LocalizeText : public LocalizeAlignment {
 public:
  // Of a text of `Localize`.
  std::string key;
  // In capital letters.
  bool isUpper = false;

 protected:
  void OnLanguageChanged() override;
};

// Gives the label a LocalizeText, which also takes over the turning round from a LocalizeAlignment that it has.
Label& Localized(Label& label, std::string_view key);

}  // namespace ludo
