#pragma once

#include <filesystem>

namespace ludo {

// Keeps other programs out of a data folder for as long as it exists. The system lets go of it when the program ends, however it ends.
class FolderLock {
 public:
  // Creates the folder if need be. Throws StorageError when another program has it, or it can't be written.
  explicit FolderLock(const std::filesystem::path& folder);
  ~FolderLock();
  FolderLock(const FolderLock&) = delete;

 private:
  int file;
};

}  // namespace ludo
