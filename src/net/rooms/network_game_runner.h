#pragma once

#include "net/rooms/network_game_args.h"
#include "net/rooms/network_game_client.h"
#include "net/rooms/network_game_settings_asset.h"
#include "platform/object/component.h"

namespace ludo {

// Runs the rooms client in the frame loop. It tells the game's managers what happens in the room, and the match controller what happens to
// its session. NetworkGameService owns it; it does nothing before `Initialize`. When an answer ends an operation and also raises a session
// event, the code that awaits the operation goes on first. So after a join it can prepare everything before `onSessionStart`, and after a
// disconnect it can unsubscribe before the shutdown event.
class NetworkGameRunner : public Component, public IRoomsListener {
 public:
  Event<EDisconnectionReason> onSessionShutdown;
  Event<EFailToJoinReason> onSessionFailed;
  Event<> onSessionStart, onSessionEnd, onSessionPause;
  // Raised when the app has come back from the background, with whether the room was lost meanwhile.
  Event<bool> onSessionRestart;
  // Another player has become the master.
  Event<> onHostChanged;
  // Raised in the next update after a change of the state.
  Event<ENetworkClientState> onClientStateChanged;

  // Makes the client and the game's managers. `userId` is the player of this device.
  void Initialize(const std::string& userId, const ANetworkGameSettingsAsset& settings);
  // Call this when another player has signed in. The next connection is made for that player.
  void SetUserId(const std::string& userId);

  bool ConnectedToMaster() const { return connectedToMaster; }
  bool InRoom() const { return networkGameClient && networkGameClient->InRoom(); }
  bool InLobby() const { return networkGameClient && networkGameClient->State() == ENetworkClientState::JoinedLobby; }
  // The settings' region, and the best one that the service has named, or an empty text.
  const std::string& DefaultMasterRegion() const { return defaultMasterRegion; }
  const std::string& BestMasterRegion() const { return bestMasterRegion; }
  // The region to play in: the best one, else the default.
  const std::string& CurrentRegion() const { return bestMasterRegion.empty() ? defaultMasterRegion : bestMasterRegion; }
  // The region of the present connection.
  const std::string& MasterRegion() const { return networkGameClient->MasterRegion(); }
  const std::string& ServiceMemory() const { return networkGameClient->ServiceMemory(); }

  // Null before `Initialize`.
  const std::shared_ptr<ANetworkLobbyManager>& LobbyManager() const { return lobbyManager; }
  const std::shared_ptr<ANetworkGameManager>& GameManager() const { return gameManager; }
  const std::vector<NetworkGameFriend>& Friends() const { return friends; }

  // Room operations. Each task ends with whether the operation has succeeded, after a minute at the latest. When a player can't enter a
  // room, `onSessionFailed` says why.
  Task<bool> GetRegions() { return networkGameClient->GetRegions(); }
  // Connects to this region. If it doesn't answer, it no longer counts as the best one.
  Task<bool> ConnectToMaster(std::string masterRegion);
  Task<bool> ConnectToBestMasterRegion();
  Task<bool> DisconnectFromMaster() { return networkGameClient->DisconnectFromMaster(); }
  Task<bool> CreateRoom(const NetworkGameArgs& args);
  Task<bool> JoinRoom(const NetworkGameArgs& args) { return networkGameClient->JoinRoom(args.RoomName); }
  Task<bool> RejoinRoom(const std::string& roomName) { return networkGameClient->RejoinRoom(roomName); }
  // Enters a room with the same matchmaking parameters and number of players, or creates one.
  Task<bool> CreateOrJoinRoom(const NetworkGameArgs& args);
  // A player who leaves inactive keeps the seat and can rejoin.
  Task<bool> LeaveRoom(bool becomeInactive) { return networkGameClient->LeaveRoom(becomeInactive); }
  Task<bool> CloseRoom() { return Task<bool>::FromResult(networkGameClient->CloseRoom()); }
  // Asks the service about these friends. `Friends` then has the answer.
  Task<bool> FindFriends(const std::vector<std::string>& friendsToFind) { return networkGameClient->FindFriends(friendsToFind); }
  // Ends when the call has been sent; its answer goes to the game manager.
  Task<bool> WebRpc(const std::string& uriPath, const PropertyTable& parameters) { return networkGameClient->WebRpc(uriPath, parameters); }

  // Handles all messages that have arrived. Every frame calls this.
  void UpdateService();
  // Called when a room or a player sends an event.
  void OnNetworkGameEvent(ENetworkEventCode eventCode, const NetworkEventData& eventData) { gameManager->RaiseEvent(eventCode, eventData); }
  // Called when the rooms client reports an error.
  void OnDebugError(const std::string& message) { gameManager->OnDebugError(message); }

  void OnStateChanged(ENetworkClientState from, ENetworkClientState to) override;
  void OnConnected() override;
  void OnConnectedToMaster() override;
  void OnDisconnected(EDisconnectionReason cause) override;
  void OnRegionListReceived(const std::string& bestRegion) override;
  void OnCustomAuthenticationResponse(const PropertyTable& data) override;
  void OnCustomAuthenticationFailed(const std::string& debugMessage) override;
  void OnJoinedLobby() override;
  void OnLeftLobby() override;
  void OnRoomListUpdate(const std::vector<NetworkRoomInfo>& roomList) override;
  void OnLobbyStatisticsUpdate(const std::vector<NetworkTypedLobbyInfo>& lobbyStatistics) override;
  void OnFriendListUpdate(const std::vector<NetworkGameFriend>& friendList) override;
  void OnCreatedRoom() override;
  void OnCreateRoomFailed(int16_t returnCode, const std::string& message) override;
  void OnJoinedRoom() override;
  void OnJoinRoomFailed(int16_t returnCode, const std::string& message) override;
  void OnJoinRandomFailed(int16_t returnCode, const std::string& message) override;
  void OnLeftRoom() override;
  void OnPlayerEnteredRoom(RealtimePlayer& newPlayer) override;
  void OnPlayerLeftRoom(RealtimePlayer& otherPlayer) override;
  void OnRoomPropertiesUpdate(const PropertyTable& propertiesThatChanged) override;
  void OnPlayerPropertiesUpdate(RealtimePlayer& targetPlayer, const PropertyTable& changedProps) override;
  void OnMasterClientSwitched(RealtimePlayer& newMasterClient) override;
  void OnEvent(int actorNumber, uint8_t eventCode, const PropertyTable& content) override;
  void OnWebRpcResponse(const WebRpcResponse& response) override;
  void OnErrorInfo(const std::string& errorInfo) override;

  void OnUpdate() override { UpdateService(); }
  void OnLateUpdate() override;
  void OnAppPause(bool paused) override;
  void OnDestroy() override;
  void OnAppQuit() override { OnDestroy(); }

 private:
  void HandleFailedJoinRoom(int16_t returnCode, const std::string& message);

  bool connectedToMaster = false, gameResumed = false;
  std::string defaultMasterRegion, bestMasterRegion;
  std::shared_ptr<NetworkGameClient> networkGameClient;
  std::shared_ptr<ANetworkLobbyManager> lobbyManager;
  std::shared_ptr<ANetworkGameManager> gameManager;
  std::vector<NetworkGameFriend> friends;
};

}  // namespace ludo
