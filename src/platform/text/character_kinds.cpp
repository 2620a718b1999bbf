#include "platform/text/character_kinds.h"

#include <hb.h>

#include "platform/base/unicode.h"

namespace ludo {

bool IsMarkOrSymbol(char32_t character) {
  const hb_unicode_general_category_t category = hb_unicode_general_category(hb_unicode_funcs_get_default(), character);
  return category == HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK || category == HB_UNICODE_GENERAL_CATEGORY_MODIFIER_SYMBOL ||
         category == HB_UNICODE_GENERAL_CATEGORY_OTHER_SYMBOL;
}

// In Unicode, the ten digits of a script follow each other. The digits of the next script can come right after them, hence the `% 10`.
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
