#pragma once

#include <string>
#include <vector>

#include "platform/base/callback.h"
#include "platform/base/ordered_map.h"
#include "platform/loop/task.h"
#include "platform/outside/outside.h"

namespace ludo {

struct PushMessage {
  std::string title, body;
  OrderedMap<std::string, std::string> data;
};

// The outside service through which messages reach the device.
class Push {
 public:
  // Raised when this device has a new address for push messages.
  Event<const std::string&> onToken;
  Event<const PushMessage&> onMessage;

  virtual ~Push() = default;
  virtual Task<> Subscribe(std::string topic) = 0;
  // Ends when the player has answered. `Device::AreNotificationsAllowed` then tells the answer.
  virtual Task<> RequestPermission() = 0;

  static std::shared_ptr<Push> StandIn();
};

// The stand-in for the service. It asks the player nothing. Messages come only from code that raises `onMessage`.
class LocalPush : public Push {
 public:
  bool works = true;  // if false, every request fails
  std::vector<std::string> topics;

  Task<> Subscribe(std::string topic) override;
  Task<> RequestPermission() override;

 private:
  static Task<> Answer(bool succeeds);
};

}  // namespace ludo
