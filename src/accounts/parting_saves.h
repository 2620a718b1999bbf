#pragma once

#include <memory>
#include <string>

#include "platform/loop/task.h"

namespace ludo {

struct UserDataModel;

// Keeps the last save of a player who has left this device: after a log-out, or because the player has been opened on another device. Only
// this device may know what they played without a network. So the save stays here until the backend has it. The player's id stays for good.
class PartingSaves {
 public:
  // Keeps this save. Call it only for a player with a log-in, because a player without one can't come back.
  static void Keep(std::shared_ptr<UserDataModel> player);
  // Whether a save of this player was ever kept here.
  static bool HasLeft(const std::string& userId);
  // Sends the kept saves to the backend. A restart of the app doesn't interrupt this. Throws when a request gets no clear answer; that save
  // is then sent again next time.
  static Task<> Deliver();
};

}  // namespace ludo
