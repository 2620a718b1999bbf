#include "platform/base/gzip.h"

#include <zlib.h>

#include <algorithm>

#include "platform/base/errors.h"

namespace ludo {
namespace {

constexpr int gzipWindow = 15 + 16;  // the largest window, with gzip's own header and trailer

}  // namespace

std::vector<uint8_t> CompressGzip(std::string_view bytes) {
  z_stream stream{};
  if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, gzipWindow, 8, Z_DEFAULT_STRATEGY) != Z_OK) throw std::bad_alloc();
  std::vector<uint8_t> packed(deflateBound(&stream, bytes.size()));
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
  stream.avail_in = static_cast<uInt>(bytes.size());
  stream.next_out = packed.data();
  stream.avail_out = static_cast<uInt>(packed.size());
  deflate(&stream, Z_FINISH);
  packed.resize(stream.total_out);
  deflateEnd(&stream);
  return packed;
}

std::string DecompressGzip(std::span<const uint8_t> member, size_t limit) {
  z_stream stream{};
  if (inflateInit2(&stream, gzipWindow) != Z_OK) throw std::bad_alloc();
  stream.next_in = const_cast<Bytef*>(member.data());
  stream.avail_in = static_cast<uInt>(member.size());
  std::string bytes;
  int state = Z_OK;
  // Asks for one byte more than `limit`. Otherwise the checksum would not be read when the member has exactly `limit` bytes.
  while (state == Z_OK && bytes.size() <= limit) {
    char part[16384];
    stream.next_out = reinterpret_cast<Bytef*>(part);
    stream.avail_out = static_cast<uInt>(std::min(sizeof part, limit + 1 - bytes.size()));
    state = inflate(&stream, Z_NO_FLUSH);
    bytes.append(part, static_cast<size_t>(reinterpret_cast<char*>(stream.next_out) - part));
  }
  inflateEnd(&stream);
  if (state != Z_OK && state != Z_STREAM_END) throw DataError("The packed data is damaged");
  bytes.resize(std::min(bytes.size(), limit));
  return bytes;
}

}  // namespace ludo
