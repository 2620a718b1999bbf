#pragma once

#include <functional>
#include <list>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "platform/realtime/rooms_enums.h"
#include "platform/realtime/rooms_transport.h"

namespace ludo {

// The rules of the rooms service, without sockets: who may enter which room, who is its master, how long seats and rooms are kept, and
// that everyone in a room learns of everything in one order. Whoever owns it (the server program, or `LocalRooms` in tests) brings it
// the connections' messages and the time, and carries its answers. Rooms of different programs, versions and regions never meet.
class RoomsCore {
 public:
  using ConnectionId = uint64_t;
  using Sender = std::function<void(ConnectionId, RoomsMessage)>;
  struct Refusal {
    EFailToJoinReason reason;
    std::string text;
  };

  // Serves these regions. `send` must not call back into the core; after a `Disconnected` the connection is to be closed.
  RoomsCore(std::vector<std::string> regions, Sender send);

  // Sets the time, in microseconds from any start, and does what is due. Call it before each message, and some times a second.
  void Update(int64_t now);
  void Receive(ConnectionId connection, const RoomsMessage& message);
  // The connection ended, for whatever reason.
  void Closed(ConnectionId connection);

  size_t RoomCount() const { return rooms.size(); }
  // The room of this name in which the user has a seat, also while away, as a number that no other room ever gets; 0 for none.
  uint64_t RoomOf(const std::string& userId, const std::string& name) const;

  // Asked before anybody enters a room: a place to exclude users. The room's name is empty when none was asked for.
  std::function<std::optional<Refusal>(const std::string& userId, const std::string& room)> refuseEntry;

 private:
  using Kind = RoomsMessage::Kind;
  struct Actor {
    int32_t number = 0;
    std::string userId;
    ConnectionId connection = 0;  // 0 while the player is away
    bool hasRejoined = false;
    PropertyTable properties;
    int64_t keptUntil = 0;  // while away
  };
  struct Waiting {
    ConnectionId connection;
    RoomsMessage request;
  };
  struct Room {
    uint64_t number = 0;
    std::string realm, name;
    PropertyTable properties;
    std::vector<Actor> actors;  // by number
    int32_t lastActor = 0;
    int64_t heldUntil = 0;         // 0: others may enter
    std::vector<Waiting> waiting;  // for the first player to set the room up
    int64_t keptUntil = 0;         // while nobody is there

    int64_t Setting(RoomProperty property) const { return properties.Get(property).AsInteger(); }
    Actor* FindActor(int64_t number);
    Actor* FindUser(const std::string& userId);
    Actor* FirstActive();
    bool HasFreeSeat() const;
  };
  struct Client {
    std::string realm, userId;
    Room* room = nullptr;
    int32_t actor = 0;
    int64_t lastHeard = 0;
  };

  void Connect(ConnectionId connection, const RoomsMessage& hello);
  void Enter(ConnectionId connection, const RoomsMessage& request);
  void EnterNamed(ConnectionId connection, const RoomsMessage& request);
  void Create(ConnectionId connection, const RoomsMessage& request);
  void AddActor(ConnectionId connection, Room& room, const RoomsMessage& request);
  void Seat(ConnectionId connection, Room& room, Actor& actor);
  void Refuse(ConnectionId connection, EFailToJoinReason reason, std::string text = "");
  void Leave(Client& client, bool keepsSeat);
  void LetOthersIn(Room& room);
  void Remove(Room& room);
  void RemoveExpiredActors(Room& room);
  void HandleInRoom(Client& client, const RoomsMessage& message);
  void ChangeProperties(Client& client, const PropertyTable& changes);
  void SetMaster(Room& room, int32_t actor);

  Room* FindRoom(const std::string& realm, const std::string& name);
  Room* FindMatch(const Client& client, const PropertyTable& expected);
  void Tell(Room& room, const RoomsMessage& message, int32_t exceptActor = 0);

  std::vector<std::string> regions;
  Sender send;
  int64_t now = 0;
  std::unordered_map<ConnectionId, Client> clients;
  std::list<Room> rooms;  // the oldest first
  std::unordered_multimap<std::string, Room*> roomsByName;
  uint64_t lastRoom = 0;
};

}  // namespace ludo
