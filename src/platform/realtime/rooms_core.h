#pragma once

#include <deque>
#include <functional>
#include <limits>
#include <list>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include "platform/realtime/address_groups.h"
#include "platform/realtime/name_guesses.h"
#include "platform/realtime/rooms_enums.h"
#include "platform/realtime/rooms_transport.h"
#include "platform/realtime/vain_searches.h"

namespace ludo {

// What a rooms service allows its clients. Sizes count keys and values, and a little for each entry, seat and room.
struct RoomsLimits {
  size_t nameBytes = 128;
  size_t seats = 16, properties = 128;  // seats of a room; properties of a room or a player
  size_t playerBytes = 16 << 10, roomBytes = 192 << 10;
  size_t roomsOfUser = 32;  // rooms in which a user can have a seat
  // While all rooms together exceed `totalBytes`, each new room replaces another one, and no room grows beyond `matchBytes`, which a match
  // needs at most. There is room for 30,000 matches. This is enough for 10,000 players a day who leave a match unfinished.
  size_t totalBytes = 256 << 20, matchBytes = 48 << 10;
  int64_t longestEmptyMilliseconds = 600'000;
  // How long a match is kept while all its players are away. A room counts as a match when it is closed to new players and has an
  // `EmptyRoomTtl`.
  int64_t matchMilliseconds = 3 * 24 * 3600'000;
  size_t abandonedMatches = 20'000;  // how many matches that `Abandon` has removed are remembered
};

// The rules of the rooms service, without sockets: which player may enter which room, who is its master, and how long seats and rooms are
// kept. All players in a room get all news in the same order. The owner (the server program, or `LocalRooms` in tests) passes in the time
// and the messages of the connections, and sends the answers. Players of different programs and regions never meet. Each room is played in
// its maker's version: a search finds only rooms of its own version, and a player who knows a room's name gets in if their game can play
// it. Handling a message takes hardly longer when there are more rooms and players.
class RoomsCore {
 public:
  using ConnectionId = uint64_t;
  // One message for all these connections, so that it needs to be encoded only once.
  using Sender = std::function<void(std::span<const ConnectionId>, const RoomsMessage&)>;
  struct Refusal {
    EFailToJoinReason reason;
    std::string text;
  };

  // Serves these regions. `send` must not call back into the core. After a `Disconnected`, the owner closes the connection.
  RoomsCore(std::vector<std::string> regions, Sender send, RoomsLimits limits = {});

  // Sets the time, in microseconds from any start, and does what is due. Call it before each message, and several times a second.
  void Update(int64_t now);
  void Receive(ConnectionId connection, RoomsMessage message);
  // The connection ended, for whatever reason.
  void Closed(ConnectionId connection);

  size_t RoomCount() const { return rooms.size(); }
  // The number of the room of this name in which the user has a seat, also while the user is away; 0 for none. No other room ever gets the
  // same number.
  uint64_t RoomOf(const std::string& userId, const std::string& name) const;

  // The address from which a connection comes. One person there could pose as many users. So limits apply to all users of an address
  // together, and to all addresses of a network. Without this function, or when it returns an empty text, they apply to each user.
  std::function<std::string(ConnectionId)> originOf;
  // Whether the owner knows the user of a connection from another day. Such a regular can enter friends' rooms even after another user of
  // the same address has tried too many wrong names.
  std::function<bool(ConnectionId)> isRegular;
  // Called before a user enters a room, and can refuse the user. The room's name is empty for a search.
  std::function<std::optional<Refusal>(const std::string& userId, const std::string& room)> refuseEntry;
  // Set it, before anything else, for a service with a single player. A room that the player has left is then kept until they look for
  // another one, also over an update of the program.
  bool isForOnePlayer = false;

  // All rooms with taken seats, as bytes that a later service can restore. In the restored rooms all players are away at first, as after a
  // lost connection.
  std::string Save() const;
  // Adds saved rooms. Returns false when some are left out because this version can't use them.
  bool Restore(std::string_view bytes);
  // Grows whenever the result of `Save` may have changed.
  uint64_t ChangeCount() const { return changes; }

