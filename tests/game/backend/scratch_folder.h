#pragma once

#include <filesystem>

#include "platform/base/guid.h"

namespace ludo {

// A folder of one test's own.
struct ScratchFolder {
  ScratchFolder() { std::filesystem::create_directories(path); }
  ~ScratchFolder() { std::filesystem::remove_all(path); }
  const std::filesystem::path path = std::filesystem::temp_directory_path() / ("ludo-" + NewGuid());
};

}  // namespace ludo
