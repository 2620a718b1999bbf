#include "platform/storage/disk.h"

#include <atomic>
#include <memory>
#include <mutex>

namespace ludo {
namespace {

std::atomic<bool> isWatched = false;  // never in a released game, so that a write costs nothing more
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
    std::scoped_lock lock(watcherMutex);
    watcher = currentWatcher;
  }
  return !watcher || !*watcher || (*watcher)(file);
}

}  // namespace ludo
