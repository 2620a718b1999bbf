/*
 * Cleans texts, packs them into envelopes and reads pairs out of them. Packing goes from text to
 * gzip, then adds the length in front and turns all into Base64; unpacking takes the same steps
 * backwards and checks the length before it decompresses. The cleaning functions first ask whether
 * the text is blank, and work either on whole characters or on bytes where ASCII alone matters.
 * The functions share no state, so they can be called in any order.
 */
#include "core/util/string_extension.h"

#include "platform/base/base64.h"
#include "platform/base/errors.h"
#include "platform/base/gzip.h"
#include "platform/base/random.h"
#include "platform/base/unicode.h"

namespace ludo {
namespace {

// Takes a decoded character, not a byte: 0x85 and 0xA0 also occur as bytes inside other UTF-8
// characters, which would be torn apart.
bool IsWhiteSpace(char32_t c) {
  return (c >= 9 && c <= 13) || c == ' ' || c == 0x85 || c == 0xA0 || c == 0x1680 || (c >= 0x2000 && c <= 0x200A) || c == 0x2028 ||
         c == 0x2029 || c == 0x202F || c == 0x205F || c == 0x3000;
}

// An empty text counts as blank too, so the functions that ask this return none for it.
bool IsBlank(std::string_view text) {
  for (size_t at = 0; at < text.size();)
    if (!IsWhiteSpace(NextCharacter(text, at))) return false;
  return true;
}

bool IsLetterOrDigit(char c) { return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
// Whether a character can belong to a key. Every byte beyond ASCII counts as a letter, because the texts that arrive have no other signs
// beyond ASCII in or beside a key.
bool IsWordPart(char c) { return IsLetterOrDigit(c) || c == '_' || static_cast<signed char>(c) < 0; }

// Replaces all bytes that are no UTF-8 by the replacement character.
std::string ToValidText(std::string text) {
  std::string valid;
  valid.reserve(text.size());
  for (size_t at = 0; at < text.size();) AppendCharacter(valid, NextCharacter(text, at));
  return valid;
}

}  // namespace

std::string StringExtension::CompressGZip(std::string_view jsonString) {
  const std::vector<uint8_t> packed = CompressGzip(jsonString);
  std::vector<uint8_t> envelope;
  envelope.reserve(4 + packed.size());
  // The lowest byte comes first whatever the processor's byte order: a length of 300 is written as
  // 44, 1, 0, 0.
  for (int shift = 0; shift < 32; shift += 8) envelope.push_back(static_cast<uint8_t>(jsonString.size() >> shift));
  envelope.insert(envelope.end(), packed.begin(), packed.end());
  return EncodeBase64(envelope);
}

std::string StringExtension::DecompressGZip(std::string_view jsonString, size_t longest) {
  const std::optional<std::vector<uint8_t>> envelope = DecodeBase64(jsonString);
  if (!envelope) throw FormatError("The envelope is not Base64");
  if (envelope->size() < 4) throw ArgumentError("The envelope has no length");
  int32_t length = 0;
  // Goes from the highest byte down, so 44, 1, 0, 0 gives 0, 0, 1 and then 256 + 44 = 300. The
  // shift is done unsigned; a set top bit makes the result negative, which the next line rejects.
  for (int i = 3; i >= 0; i--) length = static_cast<int32_t>(static_cast<uint32_t>(length) << 8 | (*envelope)[static_cast<size_t>(i)]);
  if (length < 0) throw OverflowError("The envelope's length is negative");

  const std::span<const uint8_t> member = std::span(*envelope).subspan(4);
  const size_t size = static_cast<size_t>(length);
  if (size > member.size() * GzipMaxRatio || size > longest) throw DataError("The envelope's length can't be true");
  std::string text = DecompressGzip(member, size);
  // Makes the text exactly as long as announced; a shorter one is filled up with zero bytes.
  text.resize(size);
  // Comes last because it can change the length: a replacement character takes three bytes, even
  // where it stands for a single bad one.
  return ToValidText(std::move(text));
}

std::string_view StringExtension::Trim(std::string_view input) {
  // `begin` starts at the end so that a blank text gives an empty view. Otherwise the first
  // visible character sets it, and `end` moves behind each visible one: " a b " gives 1 and 4. The
  // result points into the input and must not outlive it.
  size_t begin = input.size(), end = input.size();
  for (size_t at = 0; at < input.size();) {
    const size_t character = at;
    if (IsWhiteSpace(NextCharacter(input, at))) continue;
    begin = std::min(begin, character);
    end = at;
  }
  return input.substr(begin, end - begin);
}

MaybeText StringExtension::RemoveWhiteSpaces(std::string_view input) {
  if (IsBlank(input)) return {};
  std::string kept;
  for (size_t at = 0; at < input.size();) {
    const size_t begin = at;
    if (!IsWhiteSpace(NextCharacter(input, at))) kept += input.substr(begin, at - begin);
  }
  return kept;
}

MaybeText StringExtension::RemoveExtraWhiteSpaces(std::string_view input) {
  if (IsBlank(input)) return {};
  std::string kept;
  // Looks at the end of what was kept, so a run of spaces at the start or end also shrinks to one,
  // not to none.
  for (char c : input)
    if (c != ' ' || !kept.ends_with(' ')) kept += c;
  return kept;
}

MaybeText StringExtension::RemoveSpecialChars(std::string_view input) {
  if (IsBlank(input)) return {};
  std::string kept(input);
  // Works byte by byte, yet leaves no broken characters, as all bytes of a character beyond ASCII
  // are dropped. A text like "!?" is not blank and so gives an empty text, not none.
  std::erase_if(kept, [](char c) { return !IsLetterOrDigit(c) && c != '.' && c != '_'; });
  return kept;
}

MaybeText StringExtension::RemoveDotChars(std::string_view input) {
  if (IsBlank(input)) return {};
  std::string kept(input);
  std::erase(kept, '.');
  return kept;
}

MaybeText StringExtension::AddExtension(std::string_view input, std::string_view extension) {
  if (IsBlank(input)) return {};
  return std::string(input).append(".").append(extension);
}

std::optional<OrderedMap<std::string, std::string>> StringExtension::TryParseToDictionary(std::string_view input) {
  // A key that occurs twice still throws here; only the lack of pairs is turned into none.
  OrderedMap<std::string, std::string> pairs = ParseToDictionary(input);
  if (pairs.empty()) return std::nullopt;
  return pairs;
}

OrderedMap<std::string, std::string> StringExtension::ParseToDictionary(std::string_view input) {
  OrderedMap<std::string, std::string> pairs;
  for (size_t from = 0;;) {
    // Searches for the sign between key and value, then walks back over the key. The walk stops at
    // `from`, so it can't reach into the pair before. A value ends at the next quote, so it can't
    // contain one; without a closing quote, the pairs found so far are the result.
    const size_t open = input.find("='", from);
    const size_t close = open == input.npos ? open : input.find('\'', open + 2);
    if (close == input.npos) return pairs;
    size_t key = open;
    while (key > from && IsWordPart(input[key - 1])) key--;
    if (key < open) {
      pairs.Add(std::string(input.substr(key, open - key)), std::string(input.substr(open + 2, close - open - 2)));
      from = close + 1;
    } else {
      // Without a key, skips only the two signs and not the quoted text, which may hold a pair:
      // "='a='1'" still gives a = 1.
      from = open + 2;
    }
  }
}

std::string StringExtension::GenerateRandomStringOfNumbers(int stringLength) {
  // Must come before the cast, which would turn a negative length into a huge one.
  if (stringLength < 0) throw OutOfRangeError("A text can't have a negative length");
  std::string digits(static_cast<size_t>(stringLength), '0');
  for (char& digit : digits) digit = static_cast<char>('0' + Random::Int(0, 10));
  return digits;
}

}  // namespace ludo
