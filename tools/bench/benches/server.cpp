/*
 * Measures the real server from outside: how quickly it relays room messages, how many user saves
 * it takes, and how it holds up in a siege. For the rooms, one match is recorded through a wrapped
 * transport and then replayed by up to three RoomsLoad objects, each run by one thread at a time.
 * Every replayed message carries its send time, so the receiving seats can work out the delay
 * themselves. The script must outlive the loads, and the count of messages under way carries over
 * from the paced run to the flat-out one.
 */
#include <sys/epoll.h>
#include <sys/resource.h>
#include <unistd.h>

#include <list>
#include <map>
#include <random>
#include <span>
#include <thread>

#include "bench.h"
#include "data/enums/game_types.h"
#include "data/models/config_document.h"
#include "data/models/user_models.h"
#include "platform/loop/time.h"
#include "platform/record/record_json.h"
#include "support/game_stage.h"
#include "support/match_setup.h"
#include "support/processes.h"
#include "support/raw_client.h"
#include "support/siege.h"

namespace ludo {
namespace {

using RoomsKind = RoomsMessage::Kind;
constexpr int64_t OneSecond = 1'000'000;

// Never goes backwards and is the same for all threads, so a time that one seat stamps can be
// subtracted when another seat receives it.
int64_t RealMicros() { return std::chrono::steady_clock::now().time_since_epoch() / std::chrono::microseconds(1); }

struct Said {
  int64_t pause;  // microseconds since the message before
  RoomsMessage message;
};

// Records what a device sends to the others in its room.
class Recorder : public IRoomsTransport {
 public:
  Recorder(std::unique_ptr<IRoomsTransport> real, std::vector<Said>& script) : real(std::move(real)), script(script) {}

  void FindRegions() override { real->FindRegions(); }
  void Open(const std::string& region) override { real->Open(region); }
  void Close() override { real->Close(); }
  void Flush() override { real->Flush(); }
  std::vector<RoomsMessage> Receive() override { return real->Receive(); }
  void Send(RoomsMessage message) override {
    if (message.kind == RoomsKind::RoomProperties || message.kind == RoomsKind::PlayerProperties || message.kind == RoomsKind::Event) {
      // std::exchange hands back the previous time while it stores the new one: after a message at
      // 5'000, one at 8'000 gets a pause of 3'000.
      const int64_t now = Time::UnscaledMicros(), before = std::exchange(last, now);
      script.push_back({script.empty() ? 0 : now - before, message});
      script.back().message.table.Erase(RoomProperty::Players);  // there was only one player; here all four have to get the message
    }
    real->Send(std::move(message));
  }

 private:
  std::unique_ptr<IRoomsTransport> real;
  std::vector<Said>& script;
  int64_t last = 0;
};

// Records some minutes of a real match of four. The other seats are bots, so one device sends everything that four devices would.
std::vector<Said> RecordMatch() {
  std::vector<Said> script;
  GameStage game;
  // The earlier factory is copied into make. If the lambda read *makeRoomsTransport when it is
  // called, it would find itself there and never end.
  game.onEveryLife = [&] { *makeRoomsTransport = [&, make = *makeRoomsTransport] { return std::make_unique<Recorder>(make(), script); }; };
  game.StartInLobby();
  game.StartMatch({.gameMode = "Classic", .gameType = EGameType::Multiplayer});
  game.Wait(300);
  return script;
}

// The rooms of one thread. Each message contains the time at which it was sent. It arrives three times, and each arrival is measured.
class RoomsLoad {
 public:
  RoomsLoad(uint16_t port, const std::vector<Said>& script) : port(port), script(script) {}
  ~RoomsLoad() { close(poll); }

  // Seat 0 creates the room, and the others can join only after that. The number must be unique
  // among all threads, because the room's name and the identities come from it.
  void AddRoom(int number) {
    Room& room = rooms.emplace_back();
    RawClient backend(port);
    const std::string name = "room" + std::to_string(number);
    for (int i = 0; i < 4; i++) {
      const Identity who{name + "-" + std::to_string(i)};
      Seat& seat = seats.emplace_back(port, room);
      backend.GetUser(who);
      seat.client.ConnectToRooms(who);
      if ((i ? seat.client.JoinRoom(name) : seat.client.CreateRoom(name)).kind != RoomsKind::EnteredRoom)
        throw std::runtime_error("no seat");
      epoll_event event{.events = EPOLLIN, .data = {.ptr = room.seats[i] = &seat}};
      epoll_ctl(poll, EPOLL_CTL_ADD, seat.client.Socket(), &event);
      pings.emplace(RealMicros() + static_cast<int64_t>(random() % (2 * OneSecond)), &seat);
    }
    // Each room starts at another point of the match, with all properties that were set before.
    RoomsMessage state{RoomsKind::RoomProperties};
    // With next at 3, messages 0 to 2 are merged into one state, and Say goes on with message 3.
    // This state has no "sent" entry, so it counts neither as a delay nor as under way.
    room.next = random() % script.size();
    for (const Said& said : std::span(script).first(room.next))
      if (said.message.kind == RoomsKind::RoomProperties) MergeInto(state.table, said.message.table);
    room.seats[0]->client.Send(state);
    Pump(0);
  }

