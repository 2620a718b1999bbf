#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace ludo {

enum class Reachability { NotReachable, ReachableViaCarrierDataNetwork, ReachableViaLocalAreaNetwork };

// Facilities of the phone beyond screen, input and sound. Without a window, the clipboard lives in memory, so that tests can use it.
class Device {
 public:
  static std::string ClipboardText();
  static void SetClipboardText(std::string_view text);
  // Opens a web address outside the game. Only http and https addresses are opened.
  static void OpenUrl(std::string_view url);

  // The state of the network as the system reports it. No request is sent.
  static Reachability Network();
  static void SetNetwork(Reachability state);
  // Whether the system lets the game show notifications. A desktop always does.
  static bool AreNotificationsAllowed();

  // Memory in kilobytes, 0 when unknown: what the program has taken for its own data, all that its process uses, what the machine has free,
  // and what it has in all.
  static int64_t ReservedMemoryKb();
  static int64_t ProcessMemoryKb();
  static int64_t AvailableMemoryKb();
  static int64_t TotalMemoryKb();

  // The folder for everything the game stores, without a separator at the end. Empty in memory-only runs.
  static const std::string& DataFolder();
  static void SetDataFolder(std::string folder);
  static std::string AppVersion();
  static bool IsIPhone();
};

}  // namespace ludo
