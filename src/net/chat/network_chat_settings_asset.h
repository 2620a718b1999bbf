#pragma once

#include <memory>

#include "platform/record/record.h"

namespace ludo {

class ANetworkChatManager;
class NetworkChatRunner;

// Makes the game's own message manager for the chat layer.
class INetworkChatBuilder {
 public:
  virtual ~INetworkChatBuilder() = default;
  virtual std::shared_ptr<ANetworkChatManager> CreateNetworkChatManager(NetworkChatRunner& runner) = 0;
};

// Base of the game's settings for the chat service. The game reads its own from the packaged file of `NetworkChatSettingsName`.
struct ANetworkChatSettingsAsset : Record {
  LUDO_RECORD(ANetworkChatSettingsAsset)
  std::string appId, appVersion;
  std::string region;  // used until the runner is given another one
  virtual std::shared_ptr<INetworkChatBuilder> GetNetworkChatBuilder() const = 0;
};

}  // namespace ludo