  void Idle(int64_t micros) {
    for (const int64_t end = RealMicros() + micros; RealMicros() < end;) Pump(1);
  }

  // Keeps each room in due exactly once, under the time of its next message. There must be at
  // least one room, because the loop reads due.begin() without a test.
  void PlayAtRealPace(int64_t micros) {
    const int64_t start = RealMicros();
    std::multimap<int64_t, Room*> due;
    for (Room& room : rooms) due.emplace(start + static_cast<int64_t>(random() % (2 * OneSecond)), &room);
    for (int64_t now = start; now < start + micros; Pump(1), now = RealMicros())
      while (due.begin()->first <= now) {
        const auto [time, room] = *due.begin();
        due.erase(due.begin());
        Say(*room);
        // Counts from the planned time, not from now, so a late thread catches up instead of
        // slowing the match. A room due at 1'000'000 whose next pause is 40'000 is due again at
        // 1'040'000, even if it spoke at 1'003'000.
        due.emplace(time + script[room->next % script.size()].pause, room);
      }
    WaitForAll();
  }

  // Each room sends the next part of its match as soon as the last one has arrived, as fast as the server's limit for one client allows.
  void PlayFlatOut(int64_t micros) {
    // A batch of 16 at most every 50 milliseconds makes about 320 messages a second for one room,
    // plus those that share a frame with the last. A room with an arrival still missing stays
    // silent.
    constexpr int64_t shortestPause = 50'000, burst = 16;
    for (const int64_t end = RealMicros() + micros; RealMicros() < end; Pump(0))
      for (Room& room : rooms)
        if (room.underWay == 0 && RealMicros() - room.lastSaid > shortestPause) Say(room, burst);
    WaitForAll();
  }

  int64_t UnderWay() const {
    int64_t count = 0;
    for (const Room& room : rooms) count += room.underWay;
    return count;
  }

  std::vector<double> delays;  // in milliseconds

 private:
  struct Seat;
  struct Room {
    Seat* seats[4];
    size_t next = 0;
    int64_t underWay = 0, lastSaid = 0;
  };
  struct Seat {
    Seat(uint16_t port, Room& room) : client(port), room(room) {}
    RawClient client;
    Room& room;
  };

  // Sends at least so many messages, and also those that the match sent in the same frame as the last one.
  void Say(Room& room, int64_t count = 1) {
    RawClient& speaker = room.seats[random() % 4]->client;
    std::string frames;
    // The script must not be empty, as next is wrapped by its size. At its end, the first
    // message's pause of 0 makes the loop go on with the start of the script in the same batch.
    do {
      RoomsMessage message = script[room.next++ % script.size()].message;
      message.expected = {};  // the rooms are never in the state that the recorded change expects
      message.table["sent"] = room.lastSaid = RealMicros();
      frames += RawClient::Frame(wire::Bytes(message));
      room.underWay += 3;
    } while (--count > 0 || script[room.next % script.size()].pause == 0);
    speaker.Write(frames);
  }

  // Does all the reading and pinging for this thread's seats, so each loop above has to keep
  // calling it. It waits at most the given time for an event; with 0 it only takes what is there.
  void Pump(int milliseconds) {
    for (const int64_t now = RealMicros(); pings.begin()->first <= now; pings.erase(pings.begin())) {
      pings.begin()->second->client.Send(RoomsMessage{RoomsKind::Ping});
      // The new entry lies two seconds after now, so begin() is still the ping just sent until the
      // loop erases it, and the map never runs empty.
      pings.emplace(now + 2 * OneSecond, pings.begin()->second);
    }
    epoll_event events[256];
    for (int i = 0, count = epoll_wait(poll, events, std::size(events), milliseconds); i < count; i++) {
      Seat& seat = *static_cast<Seat*>(events[i].data.ptr);
      // A closed socket would count as readable at every wait, so a seat whose Fill returns false
      // leaves the set. Messages it already holds are still read below.
      if (!seat.client.Fill(false)) epoll_ctl(poll, EPOLL_CTL_DEL, seat.client.Socket(), nullptr);
      for (RoomsMessage message; seat.client.Next(message);)
        if (const Scalar* sent = message.table.Find("sent")) {
          delays.push_back(static_cast<double>(RealMicros() - sent->AsInteger()) / 1000);
          seat.room.underWay--;
        }
    }
  }

