/*
 * Aligns the label and refills it from its key when the language changes; an object without a
 * label is left alone.
 */
#include "services/localisation/localize_text.h"

#include "platform/base/unicode.h"
#include "services/localisation/localize.h"

namespace ludo {

void LocalizeText::OnLanguageChanged() {
  Label* label = Text();
  if (!label) return;
  Align();
  const std::string text = Localize::GetText(key);
  label->SetText(isUpper ? ToUpper(text) : text);
}

}  // namespace ludo
