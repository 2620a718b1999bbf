/*
 * Answers from free space and an optional watcher whether a file may be written; the watcher can
 * be set on one thread while others ask.
 */
#include "platform/storage/disk.h"

#include <atomic>
#include <memory>
#include <mutex>

namespace ludo {
namespace {

std::atomic<bool> isWatched = false;  // true only in tests, so that writes in the released game need no lock
std::mutex watcherMutex;
std::shared_ptr<const Disk::Watcher> currentWatcher;

}  // namespace

void Disk::SetWatcher(Watcher watcher) {
  std::scoped_lock lock(watcherMutex);
  isWatched = watcher != nullptr;
  currentWatcher = std::make_shared<const Watcher>(std::move(watcher));
}

bool Disk::Admits(const std::filesystem::path& file) {
  if (!isWatched) return true;
  std::shared_ptr<const Watcher> watcher;
  {
    // Takes only a share of the watcher under the lock and calls it afterwards, so it may take
    // long or set another watcher without a deadlock, and lives until its call ends.
    std::scoped_lock lock(watcherMutex);
    watcher = currentWatcher;
  }
  return !watcher || !*watcher || (*watcher)(file);
}

bool Disk::HasRoom(const std::filesystem::path& file) {
  // In bytes, so 1 MiB.
  constexpr uintmax_t room = 1 << 20;
  std::error_code unknown;
  const std::filesystem::space_info disk = std::filesystem::space(file.parent_path(), unknown);
  // A disk whose free space can't be found out counts as having room.
  return Admits(file) && (unknown || disk.available >= room);
}

}  // namespace ludo
