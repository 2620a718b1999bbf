#pragma once

#include <optional>

#include "platform/base/enum_names.h"
#include "platform/base/errors.h"
#include "platform/base/ordered_map.h"
#include "platform/record/maybe.h"

namespace ludo {

// Small operations on texts, and the compressed envelope in which long JSON texts are sent in room properties and stored in the
// preferences. An envelope is the Base64 text of four bytes, the length of the text in UTF-8 (lowest byte first), and one gzip member that
// holds it.
class StringExtension {
 public:
  // Packs a text into an envelope.
  static std::string CompressGZip(std::string_view jsonString);
  // The longest text that this device packs. A whole match has some ten thousand bytes.
  static constexpr size_t LongestOwnText = 1 << 20;
  // The text in an envelope. Envelopes come from other players too, so a damaged one throws FormatError, ArgumentError, OverflowError or
  // DataError. So does one that announces more bytes than `longest`, or than it can hold, before any memory is taken for them.
  static std::string DecompressGZip(std::string_view jsonString, size_t longest = LongestOwnText);

  // The text without the white space at both ends.
  static std::string_view Trim(std::string_view input);
  // Each of these functions removes something from a text. They return none for a text of white space only.
  static MaybeText RemoveWhiteSpaces(std::string_view input);
  // Leaves one space of several in a row; other white space stays.
  static MaybeText RemoveExtraWhiteSpaces(std::string_view input);
  // Leaves only 0-9, a-z, A-Z, "." and "_".
  static MaybeText RemoveSpecialChars(std::string_view input);
  static MaybeText RemoveDotChars(std::string_view input);
  // Joins a name and an extension, as in "name.png". Returns none for a name of white space only.
  static MaybeText AddExtension(std::string_view input, std::string_view extension);

  // The pairs of a text like "ResultCode='1' Msg='x y'"; the text between them is skipped. A key that occurs twice throws
  // DuplicateKeyError.
  static OrderedMap<std::string, std::string> ParseToDictionary(std::string_view input);
  // Like `ParseToDictionary`, but returns none when the text has no pair.
  static std::optional<OrderedMap<std::string, std::string>> TryParseToDictionary(std::string_view input);
  // The member of an enum that has this description. `EnumFromDescription` is the form that doesn't throw.
  template <NamedEnum E>
  static E GetEnumValuFromString(std::string_view enumDescription) {
    if (enumDescription.empty()) throw InvalidCastError("Can not cast empty string to enum.");
    if (const std::optional<E> member = EnumFromDescription<E>(enumDescription)) return *member;
    throw InvalidEnumError("No enum value with such description.");
  }
  // A text of this many random decimal digits.
  static std::string GenerateRandomStringOfNumbers(int stringLength);
};

}  // namespace ludo
