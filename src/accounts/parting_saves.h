#pragma once

#include <memory>

#include "platform/loop/task.h"

namespace ludo {

struct UserDataModel;

// A device that forgets its player, by a log-out or because they have been opened elsewhere, may be the only one that knows what was
// played without a network. Their last save stays here, outside all that is forgotten, until the backend has it, or what it takes from a
// former device.
class PartingSaves {
 public:
  static void Keep(std::shared_ptr<UserDataModel> player);
  // Sends what is kept, and outlives a restart. Fails when a request gets no verdict; its save then stays for the next time.
  static Task<> Deliver();
};

}  // namespace ludo
