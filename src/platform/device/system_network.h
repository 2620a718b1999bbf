#pragma once

#include "platform/device/device.h"

namespace ludo {

// Reads the state of the network from the system, and passes it to `Device::Network`.
class SystemNetwork {
 public:
  // Looks for a connected interface whose address reaches beyond this device. Sends nothing.
  static Reachability Ask();
  // Keeps `Device::Network` up to date for the rest of this app life.
  static void Follow();
};

}  // namespace ludo
