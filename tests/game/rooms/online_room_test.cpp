#include "rooms_fixture.h"

namespace ludo {
namespace {

TEST_F(RoomsTest, StrangersMeetInTheOldestRoomThatFits) {
  std::vector<std::unique_ptr<RoomDevice>> devices;
  for (int i = 0; i < 7; i++) {
    devices.push_back(std::make_unique<RoomDevice>("user" + std::to_string(i)));
    Connect(*devices.back());
    // The first player sets the room up. Later players must find it ready.
    devices.back()->runner->onSessionStart.Add({this, [device = devices.back().get()] {
                                                  if (device->Room().known.Contains("Initialized")) return (*device->diary)("ready");
                                                  device->Room().Write("Initialized", true);
                                                  (*device->diary)("set up");
                                                }});
  }
  std::vector<Task<bool>> entering;
  for (int i = 0; i < 7; i++) {
    NetworkGameArgs args = Online();
    if (i == 5) args.MatchmakingParameters["game_mode"] = "quick";
    if (i == 6) args.PlayersCount = 2;
    entering.push_back((*devices[static_cast<size_t>(i)])->CreateOrJoinRoom(args));
  }
  for (auto& task : entering) EXPECT_TRUE(Await(task));

  const std::string first = devices[0]->Room().Name();
  EXPECT_GE(first.size(), 20);
  for (size_t i = 0; i < 7; i++) {
    RoomDevice& device = *devices[i];
    EXPECT_EQ(device.Room().Name() == first, i < 4) << i;
    EXPECT_EQ(device.LocalPlayer().ActorNumber(), i < 4 ? i + 1 : 1) << i;
    EXPECT_EQ(device.diary->Has("ready"), i >= 1 && i < 4) << i;
    EXPECT_EQ(device.diary->Has("set up"), i == 0 || i >= 4) << i;
  }
  EXPECT_EQ(rooms->Core().RoomCount(), 4);

  // Other players can't find hidden rooms, nor rooms of other regions and versions.
  devices[4]->Room().SetVisible(false);
  Frames(5);
  RoomDevice late("late"), abroad("abroad");
  Connect(late);
  Connect(abroad, "US");
  EXPECT_TRUE(Await(late->CreateOrJoinRoom(Online())));
  EXPECT_TRUE(Await(abroad->CreateOrJoinRoom(Online())));
  EXPECT_EQ(rooms->Core().RoomCount(), 6);
}

TEST_F(RoomsTest, EntryWaitsForAFirstPlayerWhoIsStillSettingUp) {
  RoomDevice slow("slow"), first("first"), named("named"), random("random");
  for (RoomDevice* device : {&slow, &first, &named, &random}) Connect(*device);

  // The first player loses the connection at once. A player who waited for this very room fails, and one who wanted any room gets another.
  auto create = slow->CreateOrJoinRoom(Online("room"));
  Frames(2);
  Task<bool> joining = named->JoinRoom(Online("room")), matching = random->CreateOrJoinRoom(Online());
  rooms->LoseConnection("slow");
  EXPECT_FALSE(Await(joining));
  EXPECT_TRUE(named.diary->Has("failed GameWasRemoved"));
  EXPECT_TRUE(Await(matching));
  EXPECT_EQ(random.LocalPlayer().ActorNumber(), 1);

  // If the first player never completes the set-up, the others wait for two seconds at most.
  first->onSessionStart.Add({this, [&] { first.runner->SetEnabled(false); }});
  ASSERT_TRUE(Await(first->CreateRoom(Online("second"))));
  rooms->latency = 0;
  joining = named->JoinRoom(Online("second"));
  EXPECT_TRUE(Await(joining, 3));
}

TEST_F(RoomsTest, EveryoneReadsPropertiesInTheOrderOfWriting) {
  RoomDevice anna("anna"), ben("ben"), cleo("cleo");
  Gather({&anna, &ben, &cleo});
  // A listener may write while another write is still being reported.
  anna.Room().onChange = [&](const std::string& key) {
    if (key == "first") anna.Room().Write("second", 2);
  };
  EXPECT_TRUE(anna.Room().Write("first", 1));
  EXPECT_EQ(anna.diary->Take(), (Lines{"room first=1", "room second=2", "1 changed", "1 changed"}));
  EXPECT_EQ(ben.diary->Take(), Lines());
  Frames(10);
  const Lines heard = {"room first=1", "1 changed", "room second=2", "1 changed"};
  EXPECT_EQ(anna.diary->Take(), Lines());
  EXPECT_EQ(ben.diary->Take(), heard);
  EXPECT_EQ(cleo.diary->Take(), heard);

  // The room's own settings are sent as well. A player who comes later first gets the players, and then everything else at once.
  anna.Room().Write("nothing", nullptr);
  anna.Room().SetEmptyRoomTtl(5000);
  anna.Room().SetVisible(false);
  Frames(10);
  EXPECT_FALSE(ben.Room().IsVisible());
  EXPECT_EQ(ben.Room().EmptyRoomTtl(), 5000);
  RoomDevice dora("dora");
  Connect(dora);
  ASSERT_TRUE(Await(dora->JoinRoom(Online("room"))));
  EXPECT_EQ(dora.Room().playersAtLastChange, 4);
  EXPECT_EQ(dora.Room().known.Get("second"), Scalar(2));
  EXPECT_TRUE(dora.Room().known.Contains("nothing"));
  EXPECT_EQ(dora.Room().known.Get("game_mode"), Scalar("classic"));
  EXPECT_EQ(dora.Room().MaxPlayers(), 4);
  EXPECT_EQ(dora.diary->lines.back(), "start");
}

TEST_F(RoomsTest, EventsReachTheOthersAndComeBackInTheNextUpdate) {
  RoomDevice anna("anna"), ben("ben"), cleo("cleo");
  Gather({&anna, &ben, &cleo});
  ben.Room().RaiseEvent({0, "{\"a\":1}"});
  ben.LocalPlayer().Raise({9, {}});
  ben->GameManager()->RaiseEvent(static_cast<ENetworkEventCode>(3), {1, "x"});
  EXPECT_EQ(ben.diary->Take(), Lines());
  Frames(1);
  EXPECT_EQ(ben.diary->Take(), (Lines{"event 0 of 2 {\"a\":1}"}));
  EXPECT_EQ(anna.diary->Take(), Lines());
  Frames(10);
  for (RoomDevice* device : {&anna, &ben, &cleo}) {
    EXPECT_EQ(device->diary->Take(), device == &ben ? Lines() : Lines{"event 0 of 2 {\"a\":1}"});
    EXPECT_EQ(device->Player(2).lastEvent, 9);
    EXPECT_EQ(device->Player(1).lastEvent, -1);
  }
}

TEST_F(RoomsTest, OnlyGameEventsAreRead) {
  const PropertyTable events[] = {{{"code", 7}, {"data", "{}"}}, {{"code", 0}, {"data", nullptr}}};
  for (const PropertyTable& table : events) {
    auto event = HashtableExtension::ToNetworkEventData(table);
    ASSERT_TRUE(event);
    EXPECT_EQ(HashtableExtension::ToServiceHashtable(*event), table);
  }
  const PropertyTable others[] = {{{"code", 256}, {"data", ""}},
                                  {{"code", "7"}, {"data", ""}},
                                  {{"code", 7}, {"data", 1}},
                                  {{"code", 7}, {"date", ""}},
                                  {{"data", "{}"}},
                                  PropertyTable()};
  for (const PropertyTable& table : others) EXPECT_FALSE(HashtableExtension::ToNetworkEventData(table));
}

TEST_F(RoomsTest, PlayerPropertiesGoAlongIntoTheNextRoom) {
  RoomDevice anna("anna"), ben("ben");
  EXPECT_TRUE(anna.LocalPlayer().SetCustomProperties({{"JoinedFirstTime", true}}));
  Gather({&anna, &ben});
  EXPECT_EQ(ben.Player(1).known.Get("JoinedFirstTime"), Scalar(true));
  EXPECT_FALSE(ben.Player(1).SetCustomProperties({{"JoinedFirstTime", false}}));
  EXPECT_TRUE(anna.LocalPlayer().SetCustomProperties({{"JoinedFirstTime", false}}));
  Frames(10);
  EXPECT_EQ(ben.Player(1).known.Get("JoinedFirstTime"), Scalar(false));
}

TEST_F(RoomsTest, MasterFollowsWhoIsThere) {
  RoomDevice anna("anna"), ben("ben"), cleo("cleo"), dora("dora");
  Gather({&anna, &ben, &cleo, &dora});

  // After a player has left for good, the player disappears from the table before the next master is reported.
  EXPECT_TRUE(Await(anna->LeaveRoom(false)));
  EXPECT_EQ(anna.diary->Take(), (Lines{"left -1", "end"}));
  Frames(10);
  const Lines annaLeft = {"left 1, master 1", "master 2", "host changed"};
  for (RoomDevice* device : {&ben, &cleo, &dora}) EXPECT_EQ(device->diary->Take(), annaLeft);

  // A player who is only away stays in the table, but can't be master.
  EXPECT_TRUE(Await(cleo->LeaveRoom(true)));
  Frames(10);
  EXPECT_EQ(ben.diary->Take(), (Lines{"away 3, master 2"}));
  EXPECT_TRUE(ben.Player(3).IsInactive());
  EXPECT_FALSE(dora.Room().SetMasterClient(4));
  ben->OnAppPause(true);
  Frames(10);
  EXPECT_EQ(ben.diary->Take(), (Lines{"pause", "master 4", "host changed"}));
  EXPECT_TRUE(dora.Room().IsLocalPlayerMaster());
  ben->OnAppPause(false);
  Frames(2);
  EXPECT_EQ(ben.diary->Take(), (Lines{"restart inside"}));
}

TEST_F(RoomsTest, PlayersReturnToTheirSeats) {
  RoomDevice anna("anna"), ben("ben");
  NetworkGameArgs args = Online("room", 2);
  args.EmptyRoomTtl = 60'000;
  Gather({&anna, &ben}, args);
  anna.LocalPlayer().SetCustomProperties({{"JoinedFirstTime", true}});
  anna.Room().SetOpen(false);
  Frames(10);
  ben.diary->Take();
  std::shared_ptr<ANetworkGameRoom> before = anna->GameManager()->CurrentRoom();

  rooms->LoseConnection("anna");
  Frames(1);
  EXPECT_EQ(anna.diary->Take(), (Lines{"shutdown Exception"}));
  EXPECT_EQ(anna->GameManager()->CurrentRoom(), nullptr);
  Frames(10);
  EXPECT_EQ(ben.diary->Take(), (Lines{"away 1, master 1", "master 2", "host changed"}));

  // The same device can return in a new life of the app. Players can always return to their own rooms, even if these are closed or full.
  RoomDevice again("anna");
  Connect(again);
  EXPECT_TRUE(Await(again->RejoinRoom("room")));
  EXPECT_EQ(again.LocalPlayer().ActorNumber(), 1);
  EXPECT_EQ(again.LocalPlayer().known.Get("JoinedFirstTime"), Scalar(true));
  Frames(10);
  EXPECT_EQ(ben.diary->Take(), (Lines{"entered 1"}));
  for (RoomDevice* device : {&again, &ben}) {
    EXPECT_TRUE(device->Player(1).HasRejoined());
    EXPECT_FALSE(device->Player(1).IsInactive());
    EXPECT_FALSE(device->Player(2).HasRejoined());
    EXPECT_EQ(device->Room().MasterClientId(), 2);
  }
  EXPECT_FALSE(before->SetCustomProperties({{"GameRound", 1}}));

  // When all players are away, the room waits, and the first one who returns is its master. A room that accepts new players doesn't wait
  // longer than it asks for.
  again.Room().SetOpen(true);
  EXPECT_TRUE(Await(again->LeaveRoom(true)));
  EXPECT_TRUE(Await(ben->LeaveRoom(true)));
  Seconds(50);
  EXPECT_TRUE(Await(again->RejoinRoom("room")));
  EXPECT_TRUE(again.Room().IsLocalPlayerMaster());
  EXPECT_TRUE(Await(again->LeaveRoom(true)));
  Seconds(61);
  EXPECT_FALSE(Await(again->RejoinRoom("room")));
  EXPECT_TRUE(again.diary->Has("failed GameDoesNotExist"));
}

TEST_F(RoomsTest, SeatsOfLostPlayersAreKeptAsLongAsAsked) {
  RoomDevice anna("anna"), ben("ben"), cleo("cleo");
  NetworkGameArgs args = Online("room");
  args.PlayerTtl = 5000;
  Gather({&anna, &ben, &cleo}, args);
  EXPECT_TRUE(Await(cleo->LeaveRoom(true)));
  Seconds(4);
  EXPECT_EQ(ben.diary->Take(), (Lines{"away 3, master 1"}));
  Seconds(2);
  EXPECT_EQ(ben.diary->Take(), (Lines{"left 3, master 1"}));

  EXPECT_FALSE(Await(cleo->RejoinRoom("room")));
  EXPECT_TRUE(cleo.diary->Has("failed RejoinerNotFound"));
  EXPECT_TRUE(Await(cleo->JoinRoom(args)));
  EXPECT_EQ(cleo.LocalPlayer().ActorNumber(), 4);
}

TEST_F(RoomsTest, SavedRoomsGoOnInAnotherServiceAndDamagedOnesAreLeftOut) {
  RoomDevice anna("anna"), ben("ben");
  NetworkGameArgs args = Online("room");
  args.EmptyRoomTtl = 60'000;
  Gather({&anna, &ben}, args);
  anna.Room().Write("GameRound", 7);
  Frames(10);
  const std::string saved = rooms->Core().Save();

  rooms = LocalRooms::Start({"eu"});
  rooms->Core().Restore(saved);
  SetUp();
  RoomDevice again("ben");
  Connect(again);
  ASSERT_TRUE(Await(again->RejoinRoom("room")));
  EXPECT_EQ(again.LocalPlayer().ActorNumber(), 2);
  EXPECT_TRUE(again.Player(1).IsInactive());
  EXPECT_EQ(again.Room().known.Get("GameRound"), Scalar(7));

  // After an update, a game can continue a match if it can still play by the others' version. A match for one player always continues.
  struct Update {
    bool isForOnePlayer;
    const char *version, *oldestVersion, *outcome;
  };
  for (const Update& one : {Update{false, "2", "2", "failed RoomOfOlderVersion"}, Update{false, "10", "1", "start"},
                            Update{false, "0", "0", "failed RoomOfNewerVersion"}, Update{true, "2", "2", "start"}}) {
    rooms = LocalRooms::Start({"eu"});
    rooms->Core().isForOnePlayer = one.isForOnePlayer;
    rooms->Core().Restore(saved);
    SetUp();
    TestSettings settings;
    settings.AppVersion = one.version;
    settings.OldestVersion = one.oldestVersion;
    RoomDevice updated("ben", settings);
    Connect(updated);
    (void)Await(updated->RejoinRoom("room"));
    EXPECT_EQ(updated.diary->lines.back(), one.outcome) << one.version;
  }

  const auto restore = [&](const std::string& bytes) {
    RoomsCore core({"eu"}, [](auto, auto&) {});
    core.Restore(bytes);
    core.Update(61'000'000);  // all players are still known
    return core.RoomCount();
  };
  EXPECT_EQ(restore(saved), 0U);
  for (size_t i = 0; i < saved.size(); i++) {
    restore(saved.substr(0, i));
    for (const char damage : {'\0', '\1', '\xFF'}) restore(std::string(saved).replace(i, 1, 1, damage));
  }
}

}  // namespace
}  // namespace ludo
