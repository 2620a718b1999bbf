#pragma once

#include <map>
#include <memory>
#include <stdexcept>

#include "platform/realtime/realtime_player.h"
#include "platform/realtime/room_options.h"

namespace ludo {

// The properties of a room can't be read, so this device can't take part in it. If it has just entered, it leaves for good.
struct UnreadableRoomError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// The room in which this device is, as it knows it; the game derives its own from it and keeps the match in its properties. A room object
// stands for one stay: a device that returns to a room gets a new one, and writes through an old one are refused. The rooms client holds it
// while it is the current one. An offline room is the same without other players.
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

  // The player whose device does what must happen once for all.
  int MasterClientId() const { return masterClientId; }
  bool IsLocalPlayerMaster() const;
  // Asks the service to make another player the master; true when it was asked. Only the master can.
  bool SetMasterClient(int actorNumber);

  // Whether strangers are matched into it.
  bool IsVisible() const { return isVisible; }
  void SetVisible(bool visible);
  // Whether new players can enter.
  bool IsOpen() const { return isOpen; }
  void SetOpen(bool open);
  // For how many milliseconds the service keeps it after the last player has gone.
  int EmptyRoomTtl() const { return emptyRoomTtl; }
  void SetEmptyRoomTtl(int milliseconds);

  // Changes properties here at once, hook and callbacks included, and sends them to the others. False outside the room, and then
  // nothing happens.
  virtual bool SetCustomProperties(const PropertyTable& properties);
  // Asks the service to change properties on the condition that others still have the expected values. If they have, all devices read the
  // changes in the same order, this one too, and not before. If another device was quicker, nothing happens. False outside the room.
  bool AskForCustomProperties(const PropertyTable& properties, const PropertyTable& expected);

 protected:
  // What an offline room begins with, in place of what the service would tell on entering.
  virtual PropertyTable CreatePropertiesForOfflineGame() const { return roomOptions.ToProperties(); }
  // Called with every change of the properties, by this or another device, and on entering with all of them in one table.
  virtual void InternalCacheProperties(const PropertyTable& /*changes*/) {}
  // Who has made the changes that have just arrived: a player's number, or 0 for this device's own and for what was there on entering.
  int Writer() const { return writer; }
  // Whether this device is in this room.
  bool IsJoined() const;

 private:
  friend class RoomsClient;
  void CacheProperties(const PropertyTable& changes, int writer = 0);
  void SendSetting(RoomProperty property, Scalar value);

  std::string name;
  NetworkRoomOptions roomOptions;  // that it was made with
  bool isOffline, isVisible, isOpen;
  int maxPlayers, emptyRoomTtl, masterClientId = 0, writer = 0;
  std::map<int, std::shared_ptr<RealtimePlayer>> players;
  RoomsClient* client = nullptr;  // while it is the current room
};

}  // namespace ludo
