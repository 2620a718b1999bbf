/*
 * Checks the real server from outside: each test starts a process of its own and talks to it over
 * sockets, as players, strangers or a broken line would. Some tests add a second server that asks
 * the first, its home, who a player is. Tests about crashes end a process by a signal, start it
 * again on the same folder and look at what it still knows. The last group sends damaged,
 * oversized and endless input while other players go on, and checks that these notice nothing.
 */
#include <sys/socket.h>

#include <fstream>
#include <list>
#include <nlohmann/json.hpp>

#include "platform/storage/database.h"
#include "platform/storage/files.h"
#include "remote_match.h"
#include "samples.h"
#include "server/backend/backend_core.h"
#include "server/rooms_file.h"
#include "support/far_line.h"
#include "support/raw_client.h"
#include "support/siege.h"

namespace ludo {
namespace {

using Reason = EDisconnectionReason;
using Rooms = RoomsMessage::Kind;
using Chat = ChatMessage::Kind;

// Each test has its own server, which must end with 0 on SIGTERM after the test. A test that ends
// it with SIGKILL therefore has to start it again before it returns.
class ServerTest : public testing::Test {
 protected:
  void TearDown() override { EXPECT_EQ(server->End(SIGTERM), 0) << server->Output(); }

  // The request comes from this machine and makes the player known to the server. Tests that need
  // a regular rely on this.
  Identity NewPlayer() {
    Identity who{"player" + std::to_string(++players)};
    EXPECT_EQ(RawClient(Port()).GetUser(who).code, 200);
    return who;
  }
  // Uses EXPECT, so the client is returned even if the connection was refused; what is awaited on
  // it then fails in the test.
  std::unique_ptr<RawClient> InRooms(const Identity& who, const std::string& address = "") {
    auto client = std::make_unique<RawClient>(Port(), address);
    EXPECT_EQ(client->ConnectToRooms(who), Reason::None);
    return client;
  }
  static Reason WhyDropped(RawClient& client) { return static_cast<Reason>(client.Await(Rooms::Disconnected).number); }
  static std::string Save(const Identity& who, int coins) {
    return nlohmann::json{{"_id", who.Id()}, {"userPublicId", who.publicId}, {"name", "Anna"}, {"coins", coins}}.dump();
  }
  // Asks over a new connection, so the answer is what the server keeps and not what a client
  // remembers.
  int CoinsOf(const Identity& who) { return nlohmann::json::parse(RawClient(Port()).GetUser(who).body)["coins"]; }
  uint16_t Port() const { return server.Port(); }

