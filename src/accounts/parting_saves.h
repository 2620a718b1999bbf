#pragma once

#include <memory>

#include "platform/loop/task.h"

namespace ludo {

struct UserDataModel;

// A device forgets its player after a log-out, or when the player has been opened on another device. It may be the only one that knows what
// was played without a network. So it keeps the player's last save here until the backend has it.
class PartingSaves {
 public:
  static void Keep(std::shared_ptr<UserDataModel> player);
  // Sends the kept saves, and outlives a restart. Fails when a request gets no clear answer; its save then stays for the next time.
  static Task<> Deliver();
};

}  // namespace ludo
