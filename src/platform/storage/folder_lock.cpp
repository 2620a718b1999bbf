/*
 * Holds a data folder by a system lock on a file named `lock` inside it, from the constructor
 * until the destructor closes that file.
 */
#include "platform/storage/folder_lock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>

#include "platform/base/errors.h"

namespace ludo {

FolderLock::FolderLock(const std::filesystem::path& folder) {
  std::error_code error;
  std::filesystem::create_directories(folder, error);
  // With `O_CLOEXEC`, a program started from this one doesn't inherit the open file, which would
  // keep the folder locked after this one has ended.
  file = error ? -1 : open((folder / "lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  if (file < 0)
    throw StorageError("Nothing can be kept in " + folder.string() + ": " + (error ? error.message() : std::strerror(errno)) + ".");
  if (flock(file, LOCK_EX | LOCK_NB) == 0) return;
  if (errno != EWOULDBLOCK) return;  // this file system has no locks, so the folder is used without one
  // The destructor doesn't run when the constructor throws, so the file is closed here.
  close(file);
  throw StorageError("Another program is running with the data in " + folder.string() + ". End it, or name another folder with --data.");
}

FolderLock::~FolderLock() { close(file); }

}  // namespace ludo
