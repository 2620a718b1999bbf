#pragma once

#include <map>
#include <memory>
#include <stdexcept>

#include "platform/realtime/realtime_player.h"
#include "platform/realtime/room_options.h"

namespace ludo {

// What a room holds can't be read, and without it there is nothing to take part in. Whoever has just entered leaves for good.
struct UnreadableRoomError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// The room in which this device is, as it knows it; the game derives its own from it and keeps the match in its properties. A room
// object stands for one stay: whoever returns to a room gets a new one, and writes through an old one are refused. The rooms client
// holds it while it is the current one. An offline room is the same thing without anybody else.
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
  // Whether anybody new can enter.
  bool IsOpen() const { return isOpen; }
  void SetOpen(bool open);
  // For how many milliseconds the service keeps it once nobody is there.
  int EmptyRoomTtl() const { return emptyRoomTtl; }
  void SetEmptyRoomTtl(int milliseconds);

  // Changes properties here at once, hook and callbacks included, and sends them to the others. False outside the room, and then
  // nothing happens.
  virtual bool SetCustomProperties(const PropertyTable& properties);
  // Asks the service to change properties if others still are as expected. Nothing happens here before it has agreed; then everybody reads
  // them in the same order, this device too. When somebody else was quicker nobody hears of it. False outside the room.
  bool AskForCustomProperties(const PropertyTable& properties, const PropertyTable& expected);

 protected:
  // What an offline room begins with, in place of what the service would tell on entering.
  virtual PropertyTable CreatePropertiesForOfflineGame() const { return roomOptions.ToProperties(); }
  // Called with every change of the properties, whoever made it, and on entering with all of them in one table.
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
