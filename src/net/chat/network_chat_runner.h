#pragma once

#include "net/chat/network_chat_client.h"
#include "net/chat/network_chat_manager.h"
#include "net/chat/network_chat_settings_asset.h"
#include "platform/object/component.h"

namespace ludo {

// Runs the chat client in the frame loop, and passes what arrives to the game's message manager. NetworkChatService owns it; it does
// nothing before `Initialize`.
class NetworkChatRunner : public Component, public IChatListener {
 public:
  // Raised in the next update after a change of the status.
  Event<ENetworkChatConnectionStatus> onConnectionStatusChanged;

  // Makes the client and the game's manager. `userId` is the player of this device.
  void Initialize(const std::string& userId, const ANetworkChatSettingsAsset& settings);
  // The new user id or region takes effect with the next connection.
  void SetUserId(const std::string& userId) { networkChatClient->userId = userId; }
  void SetRegion(const std::string& region) { networkChatClient->ChatRegion = region; }

  bool ConnectedToMaster() const { return connectedToMaster; }
  // Null before `Initialize`.
  const std::shared_ptr<ANetworkChatManager>& ChatManager() const { return chatManager; }

  // Each task ends with whether the request has succeeded, after a minute at the latest.
  Task<bool> ConnectToMaster() { return networkChatClient->ConnectToMaster(appId, appVersion); }
  Task<bool> DisconnectFromMaster() { return networkChatClient->DisconnectFromMaster(); }
  Task<bool> SubscribeToChannel(const NetworkChatArgs& args) { return networkChatClient->Subscribe(args, args.IsOffline); }
  Task<bool> UnsubscribeFromChannel(const std::string& channel) { return networkChatClient->Unsubscribe(channel); }

  bool SendPublicMessage(const std::string& channel, const NetworkChatMessage& message);
  bool SendIndividualMessage(const std::string& target, const NetworkChatMessage& message);
  // Subscribes to these channels and follows these users; empty names are skipped.
  void RestoreSavedState(std::vector<std::string> userChannels, std::vector<std::string> userFriends);
  // Handles all messages that have arrived. Every frame calls this.
  void UpdateService();

  void DebugReturn(LogLevel level, const std::string& message) override;
  void OnDisconnected() override { networkChatClient->OnDisconnectedRaised(); }
  void OnConnected() override;
  void OnChatStateChange(ENetworkChatConnectionStatus state) override;
  void OnGetMessages(const std::string& channelName, const std::vector<std::string>& senders,
                     const std::vector<std::string>& messages) override;
  void OnPrivateMessage(const std::string& sender, const std::string& message, const std::string& channelName) override;
  void OnSubscribed(const std::vector<std::string>& channels, const std::vector<bool>& results) override;
  void OnUnsubscribed(const std::vector<std::string>&) override { networkChatClient->OnUnsubscribeRaised(); }
  void OnStatusUpdate(const std::string& user, int status, bool gotMessage, const std::string& message) override;
  void OnUserSubscribed(const std::string& channel, const std::string& user) override { chatManager->NewUserSubscribed(channel, user); }
  void OnUserUnsubscribed(const std::string& channel, const std::string& user) override { chatManager->UserUnsubscribed(channel, user); }

  void OnUpdate() override { UpdateService(); }
  void OnAppQuit() override { OnDestroy(); }
  void OnDestroy() override;

 private:
  bool connectedToMaster = false;
  std::string appId, appVersion;
  std::shared_ptr<NetworkChatClient> networkChatClient;
  std::shared_ptr<ANetworkChatManager> chatManager;
};

}  // namespace ludo
