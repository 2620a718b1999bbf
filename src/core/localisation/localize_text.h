#pragma once

#include "core/localisation/localize_alignment.h"

namespace ludo {

// Makes the label on its object show a text in the player's language, now and when the language changes:
//   Localized(theme::Heading(panel, "Title"), LocalizeConstant::RETRY);
class LocalizeText : public LocalizeAlignment {
 public:
  // The key of a text in `Localize`.
  std::string key;
  // Shows the text in capital letters.
  bool isUpper = false;

 protected:
  void OnLanguageChanged() override;
};

// Makes the label show a text in the player's language. The new component also aligns the label, in place of a LocalizeAlignment that it
// may have.
Label& Localized(Label& label, std::string_view key);

}  // namespace ludo
