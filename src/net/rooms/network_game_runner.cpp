/*
 * Sets up the rooms client and the game's managers, and passes the app's frames, pauses and end on
 * to the client. `Initialize` must come before the room operations, which use `networkGameClient`
 * without a check; frame, pause and end calls may come earlier. `bestMasterRegion` ties the region
 * search to the connection: while it is empty, `ConnectToBestMasterRegion` searches first, and a
 * failed connection to that region empties it again.
 */
#include "net/rooms/network_game_runner.h"

#include <utility>

#include "platform/base/unicode.h"

namespace ludo {
namespace {

// Used when the app has set up no rooms service. Every connection fails.
class NoTransport : public IRoomsTransport {
 public:
  void FindRegions() override { inbox.push_back({RoomsMessage::Kind::Regions}); }
  void Open(const std::string&) override {
    auto reason = static_cast<int32_t>(EDisconnectionReason::ExceptionOnConnect);
    inbox.push_back({.kind = RoomsMessage::Kind::Disconnected, .number = reason});
  }
  void Close() override { inbox.clear(); }
  void Send(RoomsMessage) override {}
  void Flush() override {}
  // Hands over each message once and leaves the inbox empty. A failure thus arrives after `Open`
  // has returned, as it would from a network.
  std::vector<RoomsMessage> Receive() override { return std::exchange(inbox, {}); }

