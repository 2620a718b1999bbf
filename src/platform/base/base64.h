#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace ludo {

// The standard Base64 text of bytes, with padding.
std::string EncodeBase64(std::span<const uint8_t> bytes);
// The bytes of a Base64 text; none when `text` is not Base64.
std::optional<std::vector<uint8_t>> DecodeBase64(std::string_view text);

}  // namespace ludo
