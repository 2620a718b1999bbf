#include "net/chat/network_chat_service.h"

#include "core/singletons/main_thread_executer.h"

namespace ludo {

void NetworkChatService::Initialize() {
  // The other `Initialize` marks the service as initialised. `MainThreadExecuter` is made here, because it must have run once before an
  // offline channel gets its first answer in a late update.
  MainThreadExecuter::Instance();
  networkChatRunner = Object().AddChild(NetworkChatRunnerContainerName).Add<ludo::NetworkChatRunner>();
}

void NetworkChatService::Initialize(const std::string& userId, const ANetworkChatSettingsAsset& settings) {
  if (IsInitialized()) return networkChatRunner->SetUserId(userId);
  networkChatRunner->Initialize(userId, settings);
  AService::Initialize();
}

}  // namespace ludo
