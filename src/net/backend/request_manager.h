#pragma once

#include <memory>
#include <string>

#include "platform/loop/task.h"

namespace ludo {

struct UserDataModel;

// Requests to the game's backend. For now nothing leaves the device.
class RequestManager {
 public:
  // Writes the whole player to the cache and sends it. Does nothing before there is a player.
  static Task<> SaveUserDataAsync();
  // Only sends it.
  static Task<> SaveUserDataAsync(std::shared_ptr<UserDataModel> userDataModel);
  static Task<> SaveUserLevelAsync();
  static Task<> SetLastUncompleteRoomId(std::string userId, std::string lastUncompleteRoomId);
};

}  // namespace ludo
