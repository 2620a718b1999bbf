#pragma once

#include "net/chat/network_chat_manager.h"
#include "net/chat/network_chat_settings_asset.h"

namespace ludo {

// The game's message manager. Besides their own messages, players may send those of the bots, which have no connection.
class LudoNetworkChatManager : public ANetworkChatManager {
 public:
  using ANetworkChatManager::ANetworkChatManager;
  void OnDebugError(const std::string& message) override;

 protected:
  bool MaySend(const std::string& sender, const NetworkChatMessage& message) const override;
};

// Gives the chat's runner the game's own manager.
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
