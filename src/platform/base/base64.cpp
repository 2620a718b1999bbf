/*
 * Converts between bytes and Base64 text, three bytes to four letters, with one alphabet for both
 * directions.
 */
#include "platform/base/base64.h"

#include <algorithm>
#include <array>

namespace ludo {
namespace {

constexpr std::string_view letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

// Maps a character to its 6-bit value, built at compile time. -1 marks everything outside the
// alphabet, including '='.
constexpr std::array<int8_t, 256> values = [] {
  std::array<int8_t, 256> table{};
  table.fill(-1);
  for (size_t i = 0; i < letters.size(); i++) table[static_cast<uint8_t>(letters[i])] = static_cast<int8_t>(i);
  return table;
}();

}  // namespace

std::string EncodeBase64(std::span<const uint8_t> bytes) {
  std::string text;
  text.reserve((bytes.size() + 2) / 3 * 4);
  for (size_t i = 0; i < bytes.size(); i += 3) {
    size_t count = std::min<size_t>(3, bytes.size() - i);
    // Missing bytes count as zero, and '=' takes the place of their letters: the single byte 77
    // gives 19 and 16, so "TQ==".
    uint32_t group = bytes[i] << 16 | (count > 1 ? bytes[i + 1] << 8 : 0) | (count > 2 ? bytes[i + 2] : 0);
    text += letters[group >> 18];
    text += letters[group >> 12 & 63];
    text += count > 1 ? letters[group >> 6 & 63] : '=';
    text += count > 2 ? letters[group & 63] : '=';
  }
  return text;
}

std::optional<std::vector<uint8_t>> DecodeBase64(std::string_view text) {
  if (text.size() % 4 != 0) return {};
  size_t padding = text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0;
  text.remove_suffix(padding);
  std::vector<uint8_t> bytes;
  bytes.reserve(text.size() * 3 / 4);
  uint32_t group = 0;
  int bits = 0;
  for (char c : text) {
    int value = values[static_cast<uint8_t>(c)];
    if (value < 0) return {};
    // Old bits may run out at the top, as only the lowest `bits` are still needed. "TQ" gives 19 *
    // 64 + 16 = 1232 with 12 bits; shifted right by 4, that is 77 again, and the last 4 bits are
    // dropped.
    group = group << 6 | static_cast<uint32_t>(value);
    bits += 6;
    if (bits >= 8) {
      bits -= 8;
      bytes.push_back(static_cast<uint8_t>(group >> bits));
    }
  }
  return bytes;
}

}  // namespace ludo
