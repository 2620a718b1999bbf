#pragma once

#include <string_view>

namespace ludo {

// Whether the app that runs is newer than the one that ran last. Versions are two to four numbers with dots between them, and a missing
// part counts less than any other: 1.2.0 is newer than 1.2. A stored text that is no version is older; a running one never is newer.
bool IsNewerVersion(std::string_view running, std::string_view stored);

}  // namespace ludo
