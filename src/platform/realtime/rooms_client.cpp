#include "platform/realtime/rooms_client.h"

#include <algorithm>

#include "platform/base/guard.h"
#include "platform/loop/time.h"

namespace ludo {

namespace {
constexpr int64_t pingMicros = 2'000'000, longestServiceSilenceMicros = 10'000'000;
}

using State = ENetworkClientState;

RoomsClient::RoomsClient(IRoomsListener& listener, std::unique_ptr<IRoomsTransport> transport)
    : listener(listener), transport(std::move(transport)) {}

RoomsClient::~RoomsClient() {
  DropRoom();
  if (localPlayer) localPlayer->client = nullptr;
}

void RoomsClient::MakeLocalPlayer() {
  localPlayer = MakePlayer("", -1, true, {});
  localPlayer->client = this;
}

void RoomsClient::SetState(ENetworkClientState newState) {
  if (newState == state) return;
  ENetworkClientState oldState = std::exchange(state, newState);
  if (listener) listener->OnStateChanged(oldState, newState);
}

// --- connection ---

void RoomsClient::Service() {
  for (auto& answer : std::exchange(answers, {})) Guarded("Rooms", answer);
  const int64_t now = Time::UnscaledMicros(), passed = now - std::exchange(lastService, now);
  if (link == Link::Open && passed > longestServiceSilenceMicros - pingMicros) {
    isLineProven = false;
    sleeps++;
  }
  const uint64_t connection = connectionNumber;
  for (const RoomsMessage& message : Receive()) {
    silence = 0;
    if (connection == connectionNumber || message.kind == Kind::Regions) Guarded("Rooms", [&] { Handle(message); });
  }
  KeepAlive(now, passed);
}

// The service drops a device that sleeps. Messages that reached the device before could make the player pay for a match that is long over.
// So after a sleep, messages wait until the service has answered. If the connection has ended, they are dropped.
std::vector<RoomsMessage> RoomsClient::Receive() {
  std::vector<RoomsMessage> received = transport->Receive();
  if (isLineProven) return received;
  std::vector<RoomsMessage> proven;
  for (RoomsMessage& message : received) {
    const bool isEnd = message.kind == Kind::Disconnected;
    if (isEnd) unproven.clear();
    isLineProven |= isEnd || (message.kind == Kind::Pong && message.number == sleeps);
    (message.kind == Kind::Regions ? proven : unproven).push_back(std::move(message));
  }
  if (isLineProven) std::ranges::move(std::exchange(unproven, {}), std::back_inserter(proven));
  return proven;
}

void RoomsClient::KeepAlive(int64_t now, int64_t passed) {
  if (link == Link::None) return;
  if (now - lastPing >= pingMicros) {
    lastPing = now;
    transport->Send({.kind = Kind::Ping, .number = sleeps});
  }
  // A long gap between two frames means that this device has slept, not that the service was silent.
  silence += std::min(passed, pingMicros);
  if (silence > longestServiceSilenceMicros)
    HandleDisconnected(link == Link::Opening ? EDisconnectionReason::ExceptionOnConnect : EDisconnectionReason::ServerTimeout);
}

bool RoomsClient::RequestRegions() {
  transport->FindRegions();
  return true;
}

bool RoomsClient::RequestConnect(const std::string& region) {
  if (region.empty()) return false;
  if (link != Link::None && region == masterRegion && UserId == connectedUserId) {
    // A return to a match always begins with a connection. If there is one already, the listener must get the same answer as for a new one.
    if (link == Link::Open)
      answers.push_back([this] {
        if (link == Link::Open) listener->OnConnectedToMaster();
      });
    return true;
  }
  if (InRoom() && !room->IsOffline()) return false;
  CloseConnection();
  masterRegion = region;
  connectedUserId = UserId;
  link = Link::Opening;
  silence = 0;
  transport->Open(region);
  RoomsMessage hello{Kind::Connect};
  hello.table = {{"appId", AppId}, {"appVersion", AppVersion}, {"oldestVersion", OldestVersion}, {"region", region}, {"userId", UserId}};
  transport->Send(std::move(hello));
  SetState(State::ConnectingToMasterServer);
  return true;
}

bool RoomsClient::RequestDisconnect(EDisconnectionReason cause) {
  // An offline room leaves the state at `Joined`. So this also resets the state when there is no connection.
  if (state == State::PeerCreated || state == State::Disconnected) return false;
  SetState(State::Disconnecting);
  CloseConnection();
  SetState(State::Disconnected);
  answers.push_back([this, cause] { TellDisconnected(cause); });
  return true;
}

bool RoomsClient::RequestFriends(const std::vector<std::string>& userIds) {
  if (link != Link::Open || userIds.empty()) return false;
  answers.push_back([this] { listener->OnFriendListUpdate({}); });
  return true;
}

bool RoomsClient::RequestWebRpc(const std::string& uriPath, const PropertyTable& /*parameters*/) {
  if (link != Link::Open) return false;
  answers.push_back([this, uriPath] { listener->OnWebRpcResponse({.ReturnCode = -1, .DebugMessage = "There is no call " + uriPath}); });
  return true;
}

void RoomsClient::Close() {
  if (link != Link::None) transport->Close();
  link = Link::None;
}

void RoomsClient::CloseConnection() {
  connectionNumber++;
  entering.reset();
  isLeavingUnreadable = false;
  isLineProven = true;
  unproven.clear();
  if (link == Link::None) return;
  Close();
  SetState(State::Disconnected);
}

void RoomsClient::HandleConnected(const RoomsMessage& message) {
  link = Link::Open;
  serviceMemory = message.text;
  for (ENetworkClientState next : {State::Authenticating, State::Authenticated, State::ConnectedToMasterServer}) SetState(next);
  listener->OnConnected();
  if (!message.table.empty()) listener->OnCustomAuthenticationResponse(message.table);
  listener->OnConnectedToMaster();
}

void RoomsClient::HandleDisconnected(EDisconnectionReason cause) {
  CloseConnection();
  TellDisconnected(cause);
}

void RoomsClient::TellDisconnected(EDisconnectionReason cause) {
  // The room is dropped only after the listener was told, because the game then asks the room whether its match had begun.
  Guarded("Rooms", [&] { listener->OnDisconnected(cause); });
  if (!InRoom()) DropRoom();
}

// --- entering and leaving ---

bool RoomsClient::RequestCreateRoom(const std::string& name, const NetworkRoomOptions& options) {
  RoomsMessage request{Kind::CreateRoom};
  request.text = name;
  request.table = options.ToProperties();
  MergeInto(request.table, options.CustomRoomProperties);
  return RequestEntry(std::move(request));
}

bool RoomsClient::RequestJoinRoom(const std::string& name) {
  RoomsMessage request{Kind::JoinRoom};
  request.text = name;
  return RequestEntry(std::move(request));
}

bool RoomsClient::RequestRejoinRoom(const std::string& name) {
  RoomsMessage request{Kind::RejoinRoom};
  request.text = name;
  return RequestEntry(std::move(request));
}

bool RoomsClient::RequestJoinRandomOrCreateRoom(const PropertyTable& expected, const std::string& name, const NetworkRoomOptions& options) {
  RoomsMessage request{Kind::JoinRandomOrCreateRoom};
  request.text = name;
  request.expected = expected;
  request.table = options.ToProperties();
  MergeInto(request.table, options.CustomRoomProperties);
  return RequestEntry(std::move(request));
}

bool RoomsClient::RequestEntry(RoomsMessage request) {
  if (link != Link::Open) return false;
  // The service would refuse a second request, and the game would then give up the match that the first one has entered. So the second
  // request isn't sent, and the answer to the first counts for both.
  if (entering) return true;
  entering = request.kind;
  if (!room) SetState(State::Joining);
  // The player's properties also apply in the next room. When the player returns to a room, the service still has them.
  if (request.kind != Kind::RejoinRoom) request.actors.push_back({.properties = localPlayer->properties});
  return Send(std::move(request));
}

void RoomsClient::HandleEntered(const RoomsMessage& message) {
  const Kind request = std::exchange(entering, {}).value_or(Kind::JoinRoom);
  MakeCurrent(MakeRoom(message.text, NetworkRoomOptions::FromProperties(message.table), false), message.actor);
  // Reads the players before the room's properties, because the game frees the seats of players who aren't there. Errors are only noted:
  // for the service and the other devices, this player is in the room now.
  bool isUnreadable = false;
  auto read = [&](const auto& reading) {
    try {
      reading();
    } catch (const std::exception& error) {
      isUnreadable |= dynamic_cast<const UnreadableRoomError*>(&error) != nullptr;
      DebugReturn(LogLevel::Error, std::string("A property can't be read: ") + error.what());
    }
  };
  for (const RoomActor& actor : message.actors) read([&] { TakeOver(actor); });
  read([&] { room->CacheProperties(message.table); });
  if (isUnreadable) return LeaveUnreadable(request);
  SetState(State::Joined);
  if (message.flag) Guarded("Rooms", [&] { listener->OnCreatedRoom(); });
  Guarded("Rooms", [&] { listener->OnJoinedRoom(); });
  // Tells the service that the room is set up, so that others may enter.
  Send({Kind::Settled});
}

// Another device has written properties that this one can't read. This device gives up its seat, so that no later start comes back to the
// room, and tells the game that the room is gone.
void RoomsClient::LeaveUnreadable(Kind request) {
  DropRoom();
  entering = request;
  isLeavingUnreadable = true;
  Send({Kind::LeaveRoom});
}

void RoomsClient::HandleEnterFailed(const RoomsMessage& message) {
  Kind request = entering.value_or(Kind::JoinRoom);
  entering.reset();
  if (state == State::Joining) SetState(State::ConnectedToMasterServer);
  auto returnCode = static_cast<int16_t>(message.number);
  if (request == Kind::CreateRoom)
    listener->OnCreateRoomFailed(returnCode, message.text);
  else if (request == Kind::JoinRandomOrCreateRoom)
    listener->OnJoinRandomFailed(returnCode, message.text);
  else
    listener->OnJoinRoomFailed(returnCode, message.text);
}

bool RoomsClient::RequestLeaveRoom(bool becomeInactive) {
  if (!InRoom() || room->IsOffline()) return false;
  RoomsMessage request{Kind::LeaveRoom};
  request.flag = becomeInactive;
  SetState(State::Leaving);
  return Send(std::move(request));
}

void RoomsClient::HandleLeft() {
  if (std::exchange(isLeavingUnreadable, false))
    return HandleEnterFailed({.kind = Kind::EnterFailed, .number = static_cast<int32_t>(EFailToJoinReason::GameWasRemoved)});
  DropRoom();
  SetState(State::ConnectedToMasterServer);
  listener->OnLeftRoom();
}

void RoomsClient::EnterOfflineRoom(const std::string& name, const NetworkRoomOptions& options) {
  if (!listener) return;
  // Closes the connection, because otherwise the offline match would end when the connection breaks.
  CloseConnection();
  MakeCurrent(MakeRoom(name, options, true), 1);
  const PropertyTable properties = room->CreatePropertiesForOfflineGame();
  room->CacheProperties(properties);
  if (InRoom()) listener->OnRoomPropertiesUpdate(properties);
  if (const PropertyTable own = localPlayer->CreatePropertiesForOfflineGame(); !own.empty()) localPlayer->CacheProperties(own);
  SetState(State::Joined);
  if (!options.SuppressRoomEvents) return;
  listener->OnCreatedRoom();
  listener->OnJoinedRoom();
}

void RoomsClient::LeaveOfflineRoom() {
  if (!listener) return;
  DropRoom();
  listener->OnLeftRoom();
}

void RoomsClient::MakeCurrent(std::shared_ptr<RealtimeRoom> newRoom, int actorNumber) {
  DropRoom();
  room = std::move(newRoom);
  room->client = this;
  localPlayer->actorNumber = actorNumber;
  localPlayer->hasRejoined = false;
  room->players[actorNumber] = localPlayer;
}

void RoomsClient::DropRoom() {
  if (localPlayer) localPlayer->actorNumber = -1;
  if (room) room->client = nullptr;
  room = nullptr;
}

// --- in a room ---

void RoomsClient::Handle(const RoomsMessage& message) {
  switch (message.kind) {
    case Kind::Regions:
      return listener->OnRegionListReceived(message.text);
    case Kind::Connected:
      return HandleConnected(message);
    case Kind::Disconnected: {
      if (message.number == static_cast<int32_t>(EDisconnectionReason::CustomAuthenticationFailed))
        listener->OnCustomAuthenticationFailed(message.text);
      bool isKnown = IsEnumMember<EDisconnectionReason>(message.number);
      return HandleDisconnected(isKnown ? static_cast<EDisconnectionReason>(message.number) : EDisconnectionReason::None);
    }
    case Kind::EnteredRoom:
      return HandleEntered(message);
    case Kind::EnterFailed:
      return HandleEnterFailed(message);
    case Kind::LeftRoom:
      return HandleLeft();
    case Kind::ErrorInfo:
      return listener->OnErrorInfo(message.text);
    default:
      if (InRoom()) HandleInRoom(message);
  }
}

void RoomsClient::HandleInRoom(const RoomsMessage& message) {
  if (message.kind == Kind::RoomProperties) {
    room->CacheProperties(message.table, message.actor);
    return listener->OnRoomPropertiesUpdate(message.table);
  }
  if (message.kind == Kind::Event) return listener->OnEvent(message.actor, static_cast<uint8_t>(message.number), message.table);
  if (message.kind == Kind::PlayerEntered && !message.actors.empty()) return listener->OnPlayerEnteredRoom(TakeOver(message.actors[0]));

  auto found = room->players.find(message.actor);
  if (found == room->players.end()) return;
  std::shared_ptr<RealtimePlayer> player = found->second;
  switch (message.kind) {
    case Kind::PlayerLeft:
      player->isInactive = message.flag;
      // The player is removed before the callback, because the game asks inside it which players are still there.
      if (!message.flag) room->players.erase(found);
      return listener->OnPlayerLeftRoom(*player);
    case Kind::PlayerProperties:
      player->CacheProperties(message.table);
      return listener->OnPlayerPropertiesUpdate(*player, message.table);
    case Kind::Master:
      room->masterClientId = message.actor;
      return listener->OnMasterClientSwitched(*player);
    default:
      return;
  }
}

RealtimePlayer& RoomsClient::TakeOver(const RoomActor& actor) {
  std::shared_ptr<RealtimePlayer>& player = room->players[actor.number];
  if (!player) player = MakePlayer("", actor.number, false, actor.properties);
  player->isInactive = actor.isInactive;
  player->hasRejoined = actor.hasRejoined;
  if (!actor.properties.empty()) player->CacheProperties(actor.properties);
  return *player;
}

bool RoomsClient::Send(RoomsMessage message) {
  if (link != Link::Open) return false;
  transport->Send(std::move(message));
  return true;
}

bool RoomsClient::SendRoomProperties(const PropertyTable& changes) {
  // The changes are sent before they take effect here. When they do, a listener may write further properties, which the other devices must
  // get later.
  RoomsMessage message{Kind::RoomProperties};
  message.table = changes;
  if (!Send(std::move(message)) && !room->IsOffline()) return false;
  std::shared_ptr<RealtimeRoom> written = room;
  written->CacheProperties(changes);
  listener->OnRoomPropertiesUpdate(changes);
  return true;
}

void RoomsClient::SendPlayerProperties(const PropertyTable& changes) {
  bool isInRoom = InRoom();
  RoomsMessage message{Kind::PlayerProperties};
  message.table = changes;
  if (isInRoom) Send(std::move(message));
  localPlayer->CacheProperties(changes);
  if (isInRoom) listener->OnPlayerPropertiesUpdate(*localPlayer, changes);
}

bool RoomsClient::RaiseEvent(uint8_t eventCode, const PropertyTable& content) {
  RoomsMessage message{Kind::Event};
  message.number = eventCode;
  message.table = content;
  return InRoom() && Send(std::move(message));
}

}  // namespace ludo
