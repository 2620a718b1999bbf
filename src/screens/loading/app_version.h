#pragma once

#include <string_view>

namespace ludo {

// Whether the running app is newer than the one that ran last. Versions are two to four numbers with dots between them. A missing number is
// lower than 0, so 1.2.0 is newer than 1.2. A text that is no version counts as older than all versions.
bool IsNewerVersion(std::string_view running, std::string_view stored);

}  // namespace ludo
