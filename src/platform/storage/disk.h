#pragma once

#include <filesystem>
#include <functional>

namespace ludo {

// The device's storage. Code that writes to it asks here before each write. Tests watch the writes, and refuse them as a full disk does.
class Disk {
 public:
  // Decides whether `file` may be written. Called right before the write, on the thread that writes.
  using Watcher = std::function<bool(const std::filesystem::path& file)>;
  // Sets the watcher for all app lives of the process. Pass null to remove it.
  static void SetWatcher(Watcher watcher);
  static bool Admits(const std::filesystem::path& file);
  // Whether the disk that holds `file` has more free room than the game writes in a frame.
  static bool HasRoom(const std::filesystem::path& file);
};

}  // namespace ludo
