/*
 * Answers questions about the machine from three sources: SDL for clipboard, web addresses and
 * platform, Linux's /proc tables for memory, and one shared state for what other code has set. The
 * network state and the data folder are only stored here, so they are as current as the last call
 * of their setters.
 */
#include "platform/device/device.h"

#include <SDL2/SDL.h>

#include <fstream>

#include "platform/base/app_static.h"
#include "platform/base/log.h"

namespace ludo {
namespace {

struct DeviceState {
  std::string clipboard, dataFolder;
  Reachability network = Reachability::ReachableViaLocalAreaNetwork;
};

AppStatic<DeviceState> device;

bool HasWindowSystem() { return SDL_WasInit(SDL_INIT_VIDEO) != 0; }

// Reads the number in a line "Name:  123 kB" of one of the system's memory tables.
int64_t ReadKilobytes(const char* file, std::string_view name) {
  // A file that can't be opened yields no lines, and so ends in the same warning and 0 as a
  // missing name.
  std::ifstream table(file);
  // The name must include its colon, because the number is read right behind it: "VmRSS:   2048
  // kB" gives 2048. The blanks are skipped, and reading stops before "kB".
  for (std::string line; std::getline(table, line);)
    if (line.starts_with(name)) return std::strtoll(line.c_str() + name.size(), nullptr, 10);
  Log::Warning("The system does not tell its " + std::string(name) + " in " + file);
  return 0;
}

}  // namespace

std::string Device::ClipboardText() {
  if (!HasWindowSystem()) return device->clipboard;
  char* text = SDL_GetClipboardText();
  std::string copy = text ? text : "";
  SDL_free(text);
  return copy;
}

void Device::SetClipboardText(std::string_view text) {
  // Stored first because SDL needs a text that ends in a zero, which a string_view doesn't
  // promise.
  device->clipboard = text;
  if (HasWindowSystem()) SDL_SetClipboardText(device->clipboard.c_str());
}

void Device::OpenUrl(std::string_view url) {
  if (!url.starts_with("https://") && !url.starts_with("http://")) return Log::Warning("[Device] Not a web address: " + std::string(url));
  Log::Info("[Device] Open " + std::string(url));
  if (HasWindowSystem()) SDL_OpenURL(std::string(url).c_str());
}

bool Device::IsIPhone() { return std::string_view(SDL_GetPlatform()) == "iOS"; }

Reachability Device::Network() { return device->network; }
void Device::SetNetwork(Reachability state) { device->network = state; }
bool Device::AreNotificationsAllowed() { return true; }

int64_t Device::ProcessMemoryKb() { return ReadKilobytes("/proc/self/status", "VmRSS:"); }
// RssAnon leaves out the pages that are backed by files or shared memory, which VmRSS includes.
int64_t Device::ReservedMemoryKb() { return ReadKilobytes("/proc/self/status", "RssAnon:"); }
int64_t Device::AvailableMemoryKb() { return ReadKilobytes("/proc/meminfo", "MemAvailable:"); }
int64_t Device::TotalMemoryKb() { return ReadKilobytes("/proc/meminfo", "MemTotal:"); }

const std::string& Device::DataFolder() { return device->dataFolder; }
void Device::SetDataFolder(std::string folder) { device->dataFolder = std::move(folder); }
std::string Device::AppVersion() { return "1.1.0"; }

}  // namespace ludo