  static constexpr const char* SavePath = "/api/users/save_user_data";
  ServerProcess server;
  int players = 0;
};

TEST_F(ServerTest, AStrangerWhoKnowsAllIdsGetsNothing) {
  const Identity anna = NewPlayer(), eve = NewPlayer(), posing{anna.publicId, eve.secret};
  ASSERT_EQ(RawClient(Port()).Ask(SavePath, anna.secret, Save(anna, 70)).code, 200);
  auto annasRooms = InRooms(anna);
  // The room is closed to others and keeps the seat without a time limit, and the room itself for
  // 300 seconds, so that there is still a seat to take when Eve tries.
  annasRooms->CreateRoom("room", {.IsOpen = false, .PlayerTtl = -1, .EmptyRoomTtl = 300'000});
  annasRooms.reset();  // her seat is kept
  RawClient annasChat(Port());
  ASSERT_EQ(annasChat.ConnectToChat(anna), Reason::None);
  annasChat.Send(ChatMessage{.kind = Chat::Subscribe, .channel = "room"});
  ASSERT_EQ(annasChat.Await(Chat::Subscribed).number, 1);

  EXPECT_EQ(RawClient(Port()).GetUser(posing).code, 403);
  EXPECT_EQ(RawClient(Port()).Ask(SavePath, eve.secret, Save(anna, 0)).code, 403);
  EXPECT_EQ(CoinsOf(anna), 70);
  // Her public id and then her own id with Eve's secret, her public id with no secret, and
  // somebody the server has never seen. Both services must refuse all four alike.
  for (const Identity& who : {posing, Identity{anna.Id(), eve.secret}, Identity{anna.publicId, ""}, Identity{"nobody"}}) {
    EXPECT_EQ(RawClient(Port()).ConnectToRooms(who), Reason::InvalidAuthentication);
    EXPECT_EQ(RawClient(Port()).ConnectToChat(who), Reason::InvalidAuthentication);
  }

  // Another name behind the one that is checked.
  RawClient sly(Port());
  sly.Upgrade("/rooms/local", eve.secret);
  // Both greetings travel in one frame. The first fits the secret of the connection, and the
  // second must not replace the player whom it has admitted.
  sly.Write(RawClient::Frame(wire::Bytes(RawClient::Greeting(eve.publicId)) + wire::Bytes(RawClient::Greeting(anna.publicId))));
  EXPECT_EQ(WhyDropped(sly), Reason::OperationNotAllowedInCurrentState);

  const auto evesRooms = InRooms(eve);
  // Names actor 1, the seat that Anna has as the first in the room. The seat must go by the player
  // and not by the number that is sent.
  evesRooms->Send(RoomsMessage{.kind = Rooms::RejoinRoom, .actor = 1, .text = "room"});
  EXPECT_EQ(evesRooms->Await(Rooms::EnterFailed).number, static_cast<int>(EFailToJoinReason::RejoinerNotFound));
  RawClient evesChat(Port());
  ASSERT_EQ(evesChat.ConnectToChat(eve), Reason::None);
  evesChat.Send(ChatMessage{.kind = Chat::Subscribe, .channel = "room"});
  // Carries Anna's public id as the sender, from somebody whose subscription is answered with 0
  // where Anna's got 1.
  evesChat.Send(ChatMessage{.kind = Chat::Public, .channel = "room", .user = anna.publicId, .text = "I give up"});
  EXPECT_EQ(evesChat.Await(Chat::Subscribed).number, 0);
  EXPECT_EQ(evesChat.Await(Chat::Dropped).kind, Chat::Dropped);
  annasChat.Send(ChatMessage{.kind = Chat::Public, .channel = "room", .text = "Anybody there?"});
  // Had Eve's message got through, it would have come before this one.
  EXPECT_EQ(annasChat.Await(Chat::Public).text, "Anybody there?");
  EXPECT_EQ(server->Output().find(anna.secret), std::string::npos);
}

TEST_F(ServerTest, MaskedFragmentsMakeOneMessageHoweverTheyArrive) {
  const auto anna = InRooms(NewPlayer()), ben = InRooms(NewPlayer());
  ben->JoinRoom(anna->CreateRoom("").text);
  // Builds a masked frame with any first byte. Of Frame's result it keeps just the length bytes,
  // which is all but the first byte, the four of the mask and the payload: with 10 bytes of
  // payload the frame has 16, and 16 - 10 - 5 = 1 is left.
  const auto masked = [](char first, std::string payload) {
    const std::string mask = "\x11\x82\x33\xf4", plain = RawClient::Frame(payload);
    for (size_t i = 0; i < payload.size(); i++) payload[i] ^= mask[i % 4];
    return first + plain.substr(1, plain.size() - payload.size() - 5) + mask + payload;
  };
  // Chosen so that the length of the last fragment is written in each of the three ways WebSocket
  // has: in one byte, in two more or in eight more.
  for (const size_t length : {10, 301, 70'002}) {
    const RoomsMessage event{.kind = Rooms::Event, .table = {{"data", std::string(length, 'a')}}};
    const std::string bytes = wire::Bytes(event);
    // The message is split after three bytes, with a ping and an empty fragment between its parts.
    // Neither may end the message or get into it.
    const std::string frames = masked('\x02', bytes.substr(0, 3)) + masked('\x89', "") + masked(0, "") + masked('\x80', bytes.substr(3));
    // The first 36 bytes go one by one, which covers every header: 9 bytes of first fragment, 6 of
    // ping, 6 of empty fragment and at most 14 of the last header make 35. So the server sees each
    // header cut at each place.
    for (size_t i = 0; i < 36; i++) {
      anna->Write(frames.substr(i, 1));
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    anna->Write(frames.substr(36));
    EXPECT_TRUE(ben->Await(Rooms::Event).table == event.table) << length;
  }
  // Unmasked, a text, a reserved bit, a continuation of nothing, a message inside another, a ping in pieces, a long ping; and a goodbye.
  for (const std::string& frames :
       {std::string("\x82\x02\x07\x00\x00\x00\x00\x00", 8), masked('\x81', ""), masked('\xc2', ""), masked('\x80', ""),
        masked('\x02', "") + masked('\x82', ""), masked('\x09', ""), masked('\x89', std::string(126, 'a')), masked('\x88', "")}) {
    const auto client = InRooms(NewPlayer());
    // The ping behind the faulty frames is sound. If it were answered, the server would have read
    // on after the fault; instead the wait for Pong has to end with Disconnected.
    client->Write(frames + RawClient::Frame(wire::Bytes(RoomsMessage{Rooms::Ping})));
    EXPECT_EQ(client->Await(Rooms::Pong).kind, Rooms::Disconnected) << testing::PrintToString(frames);
  }
}

TEST_F(ServerTest, AWebSocketEndsWithTheStatusThatSaysWhy) {
  using namespace std::string_literals;
  // A goodbye, a text, two lengths that are longer than they need be, and the largest.
  for (const auto& [frame, status] : {std::pair("\x88\x80mask"s, 1000),
                                      {"\x81\x80mask", 1002},
                                      {"\x82\xfe\0\0mask"s, 1002},
                                      {"\x82\xff\0\0\0\0\0\0\xff\xffmask"s, 1002},
                                      {"\x82\xff\xff\xff\xff\xff\xff\xff\xff\xffmask", 1009}}) {
    const auto client = InRooms(NewPlayer());
    client->Write(frame);
    // Reads until the server closes, as fewer than 100 bytes are expected. An error gives -1,
    // which is taken as nothing read.
    std::string rest(100, 0);
    rest.resize(std::max<ssize_t>(0, recv(client->Socket(), rest.data(), rest.size(), MSG_WAITALL)));
    // The last thing sent is a close frame with a status of two bytes. The high byte is 3 for all
    // of these: 1000 is 3 * 256 + 232, and 1009 is 3 * 256 + 241.
    EXPECT_TRUE(rest.ends_with("\x88\x02\x03"s + static_cast<char>(status % 256))) << testing::PrintToString(frame);
  }
}

TEST_F(ServerTest, AGameOfAnotherTimeIsToldSo) {
  // An older protocol gets 426, which asks for an upgrade, an unknown newer one gets 400, and the
  // present one is switched to with 101.
  for (const auto& [protocol, status] : {std::pair("ludo.1", 426), {"ludo.99", 400}, {wire::Protocol, 101}}) {
    RawClient client(Port());
    client.Write(std::string("GET /rooms/local HTTP/1.1\r\nHost: here\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n") +
                 "Sec-WebSocket-Version: 13\r\nSec-WebSocket-Key: AAAAAAAAAAAAAAAAAAAAAA==\r\nSec-WebSocket-Protocol: " + protocol +
                 "\r\n\r\n");
    EXPECT_EQ(client.ReadResponse().code, status) << protocol;
  }
}

TEST_F(ServerTest, ReconnectingBringsNoNewAllowance) {
  const Identity who = NewPlayer();
  std::string pings;
  for (int i = 0; i < 1000; i++) pings += wire::Bytes(RoomsMessage{Rooms::Ping});
  const auto start = std::chrono::steady_clock::now();
  int pongs = 0;
  for (int life = 0; life < 10; life++) {
    RawClient client(Port());
    // A refused connection is one way to keep to the allowance, so it isn't a failure. It adds no
    // answers.
    if (client.ConnectToRooms(who) != Reason::None) continue;
    client.Write(RawClient::Frame(pings));
    for (int i = 0; i < 1000 && client.Await(Rooms::Pong).kind == Rooms::Pong; i++) pongs++;
  }
  // The lower bound shows that the allowance can really be used up. The upper one is 1500 at once
  // and about 600 for each second since the start; a fresh allowance for each of ten lives could
  // bring 10,000.
  EXPECT_GT(pongs, 1400);
  EXPECT_LE(pongs, 1500 + 601 * std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
}

TEST_F(ServerTest, WhoeverHasToWaitForTheirTurnIsNotTakenForSilent) {
  RawClient talker(Port(), "192.0.2.1");
  ASSERT_EQ(talker.ConnectToRooms(NewPlayer()), Reason::None);
  const std::string room = talker.CreateRoom("", {}).text;
  std::list<std::unique_ptr<RawClient>> others;
  // With fifteen others in the room, the 1400 events that follow become 21,000 deliveries, which
  // makes them dear.
  for (int i = 1; i < 16; i++) ASSERT_EQ(others.emplace_back(InRooms(NewPlayer()))->JoinRoom(room).kind, Rooms::EnteredRoom);
  std::string speech;
  for (int i = 0; i < 1400; i++) speech += wire::Bytes(RoomsMessage{.kind = Rooms::Event, .table = {{"data", i}}});
  talker.Write(RawClient::Frame(speech));
  // All of that costs the address some twenty seconds. Another player there can begin meanwhile.
  EXPECT_EQ(RawClient(Port(), "192.0.2.1").ConnectToRooms(NewPlayer()), Reason::None);
  // After ten seconds of silence each side gives the other up. A device pings all the while, whether or not it is answered.
  for (int pongs = 0; pongs < 2;) {
    // These pings queue up behind the speech. The first is answered only when its turn comes, and
    // until then the server has to count the connection as alive.
    talker.Send(RoomsMessage{Rooms::Ping});
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    ASSERT_TRUE(talker.Fill(false));
    for (RoomsMessage news; talker.Next(news); pongs += news.kind == Rooms::Pong) ASSERT_NE(news.kind, Rooms::Disconnected);
  }
}

TEST_F(ServerTest, WrongPhrasesHoldUpOnlyTheAddressThatTriesThem) {
  const auto signIn = [&](const char* address, const std::string& phrase) {
    // Each try comes with a new device secret, so that the count of wrong phrases can hang only on
    // the address.
    return RawClient(Port(), address).Ask("/api/login/sign_in", Secrets::New(), "provider=google&name=Anna&phrase=" + phrase).code;
  };
  ASSERT_EQ(signIn("192.0.2.1", "sesame"), 200);
  // Five wrong phrases are each answered as wrong. They use up what the address may try, so that
  // afterwards even the right phrase is turned away there.
  for (int i = 0; i < 5; i++) EXPECT_EQ(signIn("192.0.2.2", "a+guess"), 401);
  EXPECT_EQ(signIn("192.0.2.3", "sesame"), 200);
  EXPECT_EQ(signIn("192.0.2.2", "sesame"), 429) << "from a new device, and after the owner's sign-in too";
}

// This also holds on the server of another region, which asks the home server who is a regular.
TEST_F(ServerTest, WhoeverTriesCodesLeavesTheRegularsAtTheAddressTheirOwnTries) {
  const ServerProcess region({"--home", server.Url()});
  const std::string address = "127.0.2.1";
  const Identity anna = NewPlayer(), eve{"eve"};
  // Eve's first request already comes from the shared address and not from this machine, which is
  // why she doesn't become a regular as Anna does.
  EXPECT_EQ(RawClient(Port(), address).GetUser(eve).code, 200);
  for (const uint16_t port : {Port(), region.Port()}) {
    const auto triesOf = [&](const Identity& who) {
      RawClient client(port, address);
      EXPECT_EQ(client.ConnectToRooms(who), Reason::None);
      // Begins at -1 because it is raised before the answer is known. If three codes are refused
      // and the fourth drops the line, it goes 0, 1, 2, 3 and the result is 3.
      int tries = -1;
      do {
        client.Send(RoomsMessage{.kind = Rooms::JoinRoom, .text = "123"});
        tries++;
      } while (client.Await(Rooms::EnterFailed).kind == Rooms::EnterFailed);
      return tries;
    };
    // Eve uses up what strangers at this address share, so her second connection has nothing left.
    // Anna's three are counted apart from that.
    EXPECT_GT(triesOf(eve), 50);
    EXPECT_EQ(triesOf(eve), 0);
    EXPECT_EQ(triesOf(anna), 3);
  }
}

// Each phrase takes long to check, and strangers from many networks have theirs checked without end, also from hers.
TEST_F(ServerTest, ARegularSignsInOnANewPhoneBeforeAllStrangers) {
  // The name stands last, so that each caller can append its own.
  const std::string phrase = "provider=google&phrase=sesame&name=";
  const Identity anna = NewPlayer();
  const auto login = nlohmann::json::parse(RawClient(Port()).Ask("/api/login/sign_in", anna.secret, phrase + "Anna").body);
  // Ask takes one secret, so the token is put behind it as a further header line. The sync ties
  // the social sign-in to Anna's account, which makes her name a known one.
  ASSERT_EQ(RawClient(Port())
                .Ask("/api/account/sync", anna.secret + "\r\nludo-token: " + login["token"].get<std::string>(),
                     "provider=google&userId=" + anna.Id() + "&socialId=" + login["id"].get<std::string>())
                .code,
            200);
  std::list<RawClient> strangers;
  for (int i = 0; i < 100; i++) {
    RawClient& eve = strangers.emplace_back(Port(), "10.0." + std::to_string(i) + ".1");
    eve.Write(eve.Request("/api/login/sign_in", Secrets::New(), phrase + "eve" + std::to_string(i)));
  }
  // Comes from the address of the first stranger and with a new secret, so neither the address nor
  // the device tells her from the others.
  EXPECT_EQ(RawClient(Port(), "10.0.0.1").Ask("/api/login/sign_in", Secrets::New(), phrase + "Anna").code, 200);
  // If she had been served in the order of arrival, all hundred strangers would have had their
  // answers before her.
  EXPECT_LT(std::ranges::count_if(strangers, &RawClient::HasNews), 50);
}

TEST_F(ServerTest, WhatNobodyWaitsForAnyMoreIsNotBegun) {
  const auto ask = [](RawClient& client) {
    client.Write(client.Request("/api/login/sign_in", Secrets::New(), "provider=google&name=Anna&phrase=sesame"));
  };
  const auto secondsOf = [&](int signIns) {
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < signIns; i++) {
      RawClient client(Port());
      ask(client);
      EXPECT_EQ(client.ReadResponse().code, 200);
    }
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
  };
  // Measures this machine, so that the limit below needs no fixed number of seconds.
  const double ten = secondsOf(10);
  for (const bool isReset : {false, true}) {
    std::list<RawClient> crowd;
    for (int i = 0; i < 60; i++) ask(crowd.emplace_back(Port()));
    // Gives the requests time to arrive. They are meant to be waiting in the server when their
    // senders go.
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    // A linger time of 0 makes close send a reset; with linger off it says goodbye in the usual
    // way. The server has to notice both.
    const linger abrupt{.l_onoff = isReset, .l_linger = 0};
    for (RawClient& client : crowd) setsockopt(client.Socket(), SOL_SOCKET, SO_LINGER, &abrupt, sizeof abrupt);
    crowd.clear();
    // Working through the sixty that were given up would take about six times as long as ten.
    // Twice as long leaves room for those already begun.
    EXPECT_LT(secondsOf(1), 2 * ten) << (isReset ? "after resets" : "after goodbyes");
  }
}

// Whoever has a network of their own can come from a new address each time.
TEST_F(ServerTest, NoStreamOfNewcomersHoldsUpThoseWhoWereThere) {
  // A save with a thousand items, so that each newcomer also gives the server something to read
  // and check.
  std::string items = "{}";
  for (int i = 1; i < 1000; i++) items += ",{}";
  std::atomic<int> newcomers = 0;
  std::list<std::jthread> crowd;
  for (int i = 0; i < 8; i++)
    crowd.emplace_back([&](const std::stop_token& over) {
      // Each thread runs until its jthread is destroyed, which asks it to stop and joins it. That
      // happens before items and newcomers go, as the list is declared after them.
      while (!over.stop_requested()) {
        // The counter gives each save a new id and each connection a network of its own.
        const std::string number = std::to_string(++newcomers), save = R"({"_id":"new)" + number + R"(","diceDatas":[)" + items + "]}";
        RawClient(Port(), "2001:db8:" + number + "::1").Ask(SavePath, Secrets::New(), save);
      }
    });
  const Identity anna{"anna"};
  // Goes on until twenty newcomers have set out as well, so that Anna can't be done before the
  // stream has begun.
  for (int i = 0; i < 20 || newcomers < 20; i++)
    ASSERT_EQ(RawClient(Port(), "192.0.2.1").Ask(SavePath, anna.secret, Save(anna, i)).code, 200);
}

// Mobile networks put thousands of phones behind one address.
TEST_F(ServerTest, OneWhoAttacksFromTheAddressOfManyHoldsUpNoneOfThem) {
  const std::string from = "192.0.2.1";
  std::vector<Identity> crowd;
  // Those who come from this machine at first are regulars.
  for (int i = 0; i < 300; i++) crowd.push_back(i % 2 ? NewPlayer() : Identity{"new-" + std::to_string(i)});
  std::list<std::jthread> attack;
  for (int i = 0; i < 4; i++)
    attack.emplace_back([&](const std::stop_token& over) {
      RawClient eve(Port(), from);
      while (!over.stop_requested()) eve.GetUser({Secrets::New().substr(0, 20)});
    });
  // Keeps all connections open to the end, so that the last player shares the address with 299
  // others and not just with those who ask for nothing but strangers' data.
  std::list<RawClient> phones;
  for (const Identity& who : crowd) {
    // One connection carries the requests and is then switched over to the rooms, as a game does
    // when it starts. Any refusal on the way would show here.
    RawClient& phone = phones.emplace_back(Port(), from);
    EXPECT_EQ(phone.GetUser(who).code, 200);
    EXPECT_EQ(phone.Ask("/api/data/getConfigData", who.secret).code, 200);
    EXPECT_EQ(phone.Ask(SavePath, who.secret, Save(who, 7)).code, 200);
    ASSERT_EQ(phone.ConnectToRooms(who), Reason::None);
    EXPECT_EQ(phone.CreateRoom("").kind, Rooms::EnteredRoom);
  }
}

TEST_F(ServerTest, WhereConnectionsRunOutWhoeverHasAWholeNetworkGivesThem) {
  ServerProcess small({}, 400);
  const auto connect = [&](const std::string& from) {
    const Identity who{"someone-" + std::to_string(++players)};
    auto client = std::make_unique<RawClient>(small.Port(), from);
    EXPECT_EQ(client->GetUser(who).code, 200) << from;
    EXPECT_EQ(client->ConnectToRooms(who), Reason::None) << from;
    return client;
  };
  // Three who are there before the crowd: two in a room from addresses of their own, and one from
  // this machine.
  const auto anna = connect("198.51.100.1"), ben = connect("198.51.100.2"), old = connect("");
  ben->JoinRoom(anna->CreateRoom("").text);
  std::list<RawClient> crowd;
  // A few from each address, and one more from each of a thousand networks.
  for (int i = 0; i < 1500; i++) {
    // Three in a row share an address: 0, 1 and 2 give 0, and 1499 gives 499. All of them lie
    // within one larger network.
    const std::string number = std::to_string(i / 3);
    crowd.emplace_back(small.Port(), "2001:db8:7:" + number + "::1").Upgrade("/rooms/local", "");
  }
  // Comes when the crowd has taken what it can get, and still has to be let in.
  const auto zoe = connect("203.0.113.1");
  anna->Send(RoomsMessage{.kind = Rooms::Event, .table = {{"data", 1}}});
  EXPECT_EQ(ben->Await(Rooms::Event).kind, Rooms::Event);
  old->Send(RoomsMessage{Rooms::Ping});
  EXPECT_EQ(old->Await(Rooms::Pong).kind, Rooms::Pong);
}

// A network can have thousands of players who have come back on another day.
TEST_F(ServerTest, NoNetworkOfRegularsTakesAllConnections) {
  ServerProcess small({}, 400);
  // Becomes known by a request from this machine, on a connection that is closed again at once.
  const auto regular = [&] {
    const Identity who{"someone-" + std::to_string(++players)};
    EXPECT_EQ(RawClient(small.Port()).GetUser(who).code, 200);
    return who;
  };
  const auto enter = [&](const Identity& who, const std::string& from) {
    auto client = std::make_unique<RawClient>(small.Port(), from);
    EXPECT_EQ(client->ConnectToRooms(who), Reason::None) << from;
    return client;
  };
  std::vector<Identity> eves;
  for (int i = 0; i < 40; i++) eves.push_back(regular());
  const Identity ann = regular(), zoe = regular();
  const auto early = enter(ann, "192.0.2.1");
  std::list<RawClient> crowd;
  // 640 connections make 16 for each of 40 regulars, each regular with an address of their own but
  // all in one network. They show their secret and then never send a greeting.
  for (int i = 0; i < 640; i++)
    crowd.emplace_back(small.Port(), "198.51.100." + std::to_string(i % 40))
        .Upgrade("/rooms/local", eves[static_cast<size_t>(i % 40)].secret);
  const auto late = enter(zoe, "203.0.113.1");
  // One came before the crowd and one after it. The first must not have been given up for it, and
  // the second must have found a place.
  for (RawClient* client : {early.get(), late.get()}) {
    client->Send(RoomsMessage{Rooms::Ping});
    EXPECT_EQ(client->Await(Rooms::Pong).kind, Rooms::Pong);
  }
}

TEST_F(ServerTest, WhatComesBehindABodyIsNoHeader) {
  const Identity anna = NewPlayer();
  RawClient client(Port());
  // The secret stands behind the last chunk, where HTTP allows trailers. Taken for a header, it
  // would let the save through; the request has to be judged without it.
  client.Write("POST /api/users/save_user_data HTTP/1.1\r\nHost: test\r\nTransfer-Encoding: chunked\r\n\r\n2\r\n{}\r\n0\r\nludo-device: " +
               anna.secret + "\r\n\r\n");
  EXPECT_EQ(client.ReadResponse().code, 403);
  // Uses the same connection, so it also shows that the trailer was read to its end and not taken
  // for the next request.
  client.Write("HEAD /generate_204 HTTP/1.1\r\nHost: test\r\n\r\n");
  EXPECT_EQ(client.ReadResponse().code, 204) << "as monitors ask";
}

TEST_F(ServerTest, TheOperatorChangesTheConfigurationUnderRunningMatches) {
  const auto anna = InRooms(NewPlayer());
  server->Signal(SIGHUP);
  // Reading the configuration takes a while, so the output is looked at every 10 ms for at most 30
  // seconds.
  for (int i = 0; i < 3000 && server->Output().find("new configuration") == std::string::npos; i++)
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  EXPECT_NE(server->Output().find("Z The new configuration is in use"), std::string::npos) << server->Output();
  anna->Send(RoomsMessage{Rooms::Ping});
  EXPECT_EQ(anna->Await(Rooms::Pong).kind, Rooms::Pong);
  using std::filesystem::perms;
  const auto players = std::filesystem::status(server.Folder() / "data" / BackendCore::DatabaseName).permissions();
  EXPECT_EQ(players & (perms::group_all | perms::others_all), perms::none) << "only the server's user may read it";
}

TEST_F(ServerTest, AMistakeInTheConfigurationStaysWithTheOperator) {
  namespace fs = std::filesystem;
  const TemporaryFolder installed;
  // The server gets a folder of its own with copies of its files, because the test changes them.
  // canonical follows links, so that files are copied and not links to the built ones.
  const fs::path built = fs::read_symlink("/proc/self/exe").parent_path(), assets = installed.path / "assets";
  fs::create_directory(assets);
  fs::copy(built / "ludo-server", installed.path);
  fs::copy(built / "assets/pictures.txt", assets);
  for (const char* part : {"config", "texts"}) fs::copy(fs::canonical(built / "assets" / part), assets / part, fs::copy_options::recursive);
  // Replaces the first place where the text is found. If it isn't there, replace throws
  // out_of_range, so a test can't go on with an unchanged file.
  const auto change = [&](const char* file, const std::string& before, const std::string& after) {
    std::string text = ReadFile(assets / "config/game" / file).value();
    ReplaceFile(assets / "config/game" / file, text.replace(text.find(before), before.size(), after));
  };
  const auto isSold = [](uint16_t port, const char* price) {
    return RawClient(port).Ask("/api/data/getConfigData", "").body.find(price) != std::string::npos;
  };
  ServerProcess own({}, 0, installed.path / "ludo-server");
  // Searches all that this process has written so far, and so returns at once for a line that is
  // already there. It gives up after 30 seconds.
  const auto waitFor = [&](const std::string& line) {
    for (int i = 0; i < 3000 && own->Output().find(line) == std::string::npos; i++)
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
    return own->Output().find(line) != std::string::npos;
  };

  change("shop.json", "\"price\": 0.99", "\"price\": 0.77");
  change("settings.json", R"("photonRegions": [)",
         R"("photonRegions": [{"_id": "a", "token": "asia", "hostedIn": "https://asia.example"}, )");
  own->Signal(SIGHUP);
  EXPECT_TRUE(waitFor("The new configuration is in use"));
  EXPECT_TRUE(isSold(own.Port(), "0.77"));

  // Misspells a key. The message has to name the file, the line and the key, and the price sold
  // stays the last one that could be read.
  change("shop.json", "\"price\": 0.77", "\"pirce\": 0.55");
  own->Signal(SIGHUP);
  EXPECT_TRUE(waitFor("config/game/shop.json:4: there is no \"pirce\"")) << own->Output();
  EXPECT_TRUE(isSold(own.Port(), "0.77"));
  own->End(SIGTERM);
  // A new process has no former configuration in its memory, so the one that worked must have been
  // kept on disk.
  own.Start();
  EXPECT_TRUE(waitFor("config/game/shop.json:4: there is no \"pirce\"")) << own->Output();
  EXPECT_TRUE(isSold(own.Port(), "0.77")) << "what was sound last";
  EXPECT_TRUE(waitFor("Region local")) << own->Output() << "a region in front has a server of its own";

  change("shop.json", "\"pirce\": 0.55", "\"price\": 0.55");
  const std::string settings = ReadFile(assets / "config/game/settings.json").value();
  nlohmann::json withoutRegions = nlohmann::json::parse(settings);
  // The file is sound JSON here but lacks a part that is needed. The shop has been mended to 0.55
  // by now, and yet the old price stays: a configuration is taken as a whole or not at all.
  withoutRegions.erase("photonRegions");
  ReplaceFile(assets / "config/game/settings.json", withoutRegions.dump());
  own->Signal(SIGHUP);
  EXPECT_TRUE(waitFor("\"photonRegions\" is missing")) << own->Output();
  EXPECT_TRUE(isSold(own.Port(), "0.77"));
  own->End(SIGTERM);
  own.Start();
  EXPECT_TRUE(isSold(own.Port(), "0.77")) << "although no server can start with the installed one";

  ReplaceFile(assets / "config/game/settings.json", settings);
  fs::remove_all(assets / "texts");
  own->End(SIGTERM);
  own.Start();
  EXPECT_TRUE(isSold(own.Port(), "0.77")) << "also when a part of it is missing";
}

TEST_F(ServerTest, AnAnswerThatIsUnderWayOutlastsTheSignalToStop) {
  RawClient slow(Port());
  // Nothing is read meanwhile, so the answers pile up until the server can't write any more and
  // one of them is half sent.
  for (int i = 0; i < 100; i++) slow.Write(slow.Request("/api/data/getConfigData", ""));
  std::this_thread::sleep_for(std::chrono::milliseconds(500));  // until the socket is full
  // End waits for the process, so it runs beside the reading below, which the server needs to
  // finish its answer.
  std::jthread stop([&] { server->End(SIGTERM); });
  std::this_thread::sleep_for(std::chrono::milliseconds(200));
  std::string all(100 << 20, 0);
  // Reads until the server closes the line. The buffer of 100 MB is meant to be larger than all
  // answers together.
  all.resize(std::max<ssize_t>(0, recv(slow.Socket(), all.data(), all.size(), MSG_WAITALL)));
  slow.StopWriting();
  // The last blank line stands before the last body, and 4 skips its "\r\n\r\n". How many requests
  // were answered is left open, but the last answer has to be complete JSON.
  const std::string last = all.substr(all.rfind("\r\n\r\n") + 4);
  EXPECT_TRUE(nlohmann::json::accept(last));
}

TEST_F(ServerTest, ARegionAdmitsThePlayersOfItsHomeAndSaysGoodbye) {
  ServerProcess region({"--home", server.Url()});
  const Identity anna = NewPlayer();
  EXPECT_EQ(RawClient(region.Port()).ConnectToRooms({anna.publicId}), Reason::InvalidAuthentication);
  // Player data is asked of the home. The region admits Anna to its rooms but has no user to show.
  EXPECT_EQ(RawClient(region.Port()).GetUser(anna).code, 404);
  RawClient client(region.Port());
  ASSERT_EQ(client.ConnectToRooms(anna), Reason::None);
  server->End(SIGTERM);
  // The region can't ask any more who she is. That has a reason of its own, apart from the one for
  // a wrong secret, and the client that is already in keeps its line until the region ends.
  EXPECT_EQ(RawClient(region.Port()).ConnectToRooms(anna), Reason::CustomAuthenticationFailed);
  EXPECT_EQ(region->End(SIGTERM), 0) << region->Output();
  EXPECT_EQ(WhyDropped(client), Reason::None) << "a game comes back by itself from a line that broke";
}

TEST_F(ServerTest, RoomsOutliveItHoweverItEnds) {
  ServerProcess region({"--home", server.Url()});
  const Identity anna = NewPlayer(), ben = NewPlayer(), cleo = NewPlayer();
  // Connects, asks for the room and returns the client with the answer, so that the caller keeps
  // the line open. If the line ends first, the message is an empty one.
  const auto enter = [&](const Identity& who, Rooms how, const std::string& room) {
    auto client = std::make_unique<RawClient>(region.Port());
    EXPECT_EQ(client->ConnectToRooms(who), Reason::None);
    client->Send(RoomsMessage{.kind = how, .text = room});
    for (RoomsMessage message; client->Fill();)
      while (client->Next(message))
        if (message.kind == Rooms::EnteredRoom || message.kind == Rooms::EnterFailed) return std::pair(std::move(client), message);
    return std::pair(std::move(client), RoomsMessage());
  };
  std::string memory;
  {
    RawClient host(region.Port());
    ASSERT_EQ(host.ConnectToRooms(anna), Reason::None);
    // Kept to compare it with later lives: as long as the rooms survive, a new process must show
    // the same value.
    memory = host.ServiceMemory();
    ASSERT_EQ(host.CreateRoom("014711").kind, Rooms::EnteredRoom);
    host.Send(RoomsMessage{Rooms::Settled});
    const auto [guest, welcome] = enter(ben, Rooms::JoinRoom, "014711");
    ASSERT_EQ(welcome.kind, Rooms::EnteredRoom);
    host.Send(RoomsMessage{.kind = Rooms::RoomProperties, .table = {{"GameRound", 7}}});
    guest->Await(Rooms::RoomProperties);
    // Leaves time to write the room, as SIGKILL gives no chance to do it at the end.
    std::this_thread::sleep_for(std::chrono::seconds(1));
    region->End(SIGKILL);
  }
  // The first life follows a SIGKILL and finds round 7. It sets round 8 and is ended by SIGTERM,
  // so the second shows that an orderly end keeps the room too.
  for (int life = 0; life < 2; life++) {
    region.Start();
    const auto [guest, welcome] = enter(ben, Rooms::RejoinRoom, "014711");
    EXPECT_EQ(guest->ServiceMemory(), memory);
    EXPECT_EQ(welcome.actor, 2);
    EXPECT_EQ(welcome.table.Get("GameRound"), Scalar(7 + life));
    EXPECT_EQ(welcome.table.Get(RoomProperty::MasterClientId), Scalar(2)) << "nobody else is there";
    guest->Send(RoomsMessage{.kind = Rooms::RoomProperties, .table = {{"GameRound", 8}}});
    // The answer to the ping shows that the change before it has been handled, so the signal can't
    // overtake it.
    guest->Send(RoomsMessage{Rooms::Ping});
    guest->Await(Rooms::Pong);
    EXPECT_EQ(region->End(SIGTERM), 0);
  }
  region.Start();
  EXPECT_EQ(enter(cleo, Rooms::JoinRoom, "014711").second.kind, Rooms::EnteredRoom) << "friends still come by the code";
  region->End(SIGKILL);

  // Whatever has become of the file.
  const std::filesystem::path file = region.Folder() / "data" / "local" / RoomsFile::Name;
  // Damages the rooms file while the region is down. The return statements hand on void results,
  // so that each case ends the function.
  const auto spoil = [&](const std::string& how) {
    if (how == "cut off") return std::filesystem::resize_file(file, std::filesystem::file_size(file) / 2);
    if (how == "power cut") {  // the file is from before the match, and names the former start of the machine
      Database old(file);
      old.Execute("DELETE FROM rooms WHERE key != ''");
      return void(old.Execute("PRAGMA user_version = 1"));
    }
    // SQLite's two side files have to go as well, or the new file would meet the log of the old
    // one.
    for (const char* ending : {"", "-wal", "-shm"}) std::filesystem::remove(file.string() + ending);
    if (how == "no database") return void(std::ofstream(file) << std::string(9000, 'a'));
    Database other(file);
    other.Execute(how == "other columns" ? "CREATE TABLE rooms (number INTEGER)"
                                         : "CREATE TABLE rooms (key TEXT PRIMARY KEY, bytes BLOB NOT NULL)");
    if (how == "other rooms") other.Execute("INSERT INTO rooms VALUES ('a', 'bc'), ('b', ''), ('c', x'01ff')");
  };
  for (const std::string how : {"cut off", "no database", "other columns", "other rooms", "power cut"}) {
    SCOPED_TRACE(how);
    spoil(how);
    region.Start();
    {
      const auto [guest, answer] = enter(ben, Rooms::RejoinRoom, "014711");
      // Swaps in the value of the new life. It may equal the former one only if Ben gets his seat
      // back; if the match is lost, the value has to change with it.
      const std::string before = std::exchange(memory, guest->ServiceMemory());
      EXPECT_EQ(memory == before, answer.kind == Rooms::EnteredRoom) << "nobody takes a lost match for one that is over";
    }
    {
      RawClient host(region.Port());
      ASSERT_EQ(host.ConnectToRooms(anna), Reason::None);
      // Whatever the file was like, the region must be able to keep new rooms in it: this one has
      // to outlast a SIGKILL.
      ASSERT_EQ(host.CreateRoom(how).kind, Rooms::EnteredRoom);
      std::this_thread::sleep_for(std::chrono::seconds(1));
      region->End(SIGKILL);
    }
    region.Start();
    EXPECT_EQ(enter(anna, Rooms::RejoinRoom, how).second.kind, Rooms::EnteredRoom);
    region->End(SIGKILL);
  }
  region.Start();
}

TEST_F(ServerTest, AWaitingMatchOutlivesTheLossOfItsFileWhileTheServerRuns) {
  const Identity ann = NewPlayer(), ben = NewPlayer();
  // The client is a temporary, so Ann is gone at the end of this line. The room waits for her
  // because of its time limits.
  InRooms(ann)->CreateRoom("waiting", {.IsOpen = false, .PlayerTtl = -1, .EmptyRoomTtl = 300'000});
  std::this_thread::sleep_for(std::chrono::seconds(1));
  // Takes the table away under the running server, which still has the room in its memory.
  Database(server.Folder() / "data" / RoomsFile::Name).Execute("DROP TABLE rooms");
  InRooms(ben)->CreateRoom("another");  // which can't be written into such a file
  std::this_thread::sleep_for(std::chrono::seconds(4));
  server->End(SIGKILL);
  server.Start();
  const auto back = InRooms(ann);
  // The process that knew the room has been killed, so finding it again proves that it was written
  // once more after the loss.
  back->Send(RoomsMessage{.kind = Rooms::RejoinRoom, .text = "waiting"});
  EXPECT_EQ(back->Await(Rooms::EnteredRoom).kind, Rooms::EnteredRoom);
}

TEST_F(ServerTest, ARegionFarFromItsHomeAdmitsPlayersSideBySide) {
  // Delays the way between the region and its home, so that each question about a player costs
  // time.
  const FarLine line(Port(), std::chrono::milliseconds(100));
  ServerProcess region({"--home", "http://127.0.0.1:" + std::to_string(line.Port())});
  std::vector<Identity> waiting;
  for (int i = 0; i < 60; i++) waiting.push_back(NewPlayer());
  std::list<RawClient> strangers, crowd;
  for (int i = 0; i < 100; i++) {
    // Twenty-five strangers from each of four addresses ask first, so their questions are under
    // way when the players arrive.
    RawClient& client = strangers.emplace_back(region.Port(), "127.0.2." + std::to_string(1 + i % 4));
    if (client.Upgrade("/rooms/local", "")) client.Send(RawClient::Greeting("nobody"));
  }
  const auto start = std::chrono::steady_clock::now();
  // All sixty greet before the first answer is awaited. One after the other, at 0.2 seconds each,
  // they would take 12 seconds, and the strangers 20.
  for (const Identity& who : waiting) {
    RawClient& client = crowd.emplace_back(region.Port());
    ASSERT_TRUE(client.Upgrade("/rooms/local", who.secret));
    client.Send(RawClient::Greeting(who.publicId));
  }
  for (RawClient& client : crowd) ASSERT_EQ(client.Await(Rooms::Connected).kind, Rooms::Connected);
  // One after the other it would be twelve, and twenty more for the strangers.
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(8));
}

TEST_F(ServerTest, KilledAtAnyMomentItKeepsEverySaveThatItAcknowledged) {
  struct Saver {
    Identity who;
    // Raised by the saver's thread and read by the test while that runs.
    std::atomic<int> acknowledged = 0;
  };
  std::list<Saver> savers;
  for (int i = 0; i < 4; i++) savers.emplace_back().who = NewPlayer();
  std::mt19937 random(1);
  for (int life = 0; life < 6; life++) {
    std::vector<std::jthread> threads;
    const int before = savers.back().acknowledged;
    for (Saver& saver : savers)
      threads.emplace_back([&] {
        // Each save has one coin more than the last that was acknowledged. The loop ends with the
        // first request that fails, which is when the server is killed.
        RawClient client(Port());
        while (client.Ask(SavePath, saver.who.secret, Save(saver.who, saver.acknowledged + 1)).code == 200) saver.acknowledged++;
      });
    // Waits for five more saves, for at most 30 seconds, so that the kill falls into a time of
    // steady writing.
    for (int i = 0; i < 30'000 && savers.back().acknowledged < before + 5; i++) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    // Up to 0.3 seconds more, so that each life is ended at another point of the work.
    std::this_thread::sleep_for(std::chrono::microseconds(random() % 300'000));
    server->End(SIGKILL);
    // Joins the threads. The counters stand still from here on and can be compared with what the
    // server has kept.
    threads.clear();
    ASSERT_GT(savers.back().acknowledged, before);
    server.Start();
    // There may be one coin more than acknowledged, if a save was written but its answer was lost.
    // Fewer would be a broken promise.
    for (const Saver& saver : savers)
      if (saver.acknowledged) EXPECT_GE(CoinsOf(saver.who), saver.acknowledged);
  }
}

// Each attack checks that it was told and dropped.
class HostileTest : public ServerTest {
 protected:
  // Most can still be read, and so reach the rules; the connection's last cannot.
  template <class Message>
  void MangleMessages(const std::vector<Message>& samples, int count) {
    using Kind = typename Message::Kind;
    for (int taken = 0; taken < count && !HasFailure();) {
      const Identity who = NewPlayer();
      const auto seat = InRooms(who);
      // One of the first three samples, which create or join a room, so that the player may have a
      // seat while the second connection sends its damaged messages.
      seat->Send(RoomsSamples()[random() % 3]);
      RawClient client(Port());
      ASSERT_EQ((std::is_same_v<Kind, Chat> ? client.ConnectToChat(who) : client.ConnectToRooms(who)), Reason::None);
      const int batch = std::is_same_v<Kind, Chat> ? 50 : 200;
      std::string frames, unreadable = "\xff";
      for (int i = 0; i < batch;) {
        // Sorts the damaged messages: one that can't be read is kept for the end, as it costs the
        // connection, and those that can be read go into the batch. Connect and Ping are left out,
        // so that the one Pong below is the answer to the closing ping.
        const std::string bytes = Mangled(wire::Bytes(samples[random() % samples.size()]), random);
        std::string_view rest = bytes;
        if (Message message; !wire::Read(rest, message))
          unreadable = bytes.empty() ? unreadable : bytes;
        else if (rest.empty() && message.kind != Kind::Connect && message.kind != Kind::Ping)
          frames += RawClient::Frame(bytes), i++;
      }
      client.Write(frames);
      client.Send(Message{Kind::Ping});
      // The rules may drop a client for what it said. Such a batch isn't counted, and another
      // player starts over.
      if (client.Await(Kind::Pong).kind != Kind::Pong) continue;
      taken += batch;
      const bool breaksFraming = random() % 2;
      // Half of the time the first six bytes of the frame are damaged as well. The server may then
      // wait for more or see another fault, so a certain reason is expected only where the frame
      // is whole.
      client.Write(breaksFraming ? Mangled(RawClient::Frame(unreadable).substr(0, 6), random) + unreadable : RawClient::Frame(unreadable));
      if (!breaksFraming) EXPECT_EQ(client.Await(Kind::Disconnected).number, static_cast<int>(Reason::DisconnectByServerLogic));
    }
  }

  void MangleRequests(int count) {
    const Identity who = NewPlayer();
    for (int asked = 0; asked < count && !HasFailure(); asked += 21) {
      RawClient client(Port());
      // The space keeps the body from being empty when the damage has taken all of it.
      for (int i = 0; i < 20; i++) client.Write(client.Request(SavePath, who.secret, " " + Mangled(Save(who, i), random)));
      // Comes last, since a damaged head can swallow whatever follows it on the line.
      client.Write(Mangled(client.Request("/api/users/get_user?userId=" + who.Id(), who.secret), random));
      client.StopWriting();
      for (int i = 0; i < 20; i++) {
        const int status = client.ReadResponse().code;
        // Each of the twenty has to get an answer, and a status of 500 or more would mean that the
        // server itself stumbled.
        ASSERT_TRUE(status >= 200 && status < 500) << status;
      }
      ASSERT_TRUE(client.WaitForEnd());
    }
  }

  void SayTooMuch() {
    EXPECT_EQ(RawClient(Port()).Ask(SavePath, "", std::string(300'000, ' ')).code, 413);
    EXPECT_EQ(RawClient(Port()).Ask("/" + std::string(10'000, 'a'), "").code, 413);
    // Begins a message that is never finished: the 20,000 empty fragments added below cost the
    // sender little and never add up to a size.
    std::string fields, pings, socketPings, emptyFragments = "\x02" + RawClient::Frame("").substr(1), newKeys, longValues;
    for (int i = 0; i < 900; i++) fields += "\r\na:";
    EXPECT_EQ(RawClient(Port()).Ask("/generate_204", fields).code, 413);
    for (int i = 0; i < 20'000; i++) emptyFragments += '\0' + RawClient::Frame("").substr(1);
    for (int i = 0; i < 20'000; i++) socketPings += "\x89" + RawClient::Frame("").substr(1);
    for (int i = 0; i < 20'000; i++) pings += wire::Bytes(RoomsMessage{Rooms::Ping});
    for (int i = 0; i < 200; i++) newKeys += wire::Bytes(RoomsMessage{.kind = Rooms::RoomProperties, .table = {{std::to_string(i), i}}});
    for (const char* key : {"a", "b"})
      longValues += RawClient::Frame(wire::Bytes(RoomsMessage{.kind = Rooms::RoomProperties, .table = {{key, std::string(100'000, 'a')}}}));
    // One huge frame, many messages in one frame, many pings of the socket, endless fragments, 200
    // keys in one room and two long values. All must end with the same reason.
    for (const std::string& bytes : {RawClient::Frame(std::string(4 << 20, 'a')), RawClient::Frame(pings), socketPings, emptyFragments,
                                     RawClient::Frame(newKeys), longValues}) {
      const auto client = InRooms(NewPlayer());
      client->CreateRoom("", {});
      client->Write(bytes);
      EXPECT_EQ(WhyDropped(*client), Reason::DisconnectByOperationLimit);
    }
  }

  void NeverRead() {
    const auto deaf = InRooms(NewPlayer());
    const std::string room = deaf->CreateRoom("", {}).text;
    std::vector<std::unique_ptr<RawClient>> talkers;  // as one alone may not say so much
    for (int i = 1; i < 16; i++) talkers.emplace_back(InRooms(NewPlayer()))->JoinRoom(room);
    for (size_t i = 0; i < 120; i++) {
      // The deaf client does speak, so it can't be dropped for silence. What must end it are the
      // answers and events that it leaves unread.
      deaf->Send(RoomsMessage{Rooms::Ping});
      // 120 events of 60,000 bytes are 7.2 MB for the deaf client, spread over at least six
      // seconds and fifteen talkers, eight from each.
      talkers[i % talkers.size()]->Send(RoomsMessage{.kind = Rooms::Event, .table = {{"data", std::string(60'000, 'a')}}});
      std::this_thread::sleep_for(std::chrono::milliseconds(50));
      for (const auto& talker : talkers) {
        // The talkers read all the time. They must stay connected, and one of them has to hear
        // that the deaf player has left.
        ASSERT_TRUE(talker->Fill(false));
        for (RoomsMessage news; talker->Next(news);)
          if (news.kind == Rooms::PlayerLeft) return;
      }
    }
    ADD_FAILURE() << "the server goes on collecting for a client that doesn't read";
  }

  void FloodFromOneAddress() {
    for (int user = 0; user < 20; user++) {
      RawClient client(Port(), "192.0.2.1");
      const Identity who{"flood-" + std::to_string(user)};
      // The address may be worn out by the users before, so being refused is fine here.
      if (client.GetUser(who).code != 200 || client.ConnectToRooms(who) != Reason::None) continue;
      int own = 0;
      // Leaves each room at once, so it is the number of rooms made that is limited and not the
      // number held. The bound of 100 ends the loop if there were no limit.
      for (; own < 100 && client.CreateRoom("").kind == Rooms::EnteredRoom; own++)
        client.Send(RoomsMessage{.kind = Rooms::LeaveRoom, .flag = true});
      EXPECT_EQ(own, 32);
    }
  }

  std::mt19937 random{1};
};

TEST_F(HostileTest, AMatchBesideThemEndsUndisturbed) {
  RemoteMatch match(server.Url());
  // One sends half a request head and the other never says who it is. Both are left alone during
  // all that follows and must have been dropped by the end.
  RawClient slow(Port()), mute(Port());
  slow.Write("GET /generate_204 HTTP/1.1\r\nHost: te");
  mute.Upgrade("/rooms/local", "");
  // The match has to be running before the rest begins, or it would show nothing about being
  // disturbed.
  ASSERT_TRUE(match.WaitUntil([](auto& seat) { return seat.steps > 0; }));
  SayTooMuch();
  NeverRead();
  FloodFromOneAddress();
  MangleMessages(RoomsSamples(), 80'000);
  MangleMessages(ChatSamples(), 10'000);
  MangleRequests(10'000);
  EXPECT_TRUE(slow.WaitForEnd());
  EXPECT_EQ(WhyDropped(mute), Reason::AuthenticationTicketExpired);
  match.ExpectAFirstAndASecond();
  EXPECT_EQ(server->Output().find("error"), std::string::npos) << server->Output();
}

TEST_F(HostileTest, ASiegeFromManyAddressesHoldsUpNoMatchAndNoSave) {
  RemoteMatch match(server.Url());
  ASSERT_TRUE(match.WaitUntil([](auto& seat) { return seat.steps > 0; }));
  Siege::Figures players = Siege::Run(Port(), 40, std::chrono::seconds(20), 100);
  EXPECT_EQ(players.failures, (std::map<std::string, int>()));
  ASSERT_GT(players.saves.size(), 20U);
  // Brings the median to the middle without sorting the rest. A single slow save therefore doesn't
  // fail the test, but half of them would.
  std::ranges::nth_element(players.saves, players.saves.begin() + std::ssize(players.saves) / 2);
  EXPECT_LT(players.saves[players.saves.size() / 2], 500) << "milliseconds, also on a busy machine";
  match.ExpectAFirstAndASecond();
}

TEST_F(HostileTest, HalfSentRequestsCannotFillTheMemory) {
  const auto player = InRooms(NewPlayer());
  [[maybe_unused]] const double before = server->Megabytes();
  // One byte less than the 250,000 that both heads announce, 3d090 in hexadecimal, so none of
  // these requests is ever complete.
  const std::string head = "POST /api/users/save_user_data HTTP/1.1\r\nHost: test\r\n", most(249'999, ' ');
  for (const std::string length : {"Content-Length: 250000\r\n\r\n", "Transfer-Encoding: chunked\r\n\r\n3d090\r\n"}) {
    std::list<RawClient> crowd;
    for (int i = 0; i < 900; i++) {
      // Every other head arrives alone.
      const size_t early = i % 2 ? 100 : 0;
      crowd.emplace_back(Port()).Write(head + length + most.substr(0, early));
      // Asked after each head, to show that the player is still answered while the memory fills.
      player->Send(RoomsMessage{Rooms::Ping});
      ASSERT_EQ(player->Await(Rooms::Pong).kind, Rooms::Pong);
      crowd.back().Write(std::string_view(most).substr(early));
    }
    // No more than 96 MB of them are left.
    std::this_thread::sleep_for(std::chrono::seconds(1));
    // 900 bodies of 250,000 bytes would be 225 MB. 96 MB hold about 400 of them, and the limit
    // leaves a few more for those that have sent little.
    EXPECT_LE(std::ranges::count_if(crowd, [](RawClient& one) { return one.Fill(false); }), 410) << length;
  }
#ifndef LUDO_SANITIZE  // which keeps what was freed
  // Compares the peak with the start, so memory that was used only for a moment counts too.
  EXPECT_LT(server->PeakMegabytes() - before, 120);
#endif
}

}  // namespace
}  // namespace ludo
