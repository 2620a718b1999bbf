/*
 * Reads, writes, measures and changes UTF-8 text. The functions that count or convert whole
 * characters walk the text through one decoder, which moves on by at least one byte each time, so
 * their loops end even on damaged input.
 */
#include "platform/base/unicode.h"

#include <locale.h>
#include <wctype.h>

#include <cstdint>

namespace ludo {

// Needs `at` below the text's size. Damage moves `at` by only one byte, so an intact character
// right behind a bad byte is still read.
char32_t NextCharacter(std::string_view text, size_t& at) {
  auto first = static_cast<uint8_t>(text[at++]);
  if (first < 0x80) return first;
  int more = first >= 0xF0 && first < 0xF5 ? 3 : first >= 0xE0 ? 2 : first >= 0xC2 ? 1 : 0;
  if (more == 0 || first >= 0xF5) return 0xFFFD;
  // Keeps the lead byte's payload: E2 82 AC has two more bytes, so the mask is 0x0F, and the loop
  // builds 2, 0x82, 0x20AC.
  char32_t character = first & (0x3F >> more);
  size_t next = at;
  for (int i = 0; i < more; i++, next++) {
    if (next >= text.size() || (static_cast<uint8_t>(text[next]) & 0xC0) != 0x80) return 0xFFFD;
    character = character << 6 | (static_cast<uint8_t>(text[next]) & 0x3F);
  }
  // Rejects a character written with more bytes than needed, such as E0 80 80, which gives 0 where
  // three bytes must give at least 0x800.
  constexpr char32_t least[] = {0, 0x80, 0x800, 0x10000};
  if (character < least[more] || character > 0x10FFFF || (character >= 0xD800 && character < 0xE000)) return 0xFFFD;
  at = next;
  return character;
}

void AppendCharacter(std::string& text, char32_t character) {
  auto add = [&](char32_t byte) { text += static_cast<char>(byte); };
  if (character < 0x80) {
    add(character);
  } else if (character < 0x800) {
    add(0xC0 | character >> 6), add(0x80 | (character & 0x3F));
  } else if (character < 0x10000) {
    add(0xE0 | character >> 12), add(0x80 | (character >> 6 & 0x3F)), add(0x80 | (character & 0x3F));
  } else {
    add(0xF0 | character >> 18), add(0x80 | (character >> 12 & 0x3F)), add(0x80 | (character >> 6 & 0x3F)), add(0x80 | (character & 0x3F));
  }
}

size_t PreviousIndex(std::string_view text, size_t at) {
  if (at == 0) return 0;
  at--;
  while (at > 0 && (static_cast<uint8_t>(text[at]) & 0xC0) == 0x80) at--;
  return at;
}

size_t Utf16Length(std::string_view text) {
  size_t length = 0;
  for (size_t at = 0; at < text.size();) length += NextCharacter(text, at) > 0xFFFF ? 2 : 1;
  return length;
}

std::string_view CutToUtf16(std::string_view text, size_t limit) {
  size_t length = 0;
  for (size_t at = 0; at < text.size();) {
    size_t begin = at;
    length += NextCharacter(text, at) > 0xFFFF ? 2 : 1;
    // With a limit of 2, "a" and a character above U+FFFF add up to 3, so only "a" remains.
    if (length > limit) return text.substr(0, begin);
  }
  return text;
}

std::string ToUpper(std::string_view text) {
  static const locale_t locale = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  std::string upper;
  for (size_t at = 0; at < text.size();) {
    const char32_t character = NextCharacter(text, at);
    // Without the locale the characters stay as they are.
    AppendCharacter(upper, locale ? static_cast<char32_t>(towupper_l(static_cast<wint_t>(character), locale)) : character);
  }
  return upper;
}

std::string ToLowerAscii(std::string_view text) {
  std::string lower(text);
  for (char& c : lower)
    if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
  return lower;
}

bool EqualsIgnoringCase(std::string_view a, std::string_view b) { return a.size() == b.size() && ToLowerAscii(a) == ToLowerAscii(b); }

}  // namespace ludo
