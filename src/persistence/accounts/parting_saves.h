#pragma once

#include "platform/loop/task.h"

namespace ludo {

struct UserData;

// A log-out makes the device forget its player, whose account may lack what was played without a network. Their last save stays here,
// outside all that is forgotten, until the backend has it or says that they play elsewhere by now.
class PartingSaves {
 public:
  static void Keep(const UserData& player);
  // Sends what is kept, and outlives a restart. Fails when a request gets no verdict; its save then stays for the next time.
  static Task<> Deliver();
};

}  // namespace ludo
