#pragma once

#include <string>
#include <vector>

#include "core/singletons/mono_singleton.h"
#include "platform/outside/push.h"

namespace ludo {

enum class EPushOperationType { SubscribeToTopic, RequestPermission };

// Connects the game to push messages: once the outside services work, it listens, subscribes to topics and asks for the permission to show
// notifications. A restart of the game ends it.
class NotificationService : public AService<NotificationService> {
 public:
  using TokenCallback = Callback<void(Push& sender, const std::string& token)>;
  using MessageCallback = Callback<void(Push& sender, const PushMessage& message)>;

  // The service is on when `serviceStatuses` lists it, whatever the value. `onPermissionRequested` is told whether the player could be
  // asked, not what the player answered.
  void Init(const OrderedMap<std::string, bool>& serviceStatuses, Callback<void(bool)> onPermissionRequested,
            TokenCallback onToken = nullptr, MessageCallback onMessage = nullptr, std::vector<std::string> topicsToSubscribe = {});

  void OnDestroy() override;

 private:
  void StartListening();
  void OnTokenReceived(const std::string& token);
  void OnMessageReceived(const PushMessage& message);
  // Logs how the operation ended, and tells whether it succeeded.
  static Task<> Report(EPushOperationType type, Task<> operation, Callback<void(bool)> done);

  bool serviceEnabled = false;
  Callback<void(bool)> requestPermissionCompleteCallback;
  TokenCallback tokenReceivedCallback;
  MessageCallback messageReceivedCallback;
  std::vector<std::string> topics;
};

}  // namespace ludo
