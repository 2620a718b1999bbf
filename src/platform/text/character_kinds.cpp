#include "platform/text/character_kinds.h"

#include <hb.h>

#include "platform/base/unicode.h"

namespace ludo {

bool IsMarkOrSymbol(char32_t character) {
  const hb_unicode_general_category_t category = hb_unicode_general_category(hb_unicode_funcs_get_default(), character);
  return category == HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK || category == HB_UNICODE_GENERAL_CATEGORY_MODIFIER_SYMBOL ||
         category == HB_UNICODE_GENERAL_CATEGORY_OTHER_SYMBOL;
}

// Each script has its digits from 0 to 9 in a row. Some such rows follow each other without a gap.
char32_t PlainDigit(char32_t character) {
  const auto isDigit = [](char32_t code) {
    return hb_unicode_general_category(hb_unicode_funcs_get_default(), code) == HB_UNICODE_GENERAL_CATEGORY_DECIMAL_NUMBER;
  };
  if (!isDigit(character)) return character;
  char32_t first = character;
  while (isDigit(first - 1)) first--;
  return U'0' + (character - first) % 10;
}

std::string WithPlainDigits(std::string_view text) {
  std::string plain;
  for (size_t at = 0; at < text.size();) AppendCharacter(plain, PlainDigit(NextCharacter(text, at)));
  return plain;
}

}  // namespace ludo
