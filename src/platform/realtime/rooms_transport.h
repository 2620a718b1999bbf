#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/base/app_static.h"
#include "platform/base/enum_names.h"
#include "platform/realtime/property_table.h"

namespace ludo {

// A player of a room as the service describes it.
struct RoomActor {
  int32_t number = 0;
  bool isInactive = false, hasRejoined = false;
  PropertyTable properties;
};

// One message between a client and the rooms service. A kind uses only the members named beside it.
struct RoomsMessage {
  enum class Kind : uint8_t {
    // from the client
    Connect,                 // table: "appId", "appVersion", "oldestVersion" (that the client can play), "region", "userId"
    CreateRoom,              // text: name or empty; table: all properties; actors: one, with the player's own properties
    JoinRoom,                // text: name; actors: as above
    RejoinRoom,              // text: name
    JoinRandomOrCreateRoom,  // as CreateRoom; expected: properties that a room must have
    Settled,                 // the client has entered and set up the room, so others may enter
    LeaveRoom,               // flag: keeps the seat
    Ping,                    // number: repeated in the `Pong`
    // both ways; the service passes them on to the others in the room
    // actor: the writer (set by the service); table: the changes; expected: values that the room must still have, otherwise nothing is
    // changed. With `expected`, the writer gets the message, too
    RoomProperties,
    PlayerProperties,  // actor: whose (set by the service); table: the changes
    Event,             // actor: the sender (set by the service); number: the event's code; table: its content
    Master,            // actor: the new master
    // from the service
    Regions,        // text: the best region, or empty
    Connected,      // text: an id of the rooms that the service remembers, the same after a restart
    Disconnected,   // number: an EDisconnectionReason
    EnteredRoom,    // text: name; actor: the client's own number; flag: the room is new; table: all properties; actors: all players
    EnterFailed,    // number: an EFailToJoinReason; text: details
    LeftRoom,       //
    PlayerEntered,  // actors: one
    PlayerLeft,     // actor; flag: whether the player keeps the seat
    Pong,           // number
    ErrorInfo       // text: a problem that the service has with this client, for the client's log
  };

  Kind kind;
  int32_t actor = 0, number = 0;
  bool flag = false;
  std::string text;
  PropertyTable table, expected;
  std::vector<RoomActor> actors;
};
// A message of any other kind is refused.
LUDO_ENUM_NAMES(RoomsMessage::Kind, Connect, CreateRoom, JoinRoom, RejoinRoom, JoinRandomOrCreateRoom, Settled, LeaveRoom, Ping,
                RoomProperties, PlayerProperties, Event, Master, Regions, Connected, Disconnected, EnteredRoom, EnterFailed, LeftRoom,
                PlayerEntered, PlayerLeft, Pong, ErrorInfo)

// A client's way to the rooms service: one connection at a time, on which messages arrive completely and in the order of sending. The rooms
// client owns it and calls `Receive` once per frame. The transport never calls the client.
class IRoomsTransport {
 public:
  virtual ~IRoomsTransport() = default;
  // Looks for the best region; answered by `Regions`, whether or not there is a connection.
  virtual void FindRegions() = 0;
  // Opens a connection that replaces the last one. Messages sent before it is open wait. When the connection fails or ends, `Disconnected`
  // arrives.
  virtual void Open(const std::string& region) = 0;
  // Ends the connection; nothing more arrives from it.
  virtual void Close() = 0;
  virtual void Send(RoomsMessage message) = 0;
  // Passes all waiting messages to the network at once, because the app may be about to sleep.
  virtual void Flush() = 0;
  // What has arrived since the last call.
  virtual std::vector<RoomsMessage> Receive() = 0;
};

// Makes the connection to the rooms service. Each start of the app sets this function before the first match. Without it, every connection
// fails.
inline AppStatic<std::function<std::unique_ptr<IRoomsTransport>()>> makeRoomsTransport;

}  // namespace ludo
