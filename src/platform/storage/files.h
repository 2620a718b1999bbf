#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace ludo {

// The whole content of a file; none when there is no such file or it can't be read.
std::optional<std::string> ReadFile(const std::filesystem::path& file);

// Replaces a file so that after a crash or a full disk either the old or the new content is there, never a part of it. Only the system user
// who runs the program can read the file. Creates missing folders. Throws std::filesystem::filesystem_error when the content can't be
// written; the old file then stays.
void ReplaceFile(const std::filesystem::path& file, std::string_view content);

}  // namespace ludo
