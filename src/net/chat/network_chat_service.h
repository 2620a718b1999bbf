#pragma once

#include "core/singletons/mono_singleton.h"
#include "net/chat/network_chat_runner.h"

namespace ludo {

// The app's one entry to the chat layer; it owns the runner, which does the work. It lives across scenes and counts as initialised once the
// match scene has named the player.
class NetworkChatService : public AService<NetworkChatService> {
 public:
  // The packaged file of the game's settings.
  static constexpr const char* NetworkChatSettingsName = "NetworkChatSettings";
  static constexpr const char* NetworkChatRunnerContainerName = "NetworkChatRunnerContainer";

  void Initialize() override;
  // Makes the runner ready for this player. Later calls only change the player.
  void Initialize(const std::string& userId, const ANetworkChatSettingsAsset& settings);

  ludo::NetworkChatRunner& NetworkChatRunner() const { return *networkChatRunner; }

 private:
  Ref<ludo::NetworkChatRunner> networkChatRunner;
};

}  // namespace ludo
