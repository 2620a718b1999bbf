/*
 * Joins texts into one string, plain or as a gzip member. Each compressed or stored piece ends on
 * a whole byte and refers to nothing earlier, so pieces can simply be appended. Checksum and
 * length are carried along for the trailer that `Finish` writes, so it must come last.
 */
#include "server/backend/packed_text.h"

#include <zlib.h>

#include <algorithm>
#include <new>

namespace ludo::backend {
namespace {

constexpr std::string_view GzipHead("\x1f\x8b\x08\0\0\0\0\0\0\xff", 10), LastBlock("\x03\0", 2);
constexpr size_t LongestStoredBlock = 0xFFFF;

uint32_t ChecksumOf(std::string_view text) {
  return static_cast<uint32_t>(crc32(0, reinterpret_cast<const Bytef*>(text.data()), static_cast<uInt>(text.size())));
}

// Lowest byte first, and higher bytes are dropped: 258 in two bytes gives 2, 1.
void AddNumber(std::string& out, size_t number, int bytes) {
  for (int i = 0; i < bytes; i++) out += static_cast<char>(number >> (8 * i));
}

}  // namespace

void PackedText::Pack() const {
  // Negative for bare deflate data, as a header or trailer inside the joined stream would break
  // it.
  constexpr int RawWindow = -15;
  z_stream stream{};
  if (deflateInit2(&stream, Z_BEST_COMPRESSION, Z_DEFLATED, RawWindow, 9, Z_DEFAULT_STRATEGY) != Z_OK) throw std::bad_alloc();
  packed.resize(deflateBound(&stream, text.size()) + 16);
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(text.data()));
  stream.avail_in = static_cast<uInt>(text.size());
  stream.next_out = reinterpret_cast<Bytef*>(packed.data());
  stream.avail_out = static_cast<uInt>(packed.size());
  deflate(&stream, Z_FULL_FLUSH);  // ends on a whole byte
  packed.resize(stream.total_out);
  deflateEnd(&stream);
  checksum = ChecksumOf(text);
}

TextWriter::TextWriter(Form form) : form(form) {
  if (form == Form::Gzip) out = GzipHead;
}

void TextWriter::Add(const PackedText& part) {
  if (form == Form::Plain) return void(out += part.text);
  // Other threads wait here for the packing. If it throws, the next call tries again.
  std::call_once(part.isPacked, [&] { part.Pack(); });
  out += part.packed;
  Count(part.checksum, part.text.size());
}

void TextWriter::Add(std::string_view words) {
  if (form == Form::Plain) return void(out += words);
  // 70,000 bytes become blocks of 65,535 and 4,465.
  for (; !words.empty(); words.remove_prefix(std::min(words.size(), LongestStoredBlock))) {
    const std::string_view block = words.substr(0, LongestStoredBlock);
    // Marks a stored block that isn't the last one.
    out += '\0';
    AddNumber(out, block.size(), 2);
    AddNumber(out, ~block.size(), 2);
    out += block;
    Count(ChecksumOf(block), block.size());
  }
}

void TextWriter::Count(uint32_t ofPart, size_t bytes) {
  // Order matters: `ofPart` must belong to the bytes just appended.
  checksum = static_cast<uint32_t>(crc32_combine(checksum, ofPart, static_cast<z_off_t>(bytes)));
  length += bytes;
}

std::string TextWriter::Finish() {
  if (form == Form::Gzip) {
    out += LastBlock;
    AddNumber(out, checksum, 4);
    AddNumber(out, length, 4);
  }
  return std::move(out);
}

}  // namespace ludo::backend
