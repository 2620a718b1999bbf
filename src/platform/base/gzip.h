#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace ludo {

// The highest compression ratio that deflate reaches: packed data unpacks to at most this many times its length.
constexpr size_t GzipMaxRatio = 1032;

// Packs bytes into one gzip member.
std::vector<uint8_t> CompressGzip(std::string_view bytes);
// Unpacks a gzip member, but no more than its first `limit` bytes. Allocates memory only for bytes that it has unpacked. Throws DataError
// when the member is damaged.
std::string DecompressGzip(std::span<const uint8_t> member, size_t limit);

}  // namespace ludo
