#pragma once

#include <functional>
#include <optional>

#include "platform/base/log.h"
#include "platform/object/engine_object.h"
#include "platform/realtime/realtime_room.h"
#include "platform/realtime/rooms_listener.h"
#include "platform/realtime/rooms_transport.h"

namespace ludo {

// This device's side of the rooms service: connection, current room, players, and the rules by which shared properties reach all devices in
// one order. Its owner calls `Service` once per frame. Requests return whether they were accepted. The listener hears of their results
// later, never inside the request. The game derives its own class from this one, to make its own rooms and players.
class RoomsClient : public std::enable_shared_from_this<RoomsClient> {
 public:
  RoomsClient(IRoomsListener& listener, std::unique_ptr<IRoomsTransport> transport);
  virtual ~RoomsClient();

  // The user who connects, and the program. Changes take effect with the next connection.
  std::string AppId, AppVersion, OldestVersion, UserId;

  ENetworkClientState State() const { return state; }
  bool InRoom() const { return state == ENetworkClientState::Joined && room; }
  // The current room, or none. After a lost connection, it can still be read until the listener has heard of the loss.
  const std::shared_ptr<RealtimeRoom>& CurrentRoom() const { return room; }
  const std::shared_ptr<RealtimePlayer>& LocalPlayer() const { return localPlayer; }
  // The region of the last connection.
  const std::string& MasterRegion() const { return masterRegion; }
  // An id of the rooms that the service remembers. When it differs from the id of an earlier connection, all rooms of that time are lost.
  const std::string& ServiceMemory() const { return serviceMemory; }

  // Handles everything that has arrived. If the game throws an error for one message, the others are still handled.
  void Service();
  // Passes all waiting messages to the network at once.
  void SendOutgoingCommands() { transport->Flush(); }
  // Ends the connection without telling the listener: for the end of the app.
  void Close();

  // Each request returns whether it was accepted. If it was refused, the listener hears nothing of it.
  bool RequestRegions();
  bool RequestConnect(const std::string& region);
  bool RequestDisconnect(EDisconnectionReason cause);
  // An empty name leaves the naming to the service.
  bool RequestCreateRoom(const std::string& name, const NetworkRoomOptions& options);
  bool RequestJoinRoom(const std::string& name);
  bool RequestRejoinRoom(const std::string& name);
  // Enters the oldest room with a free seat whose properties have all the expected values, or makes one.
  bool RequestJoinRandomOrCreateRoom(const PropertyTable& expected, const std::string& name, const NetworkRoomOptions& options);
  // A player who leaves inactive keeps the seat and can return to it.
  bool RequestLeaveRoom(bool becomeInactive);
  // The service supports neither of these two requests. The listener gets an empty list for the first one, and an error for the second.
  bool RequestFriends(const std::vector<std::string>& userIds);
  bool RequestWebRpc(const std::string& uriPath, const PropertyTable& parameters);
  // Sends an event to all others in the room.
  bool RaiseEvent(uint8_t eventCode, const PropertyTable& content);

 protected:
  virtual std::shared_ptr<RealtimePlayer> MakePlayer(const std::string& name, int actorNumber, bool isLocal,
                                                     const PropertyTable& properties) = 0;
  virtual std::shared_ptr<RealtimeRoom> MakeRoom(const std::string& name, const NetworkRoomOptions& options, bool isOffline) = 0;
  // Receives log messages of the client itself, not of the service.
  virtual void DebugReturn(LogLevel level, const std::string& message) = 0;
  // Derived classes must call this at the end of their constructor, because `MakePlayer` works only then.
  void MakeLocalPlayer();

  // Opens an offline room with this device as its only player, or leaves it. Opening it ends the connection.
  void EnterOfflineRoom(const std::string& name, const NetworkRoomOptions& options);
  void LeaveOfflineRoom();

 private:
  friend class RealtimeRoom;
  friend class RealtimePlayer;
  using Kind = RoomsMessage::Kind;
  enum class Link { None, Opening, Open };

  bool Send(RoomsMessage message);
  bool SendRoomProperties(const PropertyTable& changes);
  void SendPlayerProperties(const PropertyTable& changes);
  bool RequestEntry(RoomsMessage request);
  void CloseConnection();
  std::vector<RoomsMessage> Receive();
  void KeepAlive(int64_t now, int64_t passed);

  void Handle(const RoomsMessage& message);
  void HandleInRoom(const RoomsMessage& message);
  void HandleConnected(const RoomsMessage& message);
  void HandleDisconnected(EDisconnectionReason cause);
  void HandleEntered(const RoomsMessage& message);
  void LeaveUnreadable(Kind request);
  void HandleEnterFailed(const RoomsMessage& message);
  void HandleLeft();
  void TellDisconnected(EDisconnectionReason cause);
  void MakeCurrent(std::shared_ptr<RealtimeRoom> newRoom, int actorNumber);
  RealtimePlayer& TakeOver(const RoomActor& actor);
  void DropRoom();
  void SetState(ENetworkClientState newState);

  Ref<IRoomsListener> listener;
  std::unique_ptr<IRoomsTransport> transport;
  ENetworkClientState state = ENetworkClientState::PeerCreated;
  Link link = Link::None;
  uint64_t connectionNumber = 0;  // changes when a connection ends; its remaining messages are then ignored
  std::string masterRegion, serviceMemory, connectedUserId;
  std::optional<Kind> entering;  // the request to enter a room that is under way
  bool isLeavingUnreadable = false;
  std::shared_ptr<RealtimeRoom> room;
  std::shared_ptr<RealtimePlayer> localPlayer;
  std::vector<std::function<void()>> answers;  // results that need no server; the next `Service` tells the listener
  int64_t lastService = 0, lastPing = 0, silence = 0;
  int32_t sleeps = 0;
  bool isLineProven = true;            // whether the service has answered since this device last slept
  std::vector<RoomsMessage> unproven;  // messages that wait for that answer
};

}  // namespace ludo
