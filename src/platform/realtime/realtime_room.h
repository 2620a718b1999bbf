#pragma once

#include <map>
#include <memory>
#include <stdexcept>

#include "platform/realtime/realtime_player.h"
#include "platform/realtime/room_options.h"

namespace ludo {

// Thrown when the properties of a room can't be read, so that this device can't take part in it. If it has just entered the room, it gives
// up its seat.
struct UnreadableRoomError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// The room in which this device is, as far as this device knows its state. The game derives its own class from it and keeps the match in
// its properties. A room object stands for one stay: a device that returns to a room gets a new object, and writes through the old one are
// refused. The rooms client holds the object while this is the current room. An offline room works the same way, but without other players.
class RealtimeRoom : public std::enable_shared_from_this<RealtimeRoom> {
 public:
  RealtimeRoom(std::string name, const NetworkRoomOptions& options, bool isOffline);
  virtual ~RealtimeRoom() = default;

  const std::string& Name() const { return name; }
  bool IsOffline() const { return isOffline; }
  int MaxPlayers() const { return maxPlayers; }
  // By actor number, players who are away included.
  const std::map<int, std::shared_ptr<RealtimePlayer>>& Players() const { return players; }
  // The player of this number, or null.
  RealtimePlayer* FindPlayer(int actorNumber) const;

  // The number of the master: the player whose device does what only one device may do.
  int MasterClientId() const { return masterClientId; }
  bool IsLocalPlayerMaster() const;
  // Asks the service to make another player the master; Returns true when the service was asked. Only the master can ask.
  bool SetMasterClient(int actorNumber);

  // Whether searching players can be sent into this room.
  bool IsVisible() const { return isVisible; }
  void SetVisible(bool visible);
  // Whether new players can enter.
  bool IsOpen() const { return isOpen; }
  void SetOpen(bool open);
  // For how many milliseconds the service keeps the room after the last player has gone.
  int EmptyRoomTtl() const { return emptyRoomTtl; }
  void SetEmptyRoomTtl(int milliseconds);

  // Changes properties here at once, which also calls `InternalCacheProperties` and the listener, and sends them to the others. Outside the
  // room it does nothing and returns false.
  virtual bool SetCustomProperties(const PropertyTable& properties);
  // Asks the service to change properties, but only if the properties in `expected` still have these values. All devices, including this
  // one, then get the changes from the service in the same order. If another device has changed an expected value before, nothing happens.
  // Returns false outside the room.
  bool AskForCustomProperties(const PropertyTable& properties, const PropertyTable& expected);

 protected:
  // The properties at the start of an offline room. Those of other rooms come from the service.
  virtual PropertyTable CreatePropertiesForOfflineGame() const { return roomOptions.ToProperties(); }
  // Called with every change of the properties, by this or another device, and on entering with all of them in one table.
  virtual void InternalCacheProperties(const PropertyTable& /*changes*/) {}
  // The number of the player whose changes are just being read. 0 for changes by this device, and for the properties that the room had when
  // this device entered.
  int Writer() const { return writer; }
  // Whether this device is in this room.
  bool IsJoined() const;

 private:
  friend class RoomsClient;
  void CacheProperties(const PropertyTable& changes, int writer = 0);
  void SendSetting(RoomProperty property, Scalar value);

  std::string name;
  NetworkRoomOptions roomOptions;  // those with which the room was made
  bool isOffline, isVisible, isOpen;
  int maxPlayers, emptyRoomTtl, masterClientId = 0, writer = 0;
  std::map<int, std::shared_ptr<RealtimePlayer>> players;
  RoomsClient* client = nullptr;  // only set while this is the current room
};

}  // namespace ludo
