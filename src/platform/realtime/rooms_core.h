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

// What one rooms service takes from its clients. Sizes are those of keys and values, with a little for each entry, seat and room.
struct RoomsLimits {
  size_t nameBytes = 128;
  size_t seats = 16, properties = 128;  // of a room; and of a room or a player
  size_t playerBytes = 16 << 10, roomBytes = 192 << 10;
  size_t roomsOfUser = 32;  // in which a user has a seat
  // While all rooms together are larger, each new one takes the place of another, and none grows beyond what a match needs. There is room
  // for 30,000 matches, as many as 10,000 players a day can leave waiting.
  size_t totalBytes = 256 << 20, matchBytes = 48 << 10;
  int64_t longestEmptyMilliseconds = 600'000;
  // For a match: a room that lets nobody new in, and is to be kept at all.
  int64_t matchMilliseconds = 3 * 24 * 3600'000;
  size_t abandonedMatches = 20'000;  // that are remembered
};

// The rules of the rooms service, without sockets: which player may enter which room, who is its master, and how long seats and rooms are
// kept. All players in a room learn of everything in one order. The owner (the server program, or `LocalRooms` in tests) brings the
// connections' messages and the time, and carries the answers. Players of different programs and regions never meet. Each room is played in
// its maker's version: a search finds only rooms of its own version, and a player who knows a room's name gets in if their game can play
// it. More rooms or players make no message slower, but for the logarithm in two ordered sets.
class RoomsCore {
 public:
  using ConnectionId = uint64_t;
  // One message for all these connections, so that it needs to be encoded only once.
  using Sender = std::function<void(std::span<const ConnectionId>, const RoomsMessage&)>;
  struct Refusal {
    EFailToJoinReason reason;
    std::string text;
  };

  // Serves these regions. `send` must not call back into the core; after a `Disconnected` the connection is to be closed.
  RoomsCore(std::vector<std::string> regions, Sender send, RoomsLimits limits = {});

  // Sets the time, in microseconds from any start, and does what is due. Call it before each message, and some times a second.
  void Update(int64_t now);
  void Receive(ConnectionId connection, RoomsMessage message);
  // The connection ended, for whatever reason.
  void Closed(ConnectionId connection);

  size_t RoomCount() const { return rooms.size(); }
  // The room of this name in which the user has a seat, also while away, as a number that no other room ever gets; 0 for none.
  uint64_t RoomOf(const std::string& userId, const std::string& name) const;

  // The address from which a connection comes. One stranger there could pose as many users, so where something runs out, all users of an
  // address count together, and so do all addresses of a network. Without it, or where it is empty, each user counts alone.
  std::function<std::string(ConnectionId)> originOf;
  // Asked before a user enters a room: a place to exclude users. The room's name is empty for a search.
  std::function<std::optional<Refusal>(const std::string& userId, const std::string& room)> refuseEntry;
  // The service has only one player. A room that they have left is kept until they look for another one, also over an update of the
  // program. Set it before anything else.
  bool isForOnePlayer = false;

  // All rooms with taken seats, as bytes for a later service. There all players are away at first, as after a lost connection.
  std::string Save() const;
  // Adds saved rooms. False when some are left out, as this version can't use them.
  bool Restore(std::string_view bytes);
  // Grows whenever `Save` may have something new to say.
  uint64_t ChangeCount() const { return changes; }

  // One room as `Save` would give it, under a key that it keeps for life. Without bytes the room has ended.
  struct SavedRoom {
    std::string key, bytes;
  };
  // Notes all rooms as changed, and from now on each that changes.
  void RememberChanges();
  // The rooms that have changed before this time, the first first, and at most so many. A new seat, and a change that several devices had
  // to agree on, come at once.
  std::vector<SavedRoom> TakeChanges(int64_t before = std::numeric_limits<int64_t>::max(), size_t most = SIZE_MAX);

 private:
  using Kind = RoomsMessage::Kind;
  static constexpr auto OverLimit = EDisconnectionReason::DisconnectByOperationLimit;
  static constexpr int64_t Forever = std::numeric_limits<int64_t>::max();
  // What they take up beside their properties, and what a match of four does with all of them.
  static constexpr size_t RoomBytes = 1536, SeatBytes = 512, OrdinaryMatchBytes = 12 << 10;
  // Microseconds. The master of a real match writes every second until it begins, which takes some twelve.
  static constexpr int64_t LongestQuiet = 5'000'000;
  struct Actor {
    int32_t number = 0;
    std::string userId;
    ConnectionId connection = 0;  // 0 while the player is away
    bool hasRejoined = false, isSearcher = false;
    int64_t enteredAt = 0;
    PropertyTable properties;
    int64_t keptUntil = 0;  // while away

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
    std::string queue;  // where those who search for a match look for it; empty for a room that is entered by its name alone
    bool isQueued = false;
    size_t bytes = 0;
    int64_t due = 0;  // when something runs out; 0: nothing will
    PropertyTable properties;
    std::vector<Actor> actors;  // by number
    int32_t lastActor = 0;
    int64_t heldUntil = 0;         // 0: others may enter
    std::vector<Waiting> waiting;  // for the first player to set the room up
    bool isSetUp = false;          // as that player has said
    int64_t quietFrom = 0;         // unless the master writes something before: nobody searching is sent to a match that stands still
    int64_t keptUntil = 0;         // while nobody is there
    bool isGivenUp = false;        // by the last one who was there: nobody's match was interrupted
    bool isChanged = false;        // since it was last taken
    bool isRestored = false;

