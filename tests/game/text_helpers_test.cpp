/*
 * Pins down the text helpers: the Base64 envelope around gzip data, the functions that clean
 * texts, the search for key='value' pairs and the random digits. The envelope tests pack and
 * unpack real texts, then use a helper that puts any length before a gzip member, to see which
 * wrong lengths are obeyed and which error each bad envelope raises.
 */
#include <gtest/gtest.h>

#include "core/util/string_extension.h"
#include "platform/base/base64.h"
#include "platform/base/errors.h"
#include "platform/base/gzip.h"

namespace ludo {
namespace {

// A packed text whose header contains any given length.
std::string Envelope(uint32_t length, std::span<const uint8_t> member) {
  std::vector<uint8_t> bytes;
  // The lowest byte goes first: 5 becomes 5, 0, 0, 0.
  for (int shift = 0; shift < 32; shift += 8) bytes.push_back(static_cast<uint8_t>(length >> shift));
  bytes.insert(bytes.end(), member.begin(), member.end());
  return EncodeBase64(bytes);
}

TEST(EnvelopeTest, HoldsTheLengthInBytesAndOneGzipMember) {
  const std::string packed = StringExtension::CompressGZip("abc");
  const std::vector<uint8_t> bytes = DecodeBase64(packed).value();
  // Three bytes of text, then the two bytes that mark gzip and 8 for deflate.
  EXPECT_EQ(std::vector<uint8_t>(bytes.begin(), bytes.begin() + 7), (std::vector<uint8_t>{3, 0, 0, 0, 0x1F, 0x8B, 8}));

  for (const std::string& text : {std::string(), std::string("abc"), std::string("Ẹ káàbọ̀ 🎲"), std::string(100'000, 'x')})
    EXPECT_EQ(StringExtension::DecompressGZip(StringExtension::CompressGZip(text)), text);
  // Written by another program, with a file name in the header.
  EXPECT_EQ(StringExtension::DecompressGZip("BQAAAB+LCAgAAAAAAAJhLnR4dADLSM3JyQcAhqYQNgUAAAA="), "hello");
}

TEST(EnvelopeTest, ObeysAWrongLengthAsLongAsItCanBeMeant) {
  const std::vector<uint8_t> member = CompressGzip("aé");
  // The text has 3 bytes, as é takes two. A length of 5 fills up with two zeros; the explicit 5
  // keeps them in the expected string.
  EXPECT_EQ(StringExtension::DecompressGZip(Envelope(5, member)), std::string("aé\0\0", 5));
  EXPECT_EQ(StringExtension::DecompressGZip(Envelope(1, member)), "a");
  // Two bytes cut é in half, and the rest becomes the replacement character.
  EXPECT_EQ(StringExtension::DecompressGZip(Envelope(2, member)), "a\uFFFD");
}

TEST(EnvelopeTest, RefusesHostileOnes) {
  // cut is copied before the checksum is changed, so it is merely short: it loses the 8 bytes of
  // checksum and length and the last byte of the packed data.
  std::vector<uint8_t> damaged = CompressGzip("hello hello hello"), cut = damaged;
  damaged[damaged.size() - 8] ^= 1;  // the checksum
  cut.resize(cut.size() - 9);
  const std::vector<uint8_t> bomb = CompressGzip(std::string(17 << 20, 0));
  EXPECT_THROW(StringExtension::DecompressGZip("no envelope!"), FormatError);
  // Decodes to two bytes, too few for the length, which takes four.
  EXPECT_THROW(StringExtension::DecompressGZip("AAA="), ArgumentError);
  // Too big for a signed 32-bit number, whereas the next length is the largest that fits. Hence
  // the different errors.
  EXPECT_THROW(StringExtension::DecompressGZip(Envelope(0xFFFFFFFF, CompressGzip("a"))), OverflowError);
  EXPECT_THROW(StringExtension::DecompressGZip(Envelope(0x7FFFFFFF, CompressGzip("a"))), DataError);
  // The length is true here, so it is the size of 17 MiB that is refused.
  EXPECT_THROW(StringExtension::DecompressGZip(Envelope(17 << 20, bomb)), DataError);
  // 17 is the right length of the text, which leaves the damage as the reason.
  EXPECT_THROW(StringExtension::DecompressGZip(Envelope(17, damaged)), DataError);
  EXPECT_THROW(StringExtension::DecompressGZip(Envelope(17, cut)), DataError);
  EXPECT_THROW(StringExtension::DecompressGZip(Envelope(17, {})), DataError);
}

TEST(StringExtensionTest, TakesOutWhatItIsAskedTo) {
  struct Case {
    MaybeText (*clean)(std::string_view);
    const char *input, *result;
  };
  const Case cases[] = {{StringExtension::RemoveWhiteSpaces, " a\t b\u00A0\n", "ab"},
                        {StringExtension::RemoveExtraWhiteSpaces, "a   b \t  c", "a b \t c"},
                        {StringExtension::RemoveSpecialChars, "a b-c.d_é", "abc.d_"},
                        {StringExtension::RemoveDotChars, ".a.b..", "ab"}};
  for (const Case& one : cases) {
    EXPECT_EQ(one.clean(one.input), one.result);
    // Blank input gives no text at all rather than an empty one, even with a space outside ASCII.
    for (const char* blank : {"", " \t\u2003\n"}) EXPECT_EQ(one.clean(blank), std::nullopt);
  }
}

TEST(StringExtensionTest, FindsPairsAmongOtherText) {
  using Pairs = OrderedMap<std::string, std::string>;
  // A key starts after the last character that can't belong to it, so a-ResultCode gives
  // ResultCode. Empty values count; a pair without a key or a closing quote is skipped.
  const std::pair<const char*, Pairs> cases[] = {
      {"ResultCode='1' Msg='x y'", {{"ResultCode", "1"}, {"Msg", "x y"}}},
      {"failed (a-ResultCode=''; ='no key' b='2", {{"ResultCode", ""}}},
      {"='a' b='c='", {{"b", "c="}}},
      {"no pairs", {}},
  };
  for (const auto& [text, pairs] : cases) EXPECT_EQ(StringExtension::ParseToDictionary(text), pairs) << text;
  EXPECT_THROW(StringExtension::ParseToDictionary("a='1' a='2'"), DuplicateKeyError);
}

TEST(StringExtensionTest, MakesDigits) {
  const std::string digits = StringExtension::GenerateRandomStringOfNumbers(500);
  EXPECT_EQ(digits.size(), 500U);
  EXPECT_EQ(digits.find_first_not_of("0123456789"), digits.npos);
  // With evenly drawn digits, the chance that a given one is missing among 500 is 0.9 to the power
  // of 500, practically none.
  for (char digit = '0'; digit <= '9'; digit++) EXPECT_NE(digits.find(digit), digits.npos);
  EXPECT_THROW(StringExtension::GenerateRandomStringOfNumbers(-1), OutOfRangeError);
}

}  // namespace
}  // namespace ludo
