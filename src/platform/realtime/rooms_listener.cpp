/*
 * Joins the fields of the listener's data structs into one-line texts, with names and messages
 * inserted as they are.
 */
#include "platform/realtime/rooms_listener.h"

namespace ludo {

std::string NetworkRoomInfo::Text() const {
  return "Room: '" + Name + "' " + (IsVisible ? "visible" : "hidden") + "," + (IsOpen ? "open" : "closed") + " " +
         std::to_string(PlayerCount) + "/" + std::to_string(MaxPlayers) + " players.";
}

std::string NetworkTypedLobbyInfo::Text() const {
  return "Lobby: '" + Name + "' " + std::to_string(RoomCount) + " rooms, " + std::to_string(PlayerCount) + " players.";
}

std::string WebRpcResponse::Text() const {
  return "Operation " + std::to_string(OperationCode) + ", code " + std::to_string(ReturnCode) + " (" + DebugMessage + ")";
}

// An online friend without a room gives "on master"; an offline one stays "offline" even when
// `Room` is filled.
std::string NetworkGameFriend::Text() const { return UserId + "\t is: " + (!IsOnline ? "offline" : IsInRoom() ? "playing" : "on master"); }

}  // namespace ludo
