#pragma once

#include <filesystem>

#include "platform/base/guid.h"

namespace ludo {

// An empty folder that is deleted together with its owner. Tests that run at the same time get different folders.
struct TemporaryFolder {
  TemporaryFolder() { std::filesystem::create_directories(path); }
  TemporaryFolder(const TemporaryFolder&) = delete;
  ~TemporaryFolder() { std::filesystem::remove_all(path); }
  const std::filesystem::path path = std::filesystem::temp_directory_path() / ("ludo-" + NewGuid());
};

}  // namespace ludo
