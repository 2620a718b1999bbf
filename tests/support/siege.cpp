#include "support/siege.h"

#include <sys/socket.h>

#include <algorithm>
#include <list>
#include <random>
#include <thread>

#include "support/raw_client.h"

namespace ludo {
namespace {

using Kind = RoomsMessage::Kind;
using RealTime = std::chrono::steady_clock;
constexpr const char *SavePath = "/api/users/save_user_data", *Mode = "siege";

// Each address is in a network of its own.
std::string AddressOf(int number) { return "127." + std::to_string(1 + number / 250) + "." + std::to_string(1 + number % 250) + ".1"; }
std::string PlayersAddress(int number) { return AddressOf(10'000 + number); }
const std::string SharedAddress = PlayersAddress(100);
// All addresses are in one network, as reported by a proxy.
std::string AddressOfWideNetwork(int number) {
  char text[40];
  return {text, static_cast<size_t>(std::snprintf(text, sizeof text, "2001:db8:7:%x::1", number % 65'536))};
}

// An account that an attacker uses again and again, because new ones can only be created until the database is full.
Identity Stranger(const std::string& from, int number) {
  std::string name = "eve-" + from + "-" + std::to_string(number);
  for (const char mark : {'.', ':'}) std::ranges::replace(name, mark, '-');
  return {name, Secrets::Hash(name)};
}

std::string SaveOf(const Identity& who, const std::string& members) {
  return R"({"_id":")" + who.Id() + R"(","userPublicId":")" + who.publicId + R"(",)" + members + "}";
}

// A JSON list with so many copies of the item.
std::string ListOf(size_t count, const std::string& item) {
  std::string list = "[" + item;
  for (size_t i = 1; i < count; i++) list += "," + item;
  return list + "]";
}

RoomsMessage Search() {
  NetworkRoomOptions options{.MaxPlayers = 2, .PlayerTtl = -1, .EmptyRoomTtl = 300'000};
  options.CustomRoomPropertiesForLobby = {"mode"};
  RoomsMessage search{.kind = Kind::JoinRandomOrCreateRoom, .table = options.ToProperties()};
  search.table["mode"] = Mode;
  search.expected = {{"mode", Mode}, {RoomProperty::MaxPlayers, 2}};
  return search;
}

}  // namespace

struct Siege::Phone {
  Identity who;
  std::unique_ptr<RawClient> client;
};

Siege::Figures Siege::Run(uint16_t port, int addresses, std::chrono::seconds duration, int players) {
  Siege siege(port, addresses);
  std::vector<Phone> crowd = siege.Gather(players);
  siege.end = RealTime::now() + duration;
  {
    const int attackers = std::min(addresses, 20);
    std::vector<std::jthread> threads;
    for (int i = 0; i < attackers; i++) threads.emplace_back([&, i] { siege.Attack(i, attackers); });
    for (int i = 0; i < 4; i++)
      threads.emplace_back([&, i] {
        for (int round = i; !siege.IsOver(); round += 4) siege.AttackFrom(AddressOfWideNetwork(round), round / 4 + i);
      });
    threads.emplace_back([&] {
      for (int round = 0; !siege.IsOver(); round++) siege.AttackFrom(SharedAddress, round);
    });
    threads.emplace_back([&] { siege.ShareAnAddress(crowd); });
    threads.emplace_back([&] { siege.HoldConnections(); });
    threads.emplace_back([&] { siege.MakeAccounts(); });
    threads.emplace_back([&] { siege.BeginToPlay(); });
    threads.emplace_back([&] { siege.MoveInAndOn(); });
    threads.emplace_back([&] { siege.Save(); });
    threads.emplace_back([&] { siege.StartGames(); });
    for (int i = 0; i < 2; i++) threads.emplace_back([&, i] { siege.SearchMatches(i); });
    threads.emplace_back([&] { siege.PlayMatch(); });
  }
  siege.figures.rounds = siege.rounds;
  return std::move(siege.figures);
}

void Siege::Rest(int milliseconds) const { std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds)); }

void Siege::Note(std::vector<double>& figure, RealTime::time_point since) {
  const std::scoped_lock lock(mutex);
  figure.push_back(std::chrono::duration<double, std::milli>(RealTime::now() - since).count());
}

void Siege::Fail(const std::string& what) {
  const std::scoped_lock lock(mutex);
  figures.failures[what]++;
}

// --- attackers; it doesn't matter whether their requests succeed ---

void Siege::Attack(int thread, int threads) {
  // In the course of the rounds, each address uses each kind of attack.
  for (int round = thread; !IsOver(); round += threads) AttackFrom(AddressOf(round % addresses), round / addresses + round);
}

void Siege::AttackFrom(const std::string& address, int round) {
  void (Siege::*const ways[])(const std::string&) = {
      &Siege::AskAndHangUp, &Siege::SitInSilence, &Siege::TalkToEachOther, &Siege::LeaveBeforeTheStart, &Siege::LeaveEmptyRooms,
      &Siege::GrowAccounts, &Siege::SendHalf,     &Siege::AskForFriends,   &Siege::AskLikeARegion};
  (this->*ways[static_cast<size_t>(round) % std::size(ways)])(address);
  rounds++;
  Rest(20);
}

// Opens more connections than the server accepts in all, but only some from each network.
void Siege::HoldConnections() {
  for (int first = 0; !IsOver(); first += 100) {
    std::list<RawClient> crowd;
    for (int i = 0; i < 6000 && !IsOver(); i++) crowd.emplace_back(port, AddressOf((first + i % 300) % 2000));
    Rest(3000);
  }
}

// Creates accounts as fast as possible, from the address that the crowd shares.
void Siege::MakeAccounts() {
  std::vector<std::unique_ptr<RawClient>> clients(300);
  for (int pass = 0; !IsOver(); pass++, Rest(10))
    for (auto& client : clients) {
      if (client && !client->HasNews()) continue;
      if (client && !client->ReadResponse().code) client.reset();
      if (!client && pass % 100 == 0) client = std::make_unique<RawClient>(port, SharedAddress);
      const Identity eve{NewName()};
      if (client) client->Write(client->Request("/api/users/get_user?userId=" + eve.Id(), eve.secret));
    }
}

void Siege::AskAndHangUp(const std::string& from) {
  const Identity eve = Stranger(from, 100);
  RawClient(port, from).Ask(SavePath, eve.secret, SaveOf(eve, "\"diceDatas\":" + ListOf(80'000, "{}")));
  RawClient(port, from).Ask(SavePath, eve.secret, SaveOf(eve, "\"diceDatas\":" + ListOf(1000, "{}")));
  for (int i = 0; i < 100; i++) {
    RawClient client(port, from);
    client.Write(client.Request("/api/users/get_user?userId=" + eve.Id(), eve.secret));
  }
}

void Siege::AskForFriends(const std::string& from) {
  const Identity eve = Stranger(from, 101);
  RawClient client(port, from);
  client.GetUser(eve);
  const std::string answer = client.Ask("/api/login/sign_in", eve.secret, "provider=google&phrase=open+sesame&name=" + eve.publicId).body;
  const size_t id = answer.find("\"id\":\"");
  if (id == answer.npos) return;
  const std::string socialId = answer.substr(id + 6, answer.find('"', id + 6) - id - 6);
  const std::string request =
      R"({"provider":"google","userId":")" + eve.Id() + R"(","socialIds":)" + ListOf(1000, '"' + socialId + '"') + "}";
  for (int i = 0; i < 50; i++) RawClient(port, from).Ask("/api/account/get_users_by_social", eve.secret, request);
}

void Siege::AskLikeARegion(const std::string& from) {
  RawClient client(port, from);
  std::string questions;
  for (int i = 0; i < 2000; i++) questions += client.Request("/may_speak", "");
  client.Write(questions);
  client.StopWriting();
  client.WaitForEnd();
}

void Siege::SitInSilence(const std::string& from) {
  std::list<RawClient> crowd;
  for (int i = 0; i < 20; i++) {
    const Identity eve = Stranger(from, i);
    RawClient& client = crowd.emplace_back(port, from);
    if (client.GetUser(eve).code != 200 || client.ConnectToRooms(eve) != EDisconnectionReason::None) break;
    RoomsMessage create = Search();
    create.kind = Kind::CreateRoom;
    client.Send(create);
    if (i % 2) client.Send(RoomsMessage{Kind::Settled});
  }
  for (int i = 0; i < 4 && !IsOver(); i++) {
    for (RawClient& client : crowd) client.Send(RoomsMessage{Kind::Ping});
    Rest(2000);
  }
}

void Siege::LeaveBeforeTheStart(const std::string& from) {
  const Identity eve = Stranger(from, 102);
  RawClient client(port, from);
  if (client.GetUser(eve).code != 200 || client.ConnectToRooms(eve) != EDisconnectionReason::None) return;
  for (int i = 0; i < 5 && !IsOver(); i++) {
    RoomsMessage create = Search();
    create.kind = Kind::CreateRoom;
    client.Send(create);
    Rest(1900);
    client.Send(RoomsMessage{Kind::LeaveRoom});
  }
}

void Siege::LeaveEmptyRooms(const std::string& from) {
  for (int user = 0; user < 4; user++) {
    const Identity eve = Stranger(from, user);
    RawClient client(port, from);
    if (client.GetUser(eve).code != 200 || client.ConnectToRooms(eve) != EDisconnectionReason::None) return;
    for (int i = 0; i < 32 && client.CreateRoom("").kind == Kind::EnteredRoom; i++)
      client.Send(RoomsMessage{.kind = Kind::LeaveRoom, .flag = i % 2 == 0});
  }
}

void Siege::TalkToEachOther(const std::string& from) {
  std::list<RawClient> crowd;
  const std::string room = NewName();
  for (int i = 0; i < 10; i++) {
    const Identity eve = Stranger(from, i);
    RawClient& client = crowd.emplace_back(port, from);
    if (client.GetUser(eve).code != 200 || client.ConnectToRooms(eve) != EDisconnectionReason::None) return;
    if ((i ? client.JoinRoom(room) : client.CreateRoom(room)).kind != Kind::EnteredRoom) return;
  }
  std::string burst;
  for (int i = 0; i < 50; i++) burst += RawClient::Frame(wire::Bytes(RoomsMessage{.kind = Kind::Event, .table = {{"data", i}}}));
  for (int i = 0; i < 50 && !IsOver(); i++) {
    for (RawClient& client : crowd) {
      while (send(client.Socket(), burst.data(), burst.size(), MSG_NOSIGNAL | MSG_DONTWAIT) < 0 && errno == EINTR) {
      }
      client.Fill(false);
      client.Forget();
    }
    Rest(100);
  }
}

void Siege::GrowAccounts(const std::string& from) {
  std::vector<Identity> accounts;
  for (int i = 0; i < 20; i++) RawClient(port, from).GetUser(accounts.emplace_back(Identity{NewName()}));
  for (const size_t bytes : {39'000, 200'000})
    for (const Identity& eve : accounts)
      RawClient(port, from).Ask(SavePath, eve.secret, SaveOf(eve, R"("coins":1)") + std::string(bytes, ' '));
}

void Siege::SendHalf(const std::string& from) {
  std::list<RawClient> crowd;
  for (int i = 0; i < 30; i++) {
    RawClient& client = crowd.emplace_back(port, from);
    const std::string request = client.Request(SavePath, "", std::string(200'000, ' '));
    client.Write(std::string_view(request).substr(0, i % 3 ? request.size() - 1 : 30));
  }
  for (int i = 0; i < 10; i++) {
    RawClient& client = crowd.emplace_back(port, from);
    if (client.Upgrade("/rooms/local", "")) client.Send(RawClient::Greeting("nobody"));
  }
  Rest(3000);
}

// --- players ---

void Siege::Save() {
  const Identity ann{NewName()};
  const std::string items =
      R"("name":"Ann","diceDatas":)" + ListOf(70, R"({"id":"dice_of_some_kind","state":2,"equipped":false,"count":1})");
  for (int coins = 0; !IsOver(); Rest(50)) {
    RawClient client(port, PlayersAddress(0));
    const auto start = RealTime::now();
    const std::string most(coins % 20 ? 0 : 35'000, ' ');
    const int code = client.Ask(SavePath, ann.secret, SaveOf(ann, items + ",\"coins\":" + std::to_string(++coins)) + most).code;
    Note(figures.saves, start);
    if (code != 200) Fail("a save got " + std::to_string(code));
  }
}

void Siege::StartGames() {
  const Identity ben{NewName()};
  RawClient(port, PlayersAddress(1)).Ask(SavePath, ben.secret, SaveOf(ben, R"("name":"Ben")"));
  for (; !IsOver(); Rest(500)) {
    RawClient client(port, PlayersAddress(1));
    const auto start = RealTime::now();
    const int config = client.Ask("/api/data/getConfigData", "").code, user = client.GetUser(ben).code;
    Note(figures.starts, start);
    if (config != 200 || user != 200) Fail("a start got " + std::to_string(config) + " and " + std::to_string(user));
  }
}

// Acts like the game: the master of a room writes every second, and gives each new player a seat. A player who gets no seat in time looks
// for another room.
void Siege::SearchMatches(int number) {
  constexpr auto Patience = std::chrono::seconds(4);
  const Identity who{NewName()};
  RawClient(port, PlayersAddress(2 + number)).GetUser(who);
  for (; !IsOver(); Rest(1000)) {
    RawClient client(port, PlayersAddress(2 + number));
    if (client.ConnectToRooms(who) != EDisconnectionReason::None) {
      Fail("a player was not let into the rooms");
      continue;
    }
    const auto start = RealTime::now();
    for (bool hasSeat = false; !hasSeat && !IsOver();) {
      client.Send(Search());
      const RoomsMessage entered = client.Await(Kind::EnteredRoom);
      if (entered.kind != Kind::EnteredRoom) return Fail("a search ended without a room");
      client.Send(RoomsMessage{.kind = Kind::RoomProperties, .table = {{"seat of " + std::to_string(entered.actor), true}}});
      client.Send(RoomsMessage{Kind::Settled});
      // If the room's first member has a seat, it is a player and not an attacker.
      hasSeat = entered.flag || entered.table.Contains("seat of 1");
      if (hasSeat) break;
      std::this_thread::sleep_for(Patience);
      client.Send(RoomsMessage{Kind::LeaveRoom});
      client.Await(Kind::LeftRoom);
    }
    Note(figures.searches, start);
    for (int second = 0; second < 3; second++) {
      client.Send(RoomsMessage{.kind = Kind::RoomProperties, .table = {{"GameStartTimer", second}}});
      Rest(1000);
    }
    client.Send(RoomsMessage{Kind::LeaveRoom});
  }
}

void Siege::PlayMatch() {
  const std::string room = NewName();
  std::list<RawClient> players;
  for (int i = 0; i < 4; i++) {
    const Identity who{NewName()};
    RawClient& client = players.emplace_back(port, PlayersAddress(10 + i));
    client.GetUser(who);
    if (client.ConnectToRooms(who) != EDisconnectionReason::None) return Fail("a match didn't begin");
    if ((i ? client.JoinRoom(room) : client.CreateRoom(room)).kind != Kind::EnteredRoom) return Fail("a match had no room");
  }
  for (int64_t number = 0; !IsOver(); number++, Rest(50)) {
    RawClient& speaker = players.front();
    const auto start = RealTime::now();
    speaker.Send(RoomsMessage{.kind = Kind::Event, .table = {{"number", number}}});
    for (RawClient& client : players) {
      client.Send(RoomsMessage{Kind::Ping});
      if (client.Await(&client == &speaker ? Kind::Pong : Kind::Event).kind == Kind::Disconnected) return Fail("a match was broken off");
    }
    Note(figures.relays, start);
    players.splice(players.end(), players, players.begin());
  }
}

void Siege::BeginToPlay() {
  for (int number = 0; !IsOver(); number++, Rest(200)) {
    const Identity newcomer{NewName()};
    RawClient client(port, PlayersAddress(200 + number % 500));
    const int user = client.GetUser(newcomer).code, save = client.Ask(SavePath, newcomer.secret, SaveOf(newcomer, R"("name":"Zoe")")).code;
    if (user != 200 || save != 200) Fail("a new player got " + std::to_string(user) + " and " + std::to_string(save));
    const std::scoped_lock lock(mutex);
    figures.newPlayers++;
  }
}

// Sends a request from the shared address. Like the game, tries again while there is no answer, because even that address can run out of
// connections.
HttpResponse Siege::AskThere(const std::string& path, const std::string& secret, const std::string& body) const {
  HttpResponse response;
  for (int tries = 0; tries < 10 && response.code == 0; tries++) {
    Rest(tries * 10);
    response = RawClient(port, SharedAddress).Ask(path, secret, body);
  }
  return response;
}

void Siege::StartThere(const Identity& who) {
  const int user = AskThere(RawClient::PathOf(who), who.secret).code, config = AskThere("/api/data/getConfigData", who.secret).code,
            save = AskThere(SavePath, who.secret, SaveOf(who, R"("name":"Kim")")).code;
  if (user != 200 || config != 200 || save != 200)
    Fail("a start at the shared address got " + std::to_string(user) + ", " + std::to_string(config) + " and " + std::to_string(save));
  for (int tries = 0; tries < 10; tries++)
    if (RawClient(port, SharedAddress).ConnectToRooms(who) == EDisconnectionReason::None) return;
  Fail("a player at the shared address was not let into the rooms");
}

// Logs in on this player's device. The log-in may be new. If it belongs to another player, that player may then be opened on this device.
void Siege::SignInThere(const Identity& player, const std::string& name, int expected) {
  const HttpResponse login = AskThere("/api/login/sign_in", player.secret, "provider=google&phrase=open+sesame&name=" + name);
  if (login.code != 200) return Fail("a sign-in at the shared address got " + std::to_string(login.code));
  const auto valueOf = [&](const std::string& member) {
    const size_t from = login.body.find('"' + member + "\":\"") + member.size() + 4;
    return login.body.substr(from, login.body.find('"', from) - from);
  };
  const int code = AskThere("/api/account/sync", player.secret + "\r\nludo-token: " + valueOf("token"),
                            "provider=google&userId=" + player.Id() + "&socialId=" + valueOf("id"))
                       .code;
  if (code != expected) Fail("a log-in at the shared address got " + std::to_string(code));
}

void Siege::MoveInAndOn() {
  for (; !IsOver(); Rest(200)) {
    const Identity kim{NewName()}, newPhone{NewName()};
    auto start = RealTime::now();
    StartThere(kim);
    Note(figures.firstStarts, start);
    SignInThere(kim, kim.publicId, 200);
    start = RealTime::now();
    StartThere(kim);
    Note(figures.returns, start);
    start = RealTime::now();
    StartThere(newPhone);
    SignInThere(newPhone, kim.publicId, 270);
    StartThere({kim.publicId, newPhone.secret});
    Note(figures.newPhones, start);
  }
}

void Siege::ShowPresence(std::vector<Phone>& crowd) {
  for (Phone& one : crowd) one.client->Send(RoomsMessage{Kind::Ping}), one.client->Fill(false), one.client->Forget();
}

// All come from one address, and are in matches of four.
std::vector<Siege::Phone> Siege::Gather(int players) {
  std::vector<Phone> crowd;
  std::string room;
  for (int i = 0; i < players; i++) {
    if (i % 100 == 0) ShowPresence(crowd);
    Phone& phone = crowd.emplace_back(Identity{NewName()}, std::make_unique<RawClient>(port, SharedAddress));
    // The server treats players whose first request comes from its own machine as if they had played for days.
    RawClient(port).GetUser(phone.who);
    if (i % 4 == 0) room = phone.who.publicId;
    if (phone.client->ConnectToRooms(phone.who) != EDisconnectionReason::None) Fail("one of a crowd was not let into the rooms");
    if ((i % 4 ? phone.client->JoinRoom(room) : phone.client->CreateRoom(room)).kind != Kind::EnteredRoom)
      Fail("one of a crowd found no seat");
  }
  return crowd;
}

// One after the other, each player sends a message in the match, saves, and starts the game again.
void Siege::ShareAnAddress(std::vector<Phone>& crowd) {
  auto nextPings = RealTime::now();
  for (size_t turn = 0; !crowd.empty() && !IsOver(); turn++, Rest(5)) {
    Phone& player = crowd[turn % crowd.size()];
    const auto start = RealTime::now();
    if (turn % 16 == 0) {
      const int config = AskThere("/api/data/getConfigData", player.who.secret).code,
                user = AskThere(RawClient::PathOf(player.who), player.who.secret).code;
      if (config != 200 || user != 200) Fail("one of a crowd got " + std::to_string(config) + " and " + std::to_string(user));
    } else if (turn % 2 == 0) {
      const int code = AskThere(SavePath, player.who.secret, SaveOf(player.who, R"("coins":)" + std::to_string(turn))).code;
      if (code != 200) Fail("a save of one in a crowd got " + std::to_string(code));
    } else {
      player.client->Send(RoomsMessage{.kind = Kind::Event, .table = {{"turn", static_cast<int64_t>(turn)}}});
      player.client->Send(RoomsMessage{Kind::Ping});
      if (player.client->Await(Kind::Pong).kind == Kind::Disconnected) Fail("one of a crowd was cut off");
    }
    Note(figures.crowd, start);
    if (RealTime::now() < nextPings) continue;
    nextPings = RealTime::now() + std::chrono::seconds(2);
    ShowPresence(crowd);
  }
}

}  // namespace ludo
