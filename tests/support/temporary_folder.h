#pragma once

#include <filesystem>

#include "platform/base/guid.h"

namespace ludo {

// An empty folder that goes with its owner, and that no test which runs at the same time has too.
struct TemporaryFolder {
  TemporaryFolder() { std::filesystem::create_directories(path); }
  TemporaryFolder(const TemporaryFolder&) = delete;
  ~TemporaryFolder() { std::filesystem::remove_all(path); }
  const std::filesystem::path path = std::filesystem::temp_directory_path() / ("ludo-" + NewGuid());
};

}  // namespace ludo
