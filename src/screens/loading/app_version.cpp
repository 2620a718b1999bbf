/*
 * Turns version texts into lists of numbers and compares these from the left, so 1.10 is newer
 * than 1.9.
 */
#include "screens/loading/app_version.h"

#include <charconv>
#include <vector>

namespace ludo {
namespace {

// Empty when the text is no version.
std::vector<unsigned> VersionParts(std::string_view text) {
  std::vector<unsigned> parts;
  for (const char *at = text.data(), *end = at + text.size();; at++) {
    // Empty parts, signs and numbers too large for unsigned fail here, so 1..2 is no version.
    const auto read = std::from_chars(at, end, parts.emplace_back());
    at = read.ptr;
    if (read.ec != std::errc() || (at != end && *at != '.')) return {};
    if (at == end) return parts.size() >= 2 && parts.size() <= 4 ? parts : std::vector<unsigned>();
  }
}

}  // namespace

bool IsNewerVersion(std::string_view running, std::string_view stored) { return VersionParts(running) > VersionParts(stored); }

}  // namespace ludo
