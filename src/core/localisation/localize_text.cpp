/*
 * Puts the text for a key into a label, after the inherited alignment has chosen font and anchor.
 */
#include "core/localisation/localize_text.h"

#include "core/localisation/localize.h"
#include "platform/base/unicode.h"

namespace ludo {

void LocalizeText::OnLanguageChanged() {
  Label* label = Text();
  if (!label) return;
  Align();
  const std::string text = Localize::GetText(key);
  label->SetText(isUpper ? ToUpper(text) : text);
}

Label& Localized(Label& label, std::string_view key) {
  // Two active aligners would each flip the anchor, and the second flip would undo the first.
  if (auto* alignment = label.Object().Get<LocalizeAlignment>()) alignment->autoAlign = false;
  label.Object().Add<LocalizeText>([&](LocalizeText& text) { text.key = key; });
  return label;
}

}  // namespace ludo
