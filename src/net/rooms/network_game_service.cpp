#include "net/rooms/network_game_service.h"

#include "core/singletons/main_thread_executer.h"

namespace ludo {

void NetworkGameService::Initialize() {
  // The other `Initialize` marks the service as initialised. `MainThreadExecuter` is made here, because it must have run once before an
  // offline room begins in a late update.
  MainThreadExecuter::Instance();
  networkGameRunner = Object().AddChild(NetworkGameRunnerContainerName).Add<ludo::NetworkGameRunner>();
}

void NetworkGameService::Initialize(const std::string& userId, const ANetworkGameSettingsAsset& settings) {
  if (IsInitialized()) return networkGameRunner->SetUserId(userId);
  networkGameRunner->Initialize(userId, settings);
  AService::Initialize();
}

}  // namespace ludo
