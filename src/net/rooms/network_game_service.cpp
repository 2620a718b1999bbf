#include "net/rooms/network_game_service.h"

#include "core/singletons/main_thread_executer.h"

namespace ludo {

void NetworkGameService::Initialize() {
  // Not yet marked as initialised. The queue must have run once before the first offline room counts on the next late update.
  MainThreadExecuter::Instance();
  networkGameRunner = Object().AddChild(NetworkGameRunnerContainerName).Add<ludo::NetworkGameRunner>();
}

void NetworkGameService::Initialize(const std::string& userId, const ANetworkGameSettingsAsset& settings) {
  if (IsInitialized()) return networkGameRunner->SetUserId(userId);
  networkGameRunner->Initialize(userId, settings);
  AService::Initialize();
}

}  // namespace ludo
