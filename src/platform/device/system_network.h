#pragma once

#include "platform/device/device.h"

namespace ludo {

// The network as the system has it, which `Device::Network` knows nothing of by itself.
class SystemNetwork {
 public:
  // By the interfaces that are connected and have an address that leads somewhere. Sends nothing.
  static Reachability Ask();
  // Keeps `Device::Network` up to date for the rest of this app life.
  static void Follow();
};

}  // namespace ludo