  // One room in the form of `Save`. Its key stays the same as long as the room exists. Without bytes, the room has ended.
  struct SavedRoom {
    std::string key, bytes;
  };
  // From now on, remembers which rooms change, for `TakeChanges`. At first, all rooms count as changed.
  void RememberChanges();
  // The rooms that changed before this time, in the order of their changes, and at most `most` of them. Two kinds of change are returned at
  // once: a player has taken a seat, or a change had `expected` values.
  std::vector<SavedRoom> TakeChanges(int64_t before = std::numeric_limits<int64_t>::max(), size_t most = SIZE_MAX);

 private:
  using Kind = RoomsMessage::Kind;
  static constexpr auto OverLimit = EDisconnectionReason::DisconnectByOperationLimit;
  static constexpr int64_t Forever = std::numeric_limits<int64_t>::max();
  // The memory that a room and a seat take beside their properties, and that an ordinary match of four takes in all.
  static constexpr size_t RoomBytes = 1536, SeatBytes = 512, OrdinaryMatchBytes = 12 << 10;
  // If the master writes nothing for this many microseconds, no more searching players are sent to the room. The master of a real match
  // writes every second until it begins, which takes some twelve seconds.
  static constexpr int64_t LongestQuiet = 5'000'000;
  struct Actor {
    int32_t number = 0;
    std::string userId;
    ConnectionId connection = 0;  // 0 while the player is away
    bool hasRejoined = false, isSearcher = false;
    int64_t enteredAt = 0;
    PropertyTable properties;
    int64_t keptUntil = 0;  // when the seat ends, while the player is away

    RoomActor Describe() const;
  };
  struct Waiting {
    ConnectionId connection;
    RoomsMessage request;
  };
  struct Room {
    uint64_t number = 0;
    std::string realm, name, maker, origin;
    int version = 0;
    std::string queue;  // where searching players find the room; empty for a room that is entered only by its name
    bool isQueued = false;
    size_t bytes = 0;
    int64_t due = 0;  // the room's next deadline; 0: none
    PropertyTable properties;
    std::vector<Actor> actors;  // by number
    int32_t lastActor = 0;
    int64_t heldUntil = 0;         // other players wait until then; 0: they may enter
    std::vector<Waiting> waiting;  // players who wait until the first one has set up the room
    bool isSetUp = false;          // whether the first player has set up the room
    int64_t quietFrom = 0;         // searching players no longer find the room from then on, unless the master writes before
    int64_t keptUntil = 0;         // when the room ends, while all players are away
    bool isGivenUp = false;        // the last player has left for good, so no match was interrupted
    bool isChanged = false;        // whether the room has changed since `TakeChanges` last returned it
    bool isRestored = false;

    int64_t Setting(RoomProperty property) const { return properties.Get(property).AsInteger(); }
    Actor* FindActor(int64_t number);
    Actor* FindUser(const std::string& userId);
    // A connected user, if possible one who plays in the match; null when all are away.
    Actor* FirstActive();
    bool IsPlayer(const Actor& actor) const;
  };
  struct Client {
    std::string realm, userId, origin;
    int version = 0, oldestVersion = 0;
    Room* room = nullptr;
    int32_t actor = 0;
    bool isRegular = false, isWaiting = false;
    int64_t lastHeard = 0;  // in the time of `awake`
    std::list<ConnectionId>::iterator placeBySilence;
  };