  // Gives up after two seconds. What is still missing then stays in underWay and ends up in
  // rooms_lost.
  void WaitForAll() {
    for (const int64_t end = RealMicros() + 2 * OneSecond; UnderWay() && RealMicros() < end;) Pump(1);
  }

  const uint16_t port;
  const std::vector<Said>& script;
  const int poll = epoll_create1(EPOLL_CLOEXEC);
  // Seeded with the descriptor, which differs among loads that exist at the same time, so they
  // make different choices. This needs poll to be declared first.
  std::mt19937 random{static_cast<unsigned>(poll)};
  // Lists, because epoll events, pings and seats keep pointers and references to the elements,
  // which a growing vector would move.
  std::list<Room> rooms;
  std::list<Seat> seats;
  std::multimap<int64_t, Seat*> pings;
};

// Returns when all threads are done, since the jthreads join as the vector is destroyed. Meanwhile
// each load belongs to one thread and needs no lock.
void OnThreads(std::list<RoomsLoad>& loads, const std::function<void(RoomsLoad&)>& action) {
  std::vector<std::jthread> threads;
  for (RoomsLoad& load : loads) threads.emplace_back(action, std::ref(load));
}

std::vector<double> TakeDelays(std::list<RoomsLoad>& loads) {
  std::vector<double> all;
  for (RoomsLoad& load : loads) std::ranges::copy(std::exchange(load.delays, {}), std::back_inserter(all));
  return all;
}

void MeasureRooms(int count) {
  const int roomCount = count ? count : 2000;
  rlimit files{};
  getrlimit(RLIMIT_NOFILE, &files);
  // Raises the soft limit to the hard one, because 2000 rooms need 8000 sockets in this process
  // alone.
  files.rlim_cur = files.rlim_max;
  setrlimit(RLIMIT_NOFILE, &files);
  const std::vector<Said> script = RecordMatch();
  ServerProcess server;
  std::list<RoomsLoad> loads;
  // Gives each load a room before the threads start, because PlayAtRealPace and Pump need at least
  // one. With three loads, next starts at 3, and the threads draw the other numbers from it.
  for (int i = 0; i < std::min(roomCount, 3); i++) loads.emplace_back(server.Port(), script).AddRoom(i);
  std::atomic<int> next = static_cast<int>(loads.size());
  OnThreads(loads, [&](RoomsLoad& load) {
    for (int number = 0; (number = next++) < roomCount;) load.AddRoom(number);
    load.Idle(OneSecond / 2);
  });

  constexpr int pacedSeconds = 15;
  OnThreads(loads, [](RoomsLoad& load) { load.PlayAtRealPace(pacedSeconds * OneSecond); });
  std::vector<double> delays = TakeDelays(loads);
  std::ranges::sort(delays);
  Bench::Print("rooms_paced_per_second", static_cast<double>(delays.size()) / pacedSeconds);
  Bench::Print("rooms_relay_median_ms", delays.at(delays.size() / 2));
  Bench::Print("rooms_relay_p99_ms", delays.at(delays.size() * 99 / 100));

  // The time is measured, not taken as 4 seconds, because PlayFlatOut also waits for the last
  // arrivals.
  const double milliseconds = Bench::Milliseconds([&] { OnThreads(loads, [](RoomsLoad& load) { load.PlayFlatOut(4 * OneSecond); }); });
  Bench::Print("rooms_relay_per_second", static_cast<double>(TakeDelays(loads).size()) * 1000 / milliseconds);
  int64_t lost = 0;
  for (const RoomsLoad& load : loads) lost += load.UnderWay();
  Bench::Print("rooms_lost", static_cast<double>(lost));
  Bench::Print("rooms_server_mb", server->PeakMegabytes());
}

void MeasureBackend(int count) {
  // A player who has something of every collectible.
  const auto config = ReadConfigDocument();
  const auto player = Clone(*config->UserStartingDataModel);
  for (const auto& item : config->CollectionItems) {
    player->UserDiceDataModels.push_back(std::make_shared<UserCollectionItemModel>());
    player->UserDiceDataModels->back()->CollectionItemDataId = item->Id;
  }
  std::vector<std::vector<std::string>> bodies(static_cast<size_t>(count ? count : 50));
  for (size_t client = 0; client < bodies.size(); client++) {
    player->Id = "player" + std::to_string(client);
    // Two versions of each record, because SQLite doesn't write what hasn't changed.
    for (player->Coins = 0; player->Coins < 2; player->Coins++) bodies[client].push_back(WriteJson(*player));
  }
  ServerProcess server;
  std::atomic<int> saved = 0, failed = 0;
  const double milliseconds = Bench::Milliseconds([&] {
    std::vector<std::jthread> threads;
    for (const std::vector<std::string>& own : bodies)
      threads.emplace_back([&, end = RealMicros() + 5 * OneSecond] {
        RawClient client(server.Port());
        const std::string secret = Secrets::New();
        for (size_t i = 0; RealMicros() < end; i++)
          (client.Ask("/api/users/save_user_data", secret, own[i % 2]).code == 200 ? saved : failed)++;
      });
  });
  Bench::Print("backend_saves_per_second", saved * 1000.0 / milliseconds);
  // The ending "_failed" matters: with it, Print makes the program exit with 1 if the value isn't
  // 0.
  Bench::Print("backend_saves_failed", failed);
}

size_t MegabytesOnDisk(const ServerProcess& server) {
  uintmax_t bytes = 0;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(server.Folder() / "data"))
    if (entry.is_regular_file()) bytes += entry.file_size();
  return bytes >> 20;
}

void MeasureSiege(int addresses) {
  const int seconds = Bench::arguments.empty() ? 60 : std::stoi(Bench::arguments[0]);
  // Both limits are small, so that the attackers reach them.
  constexpr int MegabytesForData = 256, FilesForConnections = 4000, Crowd = 1000;
  ServerProcess server({"--data-limit", std::to_string(MegabytesForData)}, FilesForConnections);
  const auto rest = [&](const std::string& when) {
    Bench::Print("siege_server_mb_" + when, server->Megabytes());
    Bench::Print("siege_open_files_" + when, static_cast<double>(server->OpenFiles()));
  };
  // Runs a short siege first, so that "before" already includes the memory that the server always needs under load.
  Siege::Run(server.Port(), 20, std::chrono::seconds(10), 0);
  rest("before");
  Siege::Figures players = Siege::Run(server.Port(), addresses ? addresses : 2000, std::chrono::seconds(seconds), Crowd);
  const auto print = [](const std::string& figure, std::vector<double>& delays) {
    std::ranges::sort(delays);
    if (delays.empty()) return;
    Bench::Print(figure + "_p99_ms", delays[delays.size() * 99 / 100]);
    Bench::Print(figure + "_worst_ms", delays.back());
  };
  print("siege_save", players.saves);
  print("siege_start", players.starts);
  print("siege_relay", players.relays);
  print("siege_search", players.searches);
  print("siege_crowd", players.crowd);
  print("siege_first_start", players.firstStarts);
  print("siege_return", players.returns);
  print("siege_new_phone", players.newPhones);
  Bench::Print("siege_new_players", static_cast<double>(players.newPlayers));
  Bench::Print("siege_rounds", static_cast<double>(players.rounds));
  int failures = 0;
  for (const auto& [what, times] : players.failures) {
    std::printf("%d times: %s\n", times, what.c_str());
    failures += times;
  }
  Bench::Print("siege_failures", failures);
  std::this_thread::sleep_for(std::chrono::seconds(65));  // once a minute, the server frees the memory that it doesn't need any more
  rest("after");
  std::printf("%s", server->Output().c_str());
  Bench::Print("siege_disk_mb", static_cast<double>(MegabytesOnDisk(server)));
}

// Constructing a Bench registers it before main looks for it. The function gets COUNT, or 0 if
// there is none, and then picks its own default.
const Bench siegeBench("siege", "players beside so many hostile addresses, for SEED seconds", MeasureSiege);
const Bench roomsBench("rooms", "so many rooms of four on the real server: at the pace of a real match, then flat out", MeasureRooms);
const Bench backendBench("backend", "saves of so many clients on the real server", MeasureBackend);

}  // namespace
}  // namespace ludo
