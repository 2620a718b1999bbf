/*
 * Turns the requests of the rooms client into tasks that can be awaited. Most operations hand the
 * result of their request to `AnswerTo`, together with the event that reports the end, which the
 * runner raises when the answer comes. Offline rooms use the same events, but a late update takes
 * the place of the service. Each method that enters a room sets `isRoomOffline`, which then
 * decides how `LeaveRoom` and `FailWaitingOperations` act.
 */
#include "net/rooms/network_game_client.h"

#include "core/singletons/main_thread_executer.h"
#include "net/answer_to.h"
#include "net/rooms/network_game_runner.h"

namespace ludo {

NetworkGameClient::NetworkGameClient(NetworkGameRunner& runner, std::shared_ptr<INetworkGameBuilder> builder,
                                     std::unique_ptr<IRoomsTransport> transport)
    : RoomsClient(runner, std::move(transport)),
      networkGameBuilder(std::move(builder)),
      onNetworkGameEvent(&runner, &NetworkGameRunner::OnNetworkGameEvent) {
  // Must stay in this constructor: while the base class is being constructed, virtual calls don't
  // reach this class's `MakePlayer`, and `networkGameBuilder` isn't set yet.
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

// `onLeftRoom` comes last, because code that waits for it may begin a new connection.
void NetworkGameClient::FailWaitingOperations() {
  onConnectedToMaster.Raise(false);
  // An offline room doesn't need the connection, so entering or leaving it goes on and ends in its
  // late update.
  if (isRoomOffline) return;
  onJoinedRoom.Raise(false);
  onLeftRoom.Raise(false);
}

Task<bool> NetworkGameClient::GetRegions() { return AnswerTo(*this, RequestRegions(), onRegionsReceived); }

Task<bool> NetworkGameClient::ConnectToMaster(const std::string& region) {
  return AnswerTo(*this, RequestConnect(region), onConnectedToMaster);
}

Task<bool> NetworkGameClient::DisconnectFromMaster() {
  return AnswerTo(*this, RequestDisconnect(EDisconnectionReason::DisconnectByClientLogic), onDisconnectedFromMaster);
}

Task<bool> NetworkGameClient::FindFriends(const std::vector<std::string>& friendsToFind) {
  return AnswerTo(*this, RequestFriends(friendsToFind), onFindFriends);
}

Task<bool> NetworkGameClient::WebRpc(const std::string& uriPath, const PropertyTable& parameters) {
  return Task<bool>::FromResult(RequestWebRpc(uriPath, parameters));
}

Task<bool> NetworkGameClient::CreateRoom(const std::string& name, const NetworkRoomOptions& options, bool isOffline) {
  isRoomOffline = isOffline;
  // The delay lets `AnswerTo` listen before the room reports that it has been entered. `name` and
  // `options` are captured as copies, because the runner passes temporary options that are gone by
  // then.
  if (isOffline) InLateUpdate([this, name, options] { EnterOfflineRoom(name, options); });
  // For an offline room `||` skips the request, so nothing goes to the service and the task waits
  // just for the event.
  return AnswerTo(*this, isOffline || RequestCreateRoom(name, options), onJoinedRoom);
}

Task<bool> NetworkGameClient::JoinRoom(const std::string& name) {
  isRoomOffline = false;
  return AnswerTo(*this, RequestJoinRoom(name), onJoinedRoom);
}

Task<bool> NetworkGameClient::RejoinRoom(const std::string& name) {
  isRoomOffline = false;
  return AnswerTo(*this, RequestRejoinRoom(name), onJoinedRoom);
}

Task<bool> NetworkGameClient::CreateOrJoinRoom(const PropertyTable& expected, const std::string& name, const NetworkRoomOptions& options) {
  isRoomOffline = false;
  return AnswerTo(*this, RequestJoinRandomOrCreateRoom(expected, name, options), onJoinedRoom);
}

Task<bool> NetworkGameClient::LeaveRoom(bool becomeInactive) {
  // As in `CreateRoom`, the task must be waiting before the room ends.
  if (isRoomOffline) InLateUpdate([this] { LeaveOfflineRoom(); });
  return AnswerTo(*this, isRoomOffline || RequestLeaveRoom(becomeInactive), onLeftRoom);
}

bool NetworkGameClient::CloseRoom() {
  if (!CurrentRoom()) return false;
  CurrentRoom()->SetOpen(false);
  return true;
}

void NetworkGameClient::InLateUpdate(std::function<void()> action) {
  // Without an executer the action is dropped, and the task that waits for it ends with false
  // after the timeout.
  if (MainThreadExecuter* executer = MainThreadExecuter::Instance())
    executer->ExecuteInLateUpdate(Callback<void()>(this, std::move(action)));
}

}  // namespace ludo
