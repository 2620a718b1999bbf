#include "net/chat/network_chat_service.h"

#include "core/singletons/main_thread_executer.h"

namespace ludo {

void NetworkChatService::Initialize() {
  // Not yet marked as initialised. The queue must have run once before the first offline channel counts on the next late update.
  MainThreadExecuter::Instance();
  networkChatRunner = Object().AddChild(NetworkChatRunnerContainerName).Add<ludo::NetworkChatRunner>();
}

void NetworkChatService::Initialize(const std::string& userId, const ANetworkChatSettingsAsset& settings) {
  if (IsInitialized()) return networkChatRunner->SetUserId(userId);
  networkChatRunner->Initialize(userId, settings);
  AService::Initialize();
}

}  // namespace ludo
