/*
 * Receives the callbacks of the rooms client and passes the news on: lobby news to the lobby
 * manager, the players, properties and events of a room to the game manager, and the outcome of
 * operations to the game client. The session and host events are raised last, so that their
 * listeners run after the client and the managers have been told. The three ways of failing to
 * enter a room meet in `HandleFailedJoinRoom`, which turns the service's code into one reason. The
 * state kept here is the master connection flag, the best region and the latest friend list.
 */
#include "core/singletons/main_thread_executer.h"
#include "core/util/string_extension.h"
#include "net/rooms/network_game_runner.h"
#include "platform/base/errors.h"
#include "platform/base/log.h"

namespace ludo {
namespace {

// The cast is safe, because the rooms client makes all its players through the game's builder.
ANetworkGamePlayer& GamePlayer(RealtimePlayer& player) { return static_cast<ANetworkGamePlayer&>(player); }

void LogPlayer(const char* what, const RealtimePlayer& player) { Log::Info(std::string(what) + " [player : " + player.NickName() + "]"); }

// Whether a message of the service contains the pair ResultCode='1'.
bool SaysResultCodeOne(const std::string& message) {
  // Despite its name, `TryParseToDictionary` can throw when a key occurs twice. Such a message
  // counts as a no, like one that can't be parsed.
  try {
    const auto pairs = StringExtension::TryParseToDictionary(message);
    // The value is compared as a whole text, so '10' or '01' doesn't count.
    return pairs && pairs->Get("ResultCode") == "1";
  } catch (const DuplicateKeyError&) {
    return false;
  }
}

}  // namespace

// --- connection ---

void NetworkGameRunner::OnStateChanged(ENetworkClientState, ENetworkClientState to) {
  // Only these two states change the flag; the states in between leave it as it was. It changes at
  // once, while the listeners are told through the executer.
  if (to == ENetworkClientState::ConnectedToMasterServer) connectedToMaster = true;
  if (to == ENetworkClientState::Disconnected) connectedToMaster = false;
  // Captures `to` by value, because the notice may run after this method has returned.
  Callback<void()> notice(this, [this, to] { onClientStateChanged.Raise(to); });
  // Without an executer the notice is dropped, but the flag above has already changed.
  if (MainThreadExecuter* executer = MainThreadExecuter::Instance()) executer->ExecuteInUpdate(notice);
}

void NetworkGameRunner::OnConnected() { Log::Info("Connected"); }

void NetworkGameRunner::OnConnectedToMaster() {
  Log::Info("Connected to master");
  networkGameClient->OnConnectedToMasterRaised();
}

void NetworkGameRunner::OnDisconnected(EDisconnectionReason cause) {
  Log::Info("Disconnected from master [message : " + EnumName(cause) + "]");
  // Comes before the shutdown event, because its listeners may begin new operations, which must not fail here.
  networkGameClient->FailWaitingOperations();
  networkGameClient->OnDisconnectedFromMasterRaised();
  onSessionShutdown.Raise(cause);
}

void NetworkGameRunner::OnRegionListReceived(const std::string& bestRegion) {
  Log::Info("Region list received -> [BestRegion : " + bestRegion + "]");
  // Stored before the client is told, because the client gets only a yes or no and not the name.
  // An empty name counts as no region found.
  bestMasterRegion = bestRegion;
  networkGameClient->OnRegionsReceivedRaised(!bestMasterRegion.empty());
}

void NetworkGameRunner::OnCustomAuthenticationResponse(const PropertyTable&) { Log::Info("Custom authentication succeeded"); }

void NetworkGameRunner::OnCustomAuthenticationFailed(const std::string& debugMessage) {
  Log::Info("Custom authentication failed [message : " + debugMessage + "]");
}

// --- lobby, friends and calls ---

void NetworkGameRunner::OnJoinedLobby() {
  Log::Info("Joined lobby");
  lobbyManager->OnJoinedLobby();
}

void NetworkGameRunner::OnLeftLobby() {
  Log::Info("Left lobby");
  lobbyManager->OnLeftLobby();
}

void NetworkGameRunner::OnRoomListUpdate(const std::vector<NetworkRoomInfo>& roomList) {
  Log::Info("Room list updated");
  lobbyManager->OnRoomListUpdate(roomList);
}

void NetworkGameRunner::OnLobbyStatisticsUpdate(const std::vector<NetworkTypedLobbyInfo>& lobbyStatistics) {
  Log::Info("Lobby statistics updated");
  lobbyManager->OnLobbyStatisticsUpdate(lobbyStatistics);
}

void NetworkGameRunner::OnFriendListUpdate(const std::vector<NetworkGameFriend>& friendList) {
  // Replaces the whole list, and does so before the raise, which carries no friends itself.
  // Whoever reacts to it must find the new list here.
  friends = friendList;
  networkGameClient->OnFindFriendsRaised();
}

void NetworkGameRunner::OnWebRpcResponse(const WebRpcResponse& response) {
  Log::Info("On web rpc response : " + response.Text());
  gameManager->OnWebRpcResponse(response.ReturnCode, response.OperationCode, response.Parameters, response.DebugMessage);
}

void NetworkGameRunner::OnErrorInfo(const std::string& errorInfo) { gameManager->OnErrorInfo(errorInfo); }

// --- entering and leaving ---

void NetworkGameRunner::OnCreatedRoom() { Log::Info("Room created"); }

void NetworkGameRunner::OnCreateRoomFailed(int16_t returnCode, const std::string& message) {
  Log::Info("Failed create a room [message : " + message + "], [code : " + std::to_string(returnCode) + "]");
  // The client has one notice for all failures to enter a room, so a failed creation is reported
  // to it like a failed join. It comes before the session event raised by `HandleFailedJoinRoom`.
  networkGameClient->OnJoinedRoomFailedRaised();
  HandleFailedJoinRoom(returnCode, message);
}

void NetworkGameRunner::OnJoinRoomFailed(int16_t returnCode, const std::string& message) {
  Log::Info("Fail to join a room [message : " + message + "]");
  networkGameClient->OnJoinedRoomFailedRaised();
  HandleFailedJoinRoom(returnCode, message);
}

void NetworkGameRunner::OnJoinRandomFailed(int16_t returnCode, const std::string& message) {
  Log::Info("Fail to join a random room [message : " + message + "]");
  networkGameClient->OnJoinedRoomFailedRaised();
  HandleFailedJoinRoom(returnCode, message);
}

// Finds the reason for the listeners of `onSessionFailed`. A plugin error whose message holds
// ResultCode='1' becomes `GameWasRemoved` and isn't logged as an error. A plugin error with any
// other message goes on to the second test and keeps its reason if the enum has it.
void NetworkGameRunner::HandleFailedJoinRoom(int16_t returnCode, const std::string& message) {
  // The code may be one that the enum doesn't name, so `reason` must not be passed on before the
  // membership test below.
  auto reason = static_cast<EFailToJoinReason>(returnCode);
  if (reason == EFailToJoinReason::PluginReportedError && SaysResultCodeOne(message)) {
    reason = EFailToJoinReason::GameWasRemoved;
  } else if (!IsEnumMember<EFailToJoinReason>(returnCode) || reason == EFailToJoinReason::Unknown) {
    // Logs the raw code and message, because the listeners get only `Unknown` and the number would
    // otherwise be lost to them.
    Log::Error("FailedJoinRoom -> returnCode : " + std::to_string(returnCode) + ", message : " + message);
    reason = EFailToJoinReason::Unknown;
  }
  onSessionFailed.Raise(reason);
}

void NetworkGameRunner::OnJoinedRoom() {
  Log::Info("Join room");
  // The local player enters through the same method of the game manager as the others do. This
  // comes first, so that the manager has handled it before the listeners of the session start run.
  gameManager->OnPlayerEnteredRoom(GamePlayer(*networkGameClient->LocalPlayer()));
  networkGameClient->OnJoinedRoomRaised();
  onSessionStart.Raise();
}

void NetworkGameRunner::OnLeftRoom() {
  Log::Info("Left the room");
  // Keeps the order of `OnJoinedRoom`: the game manager, then the client, then the session's
  // listeners.
  gameManager->OnPlayerLeftRoom(GamePlayer(*networkGameClient->LocalPlayer()));
  networkGameClient->OnLeftRoomRaised();
  onSessionEnd.Raise();
}

// --- in a room ---

void NetworkGameRunner::OnPlayerEnteredRoom(RealtimePlayer& newPlayer) {
  LogPlayer("Player entered", newPlayer);
  gameManager->OnPlayerEnteredRoom(GamePlayer(newPlayer));
}

void NetworkGameRunner::OnPlayerLeftRoom(RealtimePlayer& otherPlayer) {
  LogPlayer("Player left", otherPlayer);
  gameManager->OnPlayerLeftRoom(GamePlayer(otherPlayer));
}

void NetworkGameRunner::OnRoomPropertiesUpdate(const PropertyTable& propertiesThatChanged) {
  gameManager->OnRoomPropertiesUpdate(propertiesThatChanged);
}

void NetworkGameRunner::OnPlayerPropertiesUpdate(RealtimePlayer& targetPlayer, const PropertyTable& changedProps) {
  LogPlayer("Player properties updated", targetPlayer);
  gameManager->OnPlayerPropertiesUpdate(GamePlayer(targetPlayer), changedProps);
}

void NetworkGameRunner::OnMasterClientSwitched(RealtimePlayer& newMasterClient) {
  LogPlayer("Master client switched", newMasterClient);
  gameManager->OnMasterClientSwitched(GamePlayer(newMasterClient));
  // The event doesn't say who the new host is, so it follows the call that gives the player to the
  // game manager.
  onHostChanged.Raise();
}

void NetworkGameRunner::OnEvent(int actorNumber, uint8_t eventCode, const PropertyTable& content) {
  Log::Info("On event data recived");
  gameManager->OnEvent(actorNumber, eventCode, content);
}

}  // namespace ludo
