#include "net/rooms/network_game_client.h"

#include "core/singletons/main_thread_executer.h"
#include "core/util/async_event.h"
#include "net/rooms/network_game_runner.h"

namespace ludo {

NetworkGameClient::NetworkGameClient(NetworkGameRunner& runner, std::shared_ptr<INetworkGameBuilder> builder,
                                     std::unique_ptr<IRoomsTransport> transport)
    : RoomsClient(runner, std::move(transport)),
      networkGameBuilder(std::move(builder)),
      onNetworkGameEvent(&runner, &NetworkGameRunner::OnNetworkGameEvent) {
  MakeLocalPlayer();
  onErrorReceived.Add({&runner, [&runner](const std::string& message) { runner.OnDebugError(message); }});
}

void NetworkGameClient::DebugReturn(LogLevel level, const std::string& message) {
  if (level == LogLevel::Error)
    onErrorReceived.Raise(message);
  else
    Log::Info(message);
}

std::shared_ptr<RealtimePlayer> NetworkGameClient::MakePlayer(const std::string& name, int actorNumber, bool isLocal,
                                                              const PropertyTable& properties) {
  return networkGameBuilder->CreateNetworkGamePlayer(name, actorNumber, isLocal, properties, onNetworkGameEvent);
}

std::shared_ptr<RealtimeRoom> NetworkGameClient::MakeRoom(const std::string& name, const NetworkRoomOptions& options, bool isOffline) {
  return networkGameBuilder->CreateNetworkGameRoom(name, options, isOffline, onNetworkGameEvent);
}

Task<bool> NetworkGameClient::AnswerTo(bool isAccepted, Event<bool> NetworkGameClient::*answer) {
  if (!isAccepted) co_return false;
  AsyncEvent<bool> next(RequestTimeoutInSeconds);
  (this->*answer).Add(next.Handler());
  bool hasSucceeded = false;
  try {
    Task<bool> waiting = next.ExecuteAsync();
    hasSucceeded = co_await waiting;
  } catch (const OperationCancelledError&) {
    // No answer in time.
  }
  (this->*answer).Remove(next.Handler());
  co_return hasSucceeded;
}

// Leaving comes last: who waited for it may go on by connecting anew.
void NetworkGameClient::FailWaitingOperations() {
  onConnectedToMaster.Raise(false);
  if (isRoomOffline) return;
  onJoinedRoom.Raise(false);
  onLeftRoom.Raise(false);
}

Task<bool> NetworkGameClient::GetRegions() { return AnswerTo(RequestRegions(), &NetworkGameClient::onRegionsReceived); }

Task<bool> NetworkGameClient::ConnectToMaster(const std::string& region) {
  return AnswerTo(RequestConnect(region), &NetworkGameClient::onConnectedToMaster);
}

Task<bool> NetworkGameClient::DisconnectFromMaster() {
  return AnswerTo(RequestDisconnect(EDisconnectionReason::DisconnectByClientLogic), &NetworkGameClient::onDisconnectedFromMaster);
}

Task<bool> NetworkGameClient::FindFriends(const std::vector<std::string>& friendsToFind) {
  return AnswerTo(RequestFriends(friendsToFind), &NetworkGameClient::onFindFriends);
}

Task<bool> NetworkGameClient::WebRpc(const std::string& uriPath, const PropertyTable& parameters) {
  return Task<bool>::FromResult(RequestWebRpc(uriPath, parameters));
}

Task<bool> NetworkGameClient::CreateRoom(const std::string& name, const NetworkRoomOptions& options, bool isOffline) {
  isRoomOffline = isOffline;
  if (isOffline) InLateUpdate([this, name, options] { EnterOfflineRoom(name, options); });
  return AnswerTo(isOffline || RequestCreateRoom(name, options), &NetworkGameClient::onJoinedRoom);
}

Task<bool> NetworkGameClient::JoinRoom(const std::string& name) {
  isRoomOffline = false;
  return AnswerTo(RequestJoinRoom(name), &NetworkGameClient::onJoinedRoom);
}

Task<bool> NetworkGameClient::RejoinRoom(const std::string& name) {
  isRoomOffline = false;
  return AnswerTo(RequestRejoinRoom(name), &NetworkGameClient::onJoinedRoom);
}

Task<bool> NetworkGameClient::CreateOrJoinRoom(const PropertyTable& expected, const std::string& name, const NetworkRoomOptions& options) {
  isRoomOffline = false;
  return AnswerTo(RequestJoinRandomOrCreateRoom(expected, name, options), &NetworkGameClient::onJoinedRoom);
}

Task<bool> NetworkGameClient::LeaveRoom(bool becomeInactive) {
  if (isRoomOffline) InLateUpdate([this] { LeaveOfflineRoom(); });
  return AnswerTo(isRoomOffline || RequestLeaveRoom(becomeInactive), &NetworkGameClient::onLeftRoom);
}

bool NetworkGameClient::CloseRoom() {
  if (!CurrentRoom()) return false;
  CurrentRoom()->SetOpen(false);
  return true;
}

void NetworkGameClient::InLateUpdate(std::function<void()> action) {
  if (MainThreadExecuter* executer = MainThreadExecuter::Instance())
    executer->ExecuteInLateUpdate(Callback<void()>(this, std::move(action)));
}

}  // namespace ludo