 private:
  std::vector<RoomsMessage> inbox;
};

NetworkRoomOptions RoomOptions(const NetworkGameArgs& args) {
  NetworkRoomOptions options;
  options.MaxPlayers = args.PlayersCount;
  options.PlayerTtl = args.PlayerTtl;
  options.EmptyRoomTtl = args.EmptyRoomTtl;
  options.BroadcastPropsChangeToAll = false;
  options.SuppressRoomEvents = args.SuppressRoomEvents;
  // Each parameter is entered twice: `mode` = `duel` becomes a property of the room, and the name
  // `mode` goes into the list for the lobby.
  for (auto& [name, value] : args.MatchmakingParameters) {
    options.CustomRoomProperties[name] = value;
    options.CustomRoomPropertiesForLobby.push_back(name);
  }
  return options;
}

}  // namespace

void NetworkGameRunner::Initialize(const std::string& userId, const ANetworkGameSettingsAsset& settings) {
  std::shared_ptr<INetworkGameBuilder> builder = settings.GetNetworkGameBuilder();
  std::unique_ptr<IRoomsTransport> transport = *makeRoomsTransport ? (*makeRoomsTransport)() : std::make_unique<NoTransport>();
  networkGameClient = std::make_shared<NetworkGameClient>(*this, builder, std::move(transport));
  networkGameClient->AppId = settings.AppId;
  networkGameClient->AppVersion = settings.AppVersion;
  networkGameClient->OldestVersion = settings.OldestVersion.empty() ? settings.AppVersion : settings.OldestVersion;
  networkGameClient->UserId = userId;
  defaultMasterRegion = settings.Region;
  // Otherwise a region from an earlier setup would take precedence over the new default in
  // `CurrentRegion`.
  bestMasterRegion.clear();

  // Other code can hold the managers for a moment longer than the client lives, so these functions check whether it is still there.
  std::weak_ptr<NetworkGameClient> client = networkGameClient;
  // The casts here and below are unchecked. They hold because the client's `MakePlayer` and
  // `MakeRoom` return what the builder makes, which has these types.
  auto localPlayerProvider = [client]() -> std::shared_ptr<ANetworkGamePlayer> {
    auto alive = client.lock();
    return alive ? std::static_pointer_cast<ANetworkGamePlayer>(alive->LocalPlayer()) : nullptr;
  };
  auto roomProvider = [client]() -> std::shared_ptr<ANetworkGameRoom> {
    auto alive = client.lock();
    return alive ? std::static_pointer_cast<ANetworkGameRoom>(alive->CurrentRoom()) : nullptr;
  };
  // Gives a new map each time, empty outside a room. Later arrivals and departures don't change a
  // map that was given out before.
  auto playersProvider = [roomProvider] {
    NetworkPlayers players;
    if (auto room = roomProvider())
      for (auto& [number, player] : room->Players()) players[number] = std::static_pointer_cast<ANetworkGamePlayer>(player);
    return players;
  };
  auto raiseEventExecutor = [client](ENetworkEventCode eventCode, const PropertyTable& table) {
    if (auto alive = client.lock()) alive->RaiseEvent(static_cast<uint8_t>(eventCode), table);
  };
  lobbyManager = builder->CreateNetworkLobbyManager();
  gameManager = builder->CreateNetworkGameManager(builder->CreateNetworkPlayerManager(localPlayerProvider, playersProvider), roomProvider,
                                                  raiseEventExecutor);
}

void NetworkGameRunner::SetUserId(const std::string& userId) { networkGameClient->UserId = userId; }

// `masterRegion` must be a copy: `ConnectToBestMasterRegion` passes a reference that can be
// `bestMasterRegion` itself, which may change during the wait.
Task<bool> NetworkGameRunner::ConnectToMaster(std::string masterRegion) {
  Task<bool> connecting = networkGameClient->ConnectToMaster(masterRegion);
  const bool isConnected = co_await connecting;
  // If the best region is `eu`, a failure with `EU` clears it too, while a failure with `us`
  // leaves it.
  if (!isConnected && EqualsIgnoringCase(masterRegion, bestMasterRegion)) bestMasterRegion.clear();
  co_return isConnected;
}

Task<bool> NetworkGameRunner::ConnectToBestMasterRegion() {
  if (bestMasterRegion.empty()) {
    Task<bool> regions = GetRegions();
    // The result isn't needed: if the search brings no region, `CurrentRegion` falls back to the
    // default.
    co_await regions;
  }
  // Tested after the wait, because the connection may have been made meanwhile.
  if (connectedToMaster) co_return true;
  Task<bool> connecting = ConnectToMaster(CurrentRegion());
  bool isConnected = co_await connecting;
  co_return isConnected;
}

Task<bool> NetworkGameRunner::CreateRoom(const NetworkGameArgs& args) {
  return networkGameClient->CreateRoom(args.RoomName, RoomOptions(args), args.IsOffline);
}

Task<bool> NetworkGameRunner::CreateOrJoinRoom(const NetworkGameArgs& args) {
  NetworkRoomOptions options = RoomOptions(args);
  PropertyTable expected = options.CustomRoomProperties;
  // Limits the search to rooms of the same size, so a request for 2 players doesn't match a room
  // for 4. A new room takes its size from `options` instead.
  expected[RoomProperty::MaxPlayers] = args.PlayersCount;
  return networkGameClient->CreateOrJoinRoom(expected, args.RoomName, options);
}

void NetworkGameRunner::UpdateService() {
  if (networkGameClient) networkGameClient->Service();
}

void NetworkGameRunner::OnLateUpdate() {
  // Clearing the flag makes each return count once. By the late update, `OnUpdate` has handled the
  // messages that had arrived, so `InRoom` is up to date.
  if (std::exchange(gameResumed, false)) onSessionRestart.Raise(!InRoom());
}

void NetworkGameRunner::OnAppPause(bool paused) {
  if (!gameManager) return;
  // A new pause also cancels a return that hasn't been reported yet.
  gameResumed = !paused;
  if (!paused) return;
  onSessionPause.Raise();
  // The message that makes another player the master must leave the device before the app sleeps.
  if (gameManager->ChangeMasterClientIfAvailble()) networkGameClient->SendOutgoingCommands();
}

void NetworkGameRunner::OnDestroy() {
  if (networkGameClient) networkGameClient->Close();
}

}  // namespace ludo
