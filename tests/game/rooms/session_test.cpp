/*
 * Takes runners through connecting, entering, leaving and losing a room, and checks what the
 * device is told and in which order. The usual test gathers devices, does one thing, runs frames
 * and compares the whole diary, so an extra line fails as surely as a missing one. Two coroutines
 * play the part of game code that awaits the runner's tasks, while the fixture's listeners record
 * the events. Failures are caused through the local service, and at the end through a transport
 * whose inbox the test fills by hand.
 */
#include "platform/base/log.h"
#include "rooms_fixture.h"

namespace ludo {
namespace {

// The parameters are taken by value because the coroutine goes on after the calling statement has
// ended, when a temporary such as the name would be gone.
Task<> JoinThenPrepare(Ref<NetworkGameRunner> runner, std::string name, std::shared_ptr<Diary> diary) {
  NetworkGameArgs args;
  args.RoomName = name;
  Task<bool> joining = runner->JoinRoom(args);
  bool isIn = co_await joining;
  (*diary)(isIn ? "prepare" : "give up");
}

// Leaves a match. The listeners are removed as soon as the connection has ended.
Task<> Exit(Ref<NetworkGameRunner> runner, Callback<void(EDisconnectionReason)> onShutdown, std::shared_ptr<Diary> diary) {
  // With false the player leaves for good. LeaveRoom(true), used further down, leaves an inactive
  // player behind in the room.
  Task<bool> leaving = runner->LeaveRoom(false);
  co_await leaving;
  (*diary)("out");
  Task<bool> disconnecting = runner->DisconnectFromMaster();
  co_await disconnecting;
  // The coroutine resumes before the shutdown event is raised, so the removed listener no longer
  // hears of it.
  runner->onSessionShutdown.Remove(onShutdown);
  (*diary)("unsubscribed");
}

// Game code that awaits a task gets to prepare itself before the event that follows from the same
// result. This holds for success, for failure and for disconnecting.
TEST_F(RoomsTest, AwaitingCodeRunsBeforeTheSessionEvent) {
  RoomDevice anna("anna"), ben("ben");
  NetworkGameArgs plain = Online("room");
  // The coroutine asks with nothing but a name, so the room is made without parameters as well.
  plain.MatchmakingParameters.clear();
  Gather({&anna}, plain);
  Connect(ben);
  JoinThenPrepare(ben.runner, "elsewhere", ben.diary).RunWithoutAwait();
  Frames(10);
  EXPECT_EQ(ben.diary->Take(), (Lines{"give up", "failed GameDoesNotExist"}));
  JoinThenPrepare(ben.runner, "room", ben.diary).RunWithoutAwait();
  // A second attempt joins the first one, which is still running.
  JoinThenPrepare(ben.runner, "room", ben.diary).RunWithoutAwait();
  Frames(10);
  // Both callers get the result, but there is only one "entered" and one "start", because only one
  // attempt was made.
  EXPECT_EQ(ben.diary->Take(), (Lines{"entered 2", "prepare", "prepare", "start"}));

  Callback<void(EDisconnectionReason)> onShutdown = [&](EDisconnectionReason) { ADD_FAILURE() << "a normal exit is no shutdown"; };
  ben->onSessionShutdown.Add(onShutdown);
  Exit(ben.runner, onShutdown, ben.diary).RunWithoutAwait();
  Frames(20);
  // The number is already -1 and there is no master, since the room is gone by then. The last line
  // comes from the fixture's own listener, which is still registered.
  EXPECT_EQ(ben.diary->Take(), (Lines{"left -1", "out", "end", "unsubscribed", "shutdown DisconnectByClientLogic"}));
  EXPECT_FALSE(ben->ConnectedToMaster());
  // Without a connection the answer is false and comes without running a frame.
  EXPECT_FALSE(Await(ben->DisconnectFromMaster(), 0));
}

TEST_F(RoomsTest, ConnectingFollowsTheRegions) {
  RoomDevice device("anna");
  std::vector<ENetworkClientState> states;
  device->onClientStateChanged.Add({this, [&](ENetworkClientState state) { states.push_back(state); }});
  EXPECT_EQ(device->CurrentRegion(), "eu");
  // An empty region is refused at once. The full list of states below also shows that it caused no
  // change of state.
  EXPECT_FALSE(Await(device->ConnectToMaster(""), 0));
  rooms->bestRegion = "us";
  EXPECT_TRUE(Await(device->ConnectToBestMasterRegion()));
  Frames(1);
  using enum ENetworkClientState;
  EXPECT_EQ(states, (std::vector{ConnectingToMasterServer, Authenticating, Authenticated, ConnectedToMasterServer}));
  EXPECT_EQ(device->MasterRegion(), "us");

  // It is enough to be connected already. Asking for regions at the same time does no harm.
  rooms->bestRegion = std::nullopt;
  Task<bool> regions = device->GetRegions(), connecting = device->ConnectToMaster("us");
  // Without a best region this question fails, while the connection asked for in the same
  // statement succeeds.
  EXPECT_FALSE(Await(regions));
  EXPECT_TRUE(Await(connecting));
  // This remains the region of the settings, although the master connection is in "us".
  EXPECT_EQ(device->CurrentRegion(), "eu");
  // Still the four states from before, so no second connection was opened.
  EXPECT_EQ(states.size(), 4);
  EXPECT_EQ(device.diary->Take(), Lines());

  // Another account on this device is another player, and needs a connection of its own.
  NetworkGameArgs args = Online("room");
  // Keeps the room alive after its only player has left. Otherwise the rejoin would fail because
  // there is no room, and not because "ben" never had a seat in it.
  args.EmptyRoomTtl = 60'000;
  ASSERT_TRUE(Await(device->CreateRoom(args)));
  ASSERT_TRUE(Await(device->LeaveRoom(true)));
  device->SetUserId("ben");
  Connect(device, "us");
  EXPECT_FALSE(Await(device->RejoinRoom("room")));
  EXPECT_EQ(device.diary->lines.back(), "failed RejoinerNotFound");
}

TEST_F(RoomsTest, ConnectionsThatNeverComeAboutAreNotTakenForBrokenOnes) {
  RoomDevice device("anna");
  Task<bool> connecting = device->ConnectToMaster("mars");
  Frames(10);
  EXPECT_EQ(device.diary->Take(), (Lines{"shutdown InvalidRegion"}));
  // Zero seconds, because the task must have ended during the ten frames above.
  EXPECT_FALSE(Await(connecting, 0)) << "who waits is told at once";
  rooms->isReachable = false;
  EXPECT_FALSE(Await(device->ConnectToMaster("eu")));
  EXPECT_EQ(device.diary->Take(), (Lines{"shutdown ExceptionOnConnect"}));
  *makeRoomsTransport = nullptr;
  // With no transport factory at all, the device reports the same reason as for a service that
  // can't be reached. SetUp installs the factory again for the next test.
  RoomDevice alone("ben");
  alone->ConnectToMaster("eu").RunWithoutAwait();
  Frames(1);
  EXPECT_EQ(alone.diary->Take(), (Lines{"shutdown ExceptionOnConnect"}));
}

TEST_F(RoomsTest, EveryFailureToEnterHasItsReason) {
  RoomDevice anna("anna"), ben("ben"), cleo("cleo");
  NetworkGameArgs small = Online("small", 2), closed = Online("closed");
  Gather({&anna, &ben}, small);
  Connect(cleo);
  // Compares the whole diary, so a refused entry must leave exactly one line and no "start".
  auto expect = [&](RoomDevice& device, const Task<bool>& entering, EFailToJoinReason reason) {
    EXPECT_FALSE(Await(entering));
    EXPECT_EQ(device.diary->Take(), (Lines{"failed " + EnumName(reason)}));
  };
  using enum EFailToJoinReason;
  expect(cleo, cleo->CreateRoom(small), GameIdAlreadyExists);
  expect(cleo, cleo->JoinRoom(small), GameFull);
  expect(cleo, cleo->JoinRoom(Online("nowhere")), GameDoesNotExist);
  expect(cleo, cleo->RejoinRoom("nowhere"), GameDoesNotExist);
  expect(cleo, cleo->RejoinRoom("small"), RejoinerNotFound);
  // A failed attempt to go elsewhere doesn't cost the player the present room, as the next line
  // checks.
  expect(ben, ben->JoinRoom(Online("nowhere")), PeerAlreadyJoined);
  EXPECT_TRUE(ben->InRoom());
  ASSERT_TRUE(Await(ben->LeaveRoom(true)));
  ben.diary->Take();
  // Ben's seat is still kept for him, so he is refused as a new player although he belongs to the
  // room.
  expect(ben, ben->JoinRoom(small), FoundInactiveJoiner);
  ASSERT_TRUE(Await(ben->CreateRoom(closed)));
  ASSERT_TRUE(Await(ben->CloseRoom()));
  Frames(5);
  expect(cleo, cleo->JoinRoom(closed), GameClosed);

  // Refuses only cleo: with "banned" in the room "small", and with a plugin error everywhere else.
  // The unnamed room below gets the second one, whose ResultCode='1' is turned into
  // GameWasRemoved.
  rooms->Core().refuseEntry = [](const std::string& userId, const std::string& room) -> std::optional<RoomsCore::Refusal> {
    if (userId != "cleo") return {};
    return room == "small" ? RoomsCore::Refusal{FoundExcludedUserId, "banned"} : RoomsCore::Refusal{PluginReportedError, "ResultCode='1'"};
  };
  expect(cleo, cleo->JoinRoom(small), FoundExcludedUserId);
  expect(cleo, cleo->CreateOrJoinRoom(Online()), GameWasRemoved);
}

TEST_F(RoomsTest, ReturnCodesBecomeReasons) {
  RoomDevice device("anna");
  std::vector<std::string> errors;
  int listener = Log::Listen([&](LogLevel level, const std::string& line) {
    if (level == LogLevel::Error) errors.push_back(line);
  });
  // The text matters only together with 32752, and only if it has ResultCode='1' as a word of its
  // own. LastResultCode='1' doesn't count, and 32765 stays GameFull whatever the text says.
  const std::tuple<int16_t, const char*, const char*> cases[] = {{32752, "Text='a b' ResultCode='1'", "GameWasRemoved"},
                                                                 {32752, "ResultCode='2'", "PluginReportedError"},
                                                                 {32752, "LastResultCode='1'", "PluginReportedError"},
                                                                 {32752, "", "PluginReportedError"},
                                                                 {32765, "ResultCode='1'", "GameFull"},
                                                                 {32751, "odd", "Unknown"},
                                                                 {0, "", "Unknown"},
                                                                 {1, "", "Unknown"},
                                                                 {-1, "", "Unknown"}};
  for (auto& [code, message, reason] : cases) {
    device->OnJoinRandomFailed(code, message);
    EXPECT_EQ(device.diary->Take(), Lines{"failed " + std::string(reason)}) << code << message;
  }
  // The listener refers to local variables, so it is removed before an ASSERT can end the test.
  Log::StopListening(listener);
  // The four codes that became Unknown are logged as errors, the known ones are not. The size is
  // asserted first because the next line reads an element.
  ASSERT_EQ(errors.size(), 4);
  EXPECT_EQ(errors[0], "FailedJoinRoom -> returnCode : 32751, message : odd");
}

TEST_F(RoomsTest, LostConnectionsAreNoticedBySilence) {
  RoomDevice anna("anna"), ben("ben");
  Gather({&anna, &ben});
  // Neither side is told, so both have to find out from the silence. Nothing is reported after 9
  // seconds, and both know after 12.
  rooms->LoseConnection("ben", LocalRooms::Notice::Nobody);
  Seconds(9);
  EXPECT_EQ(ben.diary->Take(), Lines());
  Seconds(3);
  EXPECT_EQ(ben.diary->Take(), (Lines{"shutdown ServerTimeout"}));
  // Ben keeps his seat, so he is "away" and not "left".
  EXPECT_EQ(anna.diary->Take(), (Lines{"away 2, master 1"}));
}

// The former connection may be dead, which only the player's device knows. Or it belongs to another device that the player has used before.
TEST_F(RoomsTest, WhoComesBackTakesTheSeatFromTheirFormerConnection) {
  RoomDevice anna("anna"), ben("ben"), tablet("ben");
  Gather({&anna, &ben});
  Connect(tablet);
  EXPECT_TRUE(Await(tablet->RejoinRoom("room")));
  Frames(10);
  // The service closes the older connection of the same user, and the seat with number 2 passes to
  // the tablet.
  EXPECT_EQ(ben.diary->Take(), (Lines{"shutdown DisconnectByServerLogic"}));
  EXPECT_EQ(tablet.LocalPlayer().ActorNumber(), 2);
  EXPECT_FALSE(anna.Player(2).IsInactive());
}

TEST_F(RoomsTest, QuestionsForWhatTheServiceLacksAreStillAnswered) {
  RoomDevice anna("anna");
  // Both questions are answered with false at once when there is no connection.
  EXPECT_FALSE(Await(anna->FindFriends({"ben"}), 0));
  EXPECT_FALSE(Await(anna->WebRpc("path", {}), 0));
  Connect(anna);
  EXPECT_TRUE(Await(anna->WebRpc("path", {}), 0));
  EXPECT_TRUE(Await(anna->FindFriends({"ben"})));
  EXPECT_TRUE(anna->Friends().empty());
}

TEST_F(RoomsTest, ALongSleepCostsTheRoom) {
  RoomDevice anna("anna");
  Gather({&anna});
  engine.SetSuspended(true);
  Seconds(20);
  engine.SetSuspended(false);
  Seconds(1);
  // The loss is reported before the restart, so the listeners of the restart already know that the
  // device is outside.
  EXPECT_EQ(anna.diary->Take(), (Lines{"pause", "shutdown ServerTimeout", "restart outside"}));

  RoomDevice early("early");
  // Coming back without a pause before it is still reported as a restart.
  early->OnAppPause(false);
  Frames(2);
  EXPECT_EQ(early.diary->Take(), (Lines{"restart outside"}));
}

// A service that answers a request to enter only when told to.
class SlowTransport : public IRoomsTransport {
 public:
  // Static because the runner makes the transport itself, and the test has no other way to reach
  // its inbox.
  static inline std::vector<RoomsMessage> inbox;
  void FindRegions() override {}
  void Open(const std::string&) override {}
  void Close() override {}
  void Flush() override {}
  void Send(RoomsMessage message) override {
    using Kind = RoomsMessage::Kind;
    // Pings are answered too, so that the connection survives a wait far longer than the silence
    // that ends one. Requests to enter get no reply here.
    if (message.kind == Kind::Connect) inbox.push_back({Kind::Connected});
    if (message.kind == Kind::Ping) inbox.push_back({Kind::Pong});
  }
  std::vector<RoomsMessage> Receive() override { return std::exchange(inbox, {}); }
};

TEST_F(RoomsTest, AnAnswerAfterTheTimeOutStillStartsTheSession) {
  *makeRoomsTransport = [] { return std::make_unique<SlowTransport>(); };
  RoomDevice device("anna");
  Connect(device);
  Task<bool> joining = device->JoinRoom(Online("room"));
  // The task must end by itself within 61 seconds, as Await also fails for one that is still
  // running. The diary stays empty, so the time out alone is no session failure.
  EXPECT_FALSE(Await(joining, 61));
  EXPECT_EQ(device.diary->Take(), Lines());
  RoomsMessage entered{.kind = RoomsMessage::Kind::EnteredRoom, .actor = 1};
  entered.actors = {{.number = 1}};
  // The late answer is handled like a timely one, although the task that asked has already ended
  // with false.
  SlowTransport::inbox.push_back(entered);
  Frames(1);
  EXPECT_EQ(device.diary->Take(), (Lines{"entered 1", "start"}));
}

}  // namespace
}  // namespace ludo
