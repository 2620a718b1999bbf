/*
 * Reduces a text to the words that can be drawn. ShownText sorts each character by its Unicode
 * category from HarfBuzz, gathers the drawable ones in a word and adds that word to the result
 * when a space or the end of the text closes it.
 */
#include "platform/text/shown_text.h"

#include <hb.h>

#include "platform/base/unicode.h"
#include "platform/text/font.h"

namespace ludo {

namespace {

enum class Kind { Letter, Sign, Attached, Space };

Kind KindOf(char32_t character) {
  switch (hb_unicode_general_category(hb_unicode_funcs_get_default(), character)) {
    case HB_UNICODE_GENERAL_CATEGORY_UPPERCASE_LETTER:
    case HB_UNICODE_GENERAL_CATEGORY_LOWERCASE_LETTER:
    case HB_UNICODE_GENERAL_CATEGORY_TITLECASE_LETTER:
    case HB_UNICODE_GENERAL_CATEGORY_MODIFIER_LETTER:
    case HB_UNICODE_GENERAL_CATEGORY_OTHER_LETTER:
      return Kind::Letter;
    case HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK:
    case HB_UNICODE_GENERAL_CATEGORY_ENCLOSING_MARK:
    case HB_UNICODE_GENERAL_CATEGORY_FORMAT:
      return Kind::Attached;
    case HB_UNICODE_GENERAL_CATEGORY_SPACE_SEPARATOR:
    case HB_UNICODE_GENERAL_CATEGORY_LINE_SEPARATOR:
    case HB_UNICODE_GENERAL_CATEGORY_PARAGRAPH_SEPARATOR:
    case HB_UNICODE_GENERAL_CATEGORY_CONTROL:
      return Kind::Space;
    // Digits, punctuation and symbols end up here: if the fonts lack one, it is left out but its
    // word stays.
    default:
      return Kind::Sign;
  }
}

}  // namespace

// TextLayout falls back on the same two fonts.
bool IsInFonts(char32_t character) { return Font::Running().Has(character) || Font::Heading().Has(character); }

std::string ShownText(std::string_view text) {
  std::string shown, word;
  bool isWhole = true;
  const auto endWord = [&] {
    // Dropped words add no space, so words stay one space apart: if the fonts lack the star, "Hi ★
    // Bob" becomes "Hi Bob".
    if (isWhole && !word.empty()) shown.append(shown.empty() ? "" : " ").append(word);
    word.clear();
    isWhole = true;
  };
  for (size_t at = 0; at < text.size();) {
    const char32_t character = NextCharacter(text, at);
    const Kind kind = KindOf(character);
    if (kind == Kind::Space)
      endWord();
    else if (kind == Kind::Attached && word.empty())
      continue;  // characters that only join or colour emojis are invisible without them
    else if (IsInFonts(character))
      AppendCharacter(word, character);
    else if (kind == Kind::Letter)
      isWhole = false;
  }
  // The last word has no space behind it to close it.
  endWord();
  return shown;
}

}  // namespace ludo