    int64_t Setting(RoomProperty property) const { return properties.Get(property).AsInteger(); }
    Actor* FindActor(int64_t number);
    Actor* FindUser(const std::string& userId);
    // Somebody who plays, if possible.
    Actor* FirstActive();
    bool IsPlayer(const Actor& actor) const;
  };
  struct Client {
    std::string realm, userId, origin;
    int version = 0, oldestVersion = 0;
    Room* room = nullptr;
    int32_t actor = 0;
    bool isWaiting = false;
    int64_t lastHeard = 0;  // by `awake`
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
  // False when the client has gone meanwhile.
  bool StopWaiting(ConnectionId connection);
  void Remove(Room& room);
  // Removes a match that the service can't keep. Its players hear so when they come back, and get back what they have paid.
  void Abandon(Room& room);
  void NoteAbandoned(const RoomsMessage& match);
  bool WasAbandoned(const Client& client, const std::string& name) const;
  void RemoveExpiredActors(Room& room);
  void RemoveActor(Room& room, int32_t number);
  void HandleInRoom(Client& client, RoomsMessage message);
  void ChangeProperties(Room& room, const Actor& writer, PropertyTable changes, const PropertyTable& expected);
  // False, with nothing changed, when the table or its room would grow over a limit.
  bool Store(Room& room, PropertyTable& table, const PropertyTable& changes);
  void NoteVainSearches(const std::vector<Waiting>& searchers, const Room& room);
  void NoteIfVain(const Actor& leaver, const Room& room, bool isGivenUp);
  void CountBytes(Room& room, size_t added, size_t removed = 0);
  // When there can be no more rooms, the network that has most loses one, unless the newcomer's would then have as many. A room counts as
  // so many as its bytes are ordinary matches, and an empty one as one more.
  bool MakeWay(const ClientGroups& newcomer);
  void CountShare(const Room& room, bool isGone = false);
  static ClientGroups GroupsOf(const std::string& userId, const std::string& origin);
  // Puts a room whose seats, settings or times have changed into its queue and among the deadlines, or takes it out.
  void File(Room& room);
  void SetQueued(Room& room, bool isQueued);
  void SetDue(Room& room, int64_t due);
  bool HasFreeSeat(const Room& room) const;
  void SetMaster(Room& room, int32_t actor);
  int64_t SeatKeptUntil(const Room& room) const;
  void KeepEmpty(Room& room, int64_t leastMilliseconds = 0);
  void RemoveEmptyRooms();
  // False when it isn't a room of this service's.
  bool Restore(const RoomsMessage& saved);
  static void Save(const Room& room, std::string& bytes);
  void SaveMemoryId(std::string& bytes) const;
  void NoteChange(Room& room);
  void HurryToSave(const Room& room);

  static size_t BytesOf(const PropertyKey& key, const Scalar& value);
  static size_t BytesOf(const PropertyTable& table);
  static size_t BytesOf(const Actor& actor);
  static int VersionOf(std::string_view text);  // 0 for anything else than a number
  // Where those look who ask for what the room shows in the lobby. One that shows nothing is for friends, and has none.
  static std::string LobbyQueueOf(const Room& room);

  Room* FindRoom(const std::string& realm, const std::string& name);
  Room* FindMatch(const Client& client, const PropertyTable& expected);
  void Send(ConnectionId connection, const RoomsMessage& message) { send({&connection, 1}, message); }
  void Tell(Room& room, const RoomsMessage& message, int32_t exceptActor = 0);

  // Names what this service remembers of rooms, and goes with them from one service to the next. A device that misses a room knows by it
  // whether that room has ended, or was forgotten with all others.
  std::string memoryId;
  std::vector<std::string> regions;
  Sender send;
  RoomsLimits limits;
  int64_t now = 0, awake = 0;  // the second leaves out what the service slept through, which is nobody's silence
  std::unordered_map<ConnectionId, Client> clients;
  std::list<ConnectionId> bySilence;  // the longest first
  std::unordered_map<std::string, std::vector<Room*>> seatsByUser;
  std::unordered_map<std::string, Room> rooms;                        // by realm and name
  std::unordered_map<std::string, std::map<uint64_t, Room*>> queues;  // rooms that take strangers, the oldest first
  std::map<std::pair<int64_t, uint64_t>, Room*> deadlines;            // by time and number
  std::unordered_map<uint64_t, Room*> roomsByNumber;
  SharesByGroup shares;
  VainSearches vainSearches;
  NameGuesses guesses;
  std::unordered_map<std::string, RoomsMessage> abandoned;  // by realm and name
  std::deque<std::string> abandonedByAge;                   // the oldest first
  std::deque<Waiting> entering;                             // as soon as what is going on is done
  std::vector<ConnectionId> receivers;                      // of `Tell`, which keeps its memory
  size_t totalBytes = 0;
  uint64_t lastRoom = 0, changes = 0;
  bool remembersChanges = false;
  std::deque<std::pair<int64_t, std::string>> changed;  // the keys of rooms, with the times of their first changes
};

}  // namespace ludo