  void Connect(ConnectionId connection, const RoomsMessage& hello);
  void Disconnect(ConnectionId connection, EDisconnectionReason reason);
  void End(ConnectionId connection);
  void Handle(ConnectionId connection, RoomsMessage message);
  void Enter(ConnectionId connection, const RoomsMessage& request);
  void EnterNamed(ConnectionId connection, const RoomsMessage& request);
  void Create(ConnectionId connection, const RoomsMessage& request);
  void AddActor(ConnectionId connection, Room& room, const RoomsMessage& request);
  void Seat(ConnectionId connection, Room& room, Actor& actor);
  void Refuse(ConnectionId connection, EFailToJoinReason reason, std::string text = "");
  enum class Leaving { ByRequest, ByLoss };
  void Leave(Client& client, Leaving how, bool keepsSeat);
  void LetOthersIn(Room& room);
  void EnterWhoWaited();
  // Notes that a client waits no longer. Returns false when the client has gone meanwhile.
  bool StopWaiting(ConnectionId connection);
  void Remove(Room& room);
  // Removes a match that the service can't keep. When its players come back, they are told so, and get back what they have paid.
  void Abandon(Room& room);
  void NoteAbandoned(const RoomsMessage& match);
  bool WasAbandoned(const Client& client, const std::string& name) const;
  void RemoveExpiredActors(Room& room);
  void RemoveActor(Room& room, int32_t number);
  void HandleInRoom(Client& client, RoomsMessage message);
  void ChangeProperties(Room& room, const Actor& writer, PropertyTable changes, const PropertyTable& expected);
  // Puts `changes` into a table of the room. Returns false and changes nothing when the table or the room would grow over a limit.
  bool Store(Room& room, PropertyTable& table, const PropertyTable& changes);
  void NoteVainSearches(const std::vector<Waiting>& searchers, const Room& room);
  void NoteIfVain(const Actor& leaver, const Room& room, bool isGivenUp);
  void CountBytes(Room& room, size_t added, size_t removed = 0);
  // Removes a room of the network that has the most rooms, so that a newcomer can open one. Returns false when the newcomer's own network
  // would then have as many. A room counts once more for each `OrdinaryMatchBytes` of its size, and once more when all its players are
  // away.
  bool MakeWay(const ClientGroups& newcomer);
  void CountShare(const Room& room, bool isGone = false);
  static ClientGroups GroupsOf(const std::string& userId, const std::string& origin);
  // Updates the queue and the deadlines after a change of the room's seats, settings or times.
  void File(Room& room);
  void SetQueued(Room& room, bool isQueued);
  void SetDue(Room& room, int64_t due);
  bool HasFreeSeat(const Room& room) const;
  void SetMaster(Room& room, int32_t actor);
  int64_t SeatKeptUntil(const Room& room) const;
  void KeepEmpty(Room& room, int64_t leastMilliseconds = 0);
  void RemoveEmptyRooms();
  // Returns false when this service can't use the room.
  bool Restore(const RoomsMessage& saved);
  static void Save(const Room& room, std::string& bytes);
  void SaveMemoryId(std::string& bytes) const;
  void NoteChange(Room& room);
  void HurryToSave(const Room& room);

  static size_t BytesOf(const PropertyKey& key, const Scalar& value);
  static size_t BytesOf(const PropertyTable& table);
  static size_t BytesOf(const Actor& actor);
  static int VersionOf(std::string_view text);  // 0 for anything else than a number
  // The queue for players who search for the properties that the room shows in the lobby. A room that shows none is for friends, and has no
  // queue.
  static std::string LobbyQueueOf(const Room& room);

  Room* FindRoom(const std::string& realm, const std::string& name);
  Room* FindMatch(const Client& client, const PropertyTable& expected);
  void Send(ConnectionId connection, const RoomsMessage& message) { send({&connection, 1}, message); }
  void Tell(Room& room, const RoomsMessage& message, int32_t exceptActor = 0);

  // An id of the rooms that this service remembers, which is saved and restored with them. When a device no longer finds its room, this id
  // tells it whether only this room has ended, or the service has lost all rooms.
  std::string memoryId;
  std::vector<std::string> regions;
  Sender send;
  RoomsLimits limits;
  int64_t now = 0, awake = 0;  // `awake` doesn't count while the service sleeps, so that no client seems silent
  std::unordered_map<ConnectionId, Client> clients;
  std::list<ConnectionId> bySilence;  // the client that has been silent for longest first
  std::unordered_map<std::string, std::vector<Room*>> seatsByUser;
  std::unordered_map<std::string, Room> rooms;                        // by realm and name
  std::unordered_map<std::string, std::map<uint64_t, Room*>> queues;  // rooms that searching players can enter, the oldest first
  std::map<std::pair<int64_t, uint64_t>, Room*> deadlines;            // by time and number
  std::unordered_map<uint64_t, Room*> roomsByNumber;
  SharesByGroup shares;
  VainSearches vainSearches;
  NameGuesses guesses;
  std::unordered_map<std::string, RoomsMessage> abandoned;  // by realm and name
  std::deque<std::string> abandonedByAge;                   // the oldest first
  std::deque<Waiting> entering;                             // players who enter when the present message is done
  std::vector<ConnectionId> receivers;                      // only for `Tell`; a member so that its memory is used again
  size_t totalBytes = 0;
  uint64_t lastRoom = 0, changes = 0;
  bool remembersChanges = false;
  std::deque<std::pair<int64_t, std::string>> changed;  // the keys of rooms, with the times of their first changes
};

}  // namespace ludo
