#pragma once

#include <memory>
#include <string>

#include "platform/loop/task.h"

namespace ludo {

struct UserDataModel;

// A device forgets its player after a log-out, or when the player has been opened on another device. It may be the only one that knows what
// was played without a network. So it keeps the player's last save here until the backend has it, and their id for good.
class PartingSaves {
 public:
  // Only for a player with a log-in, who can come back.
  static void Keep(std::shared_ptr<UserDataModel> player);
  // Whether a save of this player was ever kept here.
  static bool HasLeft(const std::string& userId);
  // Sends the kept saves, and outlives a restart. Fails when a request gets no clear answer; its save then stays for the next time.
  static Task<> Deliver();
};

}  // namespace ludo
