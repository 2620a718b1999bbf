/*
 * Connects the chat client with the game's message manager. Messages leave as JSON through the
 * client, whose callbacks come back here: answers to requests go on to the client's events,
 * received messages and news of users to the manager. Initialize must come first, since sends and
 * callbacks use these objects without a null check.
 */
#include "net/chat/network_chat_runner.h"

#include "core/singletons/main_thread_executer.h"
#include "platform/record/record_json.h"

namespace ludo {

void NetworkChatRunner::Initialize(const std::string& userId, const ANetworkChatSettingsAsset& settings) {
  const std::shared_ptr<INetworkChatBuilder> builder = settings.GetNetworkChatBuilder();
  appId = settings.appId;
  appVersion = settings.appVersion;
  networkChatClient = std::make_shared<NetworkChatClient>(*this, *makeChatTransport ? (*makeChatTransport)() : nullptr, userId);
  // SetRegion writes to the client, so the client must exist by now. The manager is made last
  // because it is given this runner, which can then already serve its calls.
  SetRegion(settings.region);
  chatManager = builder->CreateNetworkChatManager(*this);
}

bool NetworkChatRunner::SendPublicMessage(const std::string& channel, const NetworkChatMessage& message) {
  return networkChatClient->SendPublicMessage(channel, WriteJson(message, JsonForm::FieldNames));
}

bool NetworkChatRunner::SendIndividualMessage(const std::string& target, const NetworkChatMessage& message) {
  return networkChatClient->SendIndividualMessage(target, WriteJson(message, JsonForm::FieldNames));
}

void NetworkChatRunner::RestoreSavedState(std::vector<std::string> userChannels, std::vector<std::string> userFriends) {
  std::erase(userChannels, "");
  std::erase(userFriends, "");
  // Calls the request itself rather than Subscribe, so no task waits for the answer and the
  // offline flag stays as it is.
  for (const std::string& channel : userChannels) networkChatClient->RequestSubscribe(channel, 0, 0);
  networkChatClient->AddFriends(userFriends);
}

void NetworkChatRunner::UpdateService() {
  // Frames can pass before Initialize has made the client.
  if (networkChatClient) networkChatClient->Service();
}

void NetworkChatRunner::OnDestroy() {
  // OnAppQuit also leads here, so Close may be called twice.
  if (networkChatClient) networkChatClient->Close();
}

// --- what the client tells ---

void NetworkChatRunner::DebugReturn(LogLevel level, const std::string& message) {
  Log::Write(level, message);
  if (level == LogLevel::Error) chatManager->OnDebugError(message);
}

void NetworkChatRunner::OnConnected() {
  networkChatClient->SetOnlineStatus(ChatClient::StatusOnline);
  networkChatClient->OnConnectedRaised();
}

void NetworkChatRunner::OnChatStateChange(ENetworkChatConnectionStatus state) {
  if (state == ENetworkChatConnectionStatus::ConnectedToNameServer) connectedToMaster = true;
  if (state == ENetworkChatConnectionStatus::Disconnected) connectedToMaster = false;
  // The flag changes at once, but the event waits for an update. If ConnectedToNameServer and
  // Disconnected both arrive before it, listeners hear of the first while the flag is already
  // false.
  if (MainThreadExecuter* executer = MainThreadExecuter::Instance())
    executer->ExecuteInUpdate(Callback<void()>(this, [this, state] { onConnectionStatusChanged.Raise(state); }));
}

void NetworkChatRunner::OnGetMessages(const std::string& channelName, const std::vector<std::string>& senders,
                                      const std::vector<std::string>& messages) {
  chatManager->NewMessagesReceived(channelName, senders, messages);
}

void NetworkChatRunner::OnPrivateMessage(const std::string& sender, const std::string& message, const std::string& channelName) {
  chatManager->NewIndividualMessageReceived(sender, message, channelName);
}

void NetworkChatRunner::OnSubscribed(const std::vector<std::string>&, const std::vector<bool>& results) {
  // Requests name one channel at a time, so the first result decides; an empty list counts as
  // failure.
  networkChatClient->OnSubscribeRaised(!results.empty() && results.front());
}

void NetworkChatRunner::OnStatusUpdate(const std::string& user, int status, bool gotMessage, const std::string& message) {
  chatManager->UserStatusUpdated(user, status, gotMessage, message);
}

}  // namespace ludo
