#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace ludo {

// Deflate never packs tighter than this, so packed data of a given length can't hold more than so many times as much.
constexpr size_t GzipMaxRatio = 1032;

// Packs bytes into one gzip member.
std::vector<uint8_t> CompressGzip(std::string_view bytes);
// The first `limit` bytes that a gzip member holds, or all when there are fewer. Takes memory only as they come. Throws DataError when the
// member is damaged.
std::string DecompressGzip(std::span<const uint8_t> member, size_t limit);

}  // namespace ludo
