/*
 * Connects the game's callbacks to push messages once the cloud core has been initialised. `Init`
 * stores the callbacks and topics, then starts listening at once or when the core raises its
 * event. From then on, tokens and messages go to the stored callbacks together with the `Push`
 * object.
 */
#include "services/push/notification_service.h"

#include "platform/base/errors.h"
#include "services/cloud/cloud_core_service.h"

namespace ludo {

void NotificationService::Init(const OrderedMap<std::string, bool>& serviceStatuses, Callback<void(bool)> onPermissionRequested,
                               TokenCallback onToken, MessageCallback onMessage, std::vector<std::string> topicsToSubscribe) {
  serviceEnabled = serviceStatuses.Contains("firebase_cloud_messages_enabled");
  if (!serviceEnabled) return;
  // All of this must be stored before the core's state is checked, because `StartListening` may
  // run inside this very call and uses the topics and the permission callback.
  requestPermissionCompleteCallback = std::move(onPermissionRequested);
  tokenReceivedCallback = std::move(onToken);
  messageReceivedCallback = std::move(onMessage);
  topics = std::move(topicsToSubscribe);
  CloudCoreService& gate = *CloudCoreService::Instance();
  if (gate.InitState() == EInitState::Succeeded)
    StartListening();
  else
    gate.OnInit.AddOnce({this, &NotificationService::StartListening});
}

void NotificationService::StartListening() {
  Push& push = Outside<Push>::Get();
  push.onToken.AddOnce({this, &NotificationService::OnTokenReceived});
  push.onMessage.AddOnce({this, &NotificationService::OnMessageReceived});
  // Nothing here is awaited, so a topic that fails holds back neither the other topics nor the
  // permission request.
  for (const std::string& topic : topics) Report(EPushOperationType::SubscribeToTopic, push.Subscribe(topic), nullptr).RunWithoutAwait();
  Report(EPushOperationType::RequestPermission, push.RequestPermission(),
         {this, [this](bool succeeded) { requestPermissionCompleteCallback(succeeded); }})
      .RunWithoutAwait();
}

Task<> NotificationService::Report(EPushOperationType type, Task<> operation, Callback<void(bool)> done) {
  bool succeeded = false;
  std::string status = "completed successfully!";
  try {
    co_await operation;
    succeeded = true;
  } catch (const std::exception&) {
    // A cancelled and a failed operation both arrive as an exception, so the task itself is asked
    // which it was. Either way `succeeded` stays false.
    status = operation.IsCancelled() ? "canceled!" : "faulted!";
  }
  Log::Info((type == EPushOperationType::SubscribeToTopic ? "[Push] SubscribeToTopic " : "[Push] RequestPermission ") + status);
  done(succeeded);
}

void NotificationService::OnTokenReceived(const std::string& token) { tokenReceivedCallback(Outside<Push>::Get(), token); }

void NotificationService::OnMessageReceived(const PushMessage& message) { messageReceivedCallback(Outside<Push>::Get(), message); }

void NotificationService::OnDestroy() {
  // A service that is off has added no listeners, so there are none to remove.
  if (!serviceEnabled) return;
  Push& push = Outside<Push>::Get();
  push.onToken.Remove({this, &NotificationService::OnTokenReceived});
  push.onMessage.Remove({this, &NotificationService::OnMessageReceived});
}

}  // namespace ludo
