#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace ludo {

enum class Reachability { NotReachable, ReachableViaCarrierDataNetwork, ReachableViaLocalAreaNetwork };

// Facilities of the phone beyond screen, input and sound. Without a window, the clipboard and the settings live in memory, where tests
// read and set them.
class Device {
 public:
  static std::string ClipboardText();
  static void SetClipboardText(std::string_view text);
  // Opens a web address outside the game. Only http and https addresses are opened.
  static void OpenUrl(std::string_view url);

  // The state of the network as the system reports it. No request is sent.
  static Reachability Network();
  static void SetNetwork(Reachability state);
  // A desktop never forbids them.
  static bool AreNotificationsAllowed();

  // The next four are in kilobytes: taken by the program for its own data, used by this process, still free, and in all; 0 when unknown.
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
