#pragma once

#include "net/chat/network_chat_manager.h"
#include "net/chat/network_chat_settings_asset.h"

namespace ludo {

// The game's message manager. A player's device may send that player's messages and those of bots, because bots have no connection of their
// own.
class LudoNetworkChatManager : public ANetworkChatManager {
 public:
  using ANetworkChatManager::ANetworkChatManager;
  void OnDebugError(const std::string& message) override;

 protected:
  bool MaySend(const std::string& sender, const NetworkChatMessage& message) const override;
};

// Makes the game's message manager for the chat service.
class LudoNetworkChatBuilder : public INetworkChatBuilder {
 public:
  std::shared_ptr<ANetworkChatManager> CreateNetworkChatManager(NetworkChatRunner& runner) override;
  // The game stores neither channels nor friends for the chat.
  virtual std::vector<std::string> GetUserChannels() { return {}; }
  virtual std::vector<std::string> GetUserFriends() { return {}; }
};

// The game's settings for the chat service.
struct LudoNetworkChatSettings : ANetworkChatSettingsAsset {
  LUDO_RECORD(LudoNetworkChatSettings)
  // The settings that come with the app.
  static std::shared_ptr<LudoNetworkChatSettings> Load();
  std::shared_ptr<INetworkChatBuilder> GetNetworkChatBuilder() const override { return std::make_shared<LudoNetworkChatBuilder>(); }
};

}  // namespace ludo
