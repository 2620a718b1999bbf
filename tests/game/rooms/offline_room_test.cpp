/*
 * Takes a device through offline rooms, alone and in between online ones. Entering, leaving and
 * events take effect in the next frame, so the first test checks the diary both before and after
 * Frames. The diary puts room callbacks and the continuation of CreateThenPrepare into one list,
 * which makes their order testable, and Take empties it.
 */
#include "rooms_fixture.h"

namespace ludo {
namespace {

// Writes into the diary when the awaited creation is done. The parameters are values because the
// coroutine goes on after RunWithoutAwait has returned, when references to the caller's
// temporaries would be gone.
Task<> CreateThenPrepare(Ref<NetworkGameRunner> runner, NetworkGameArgs args, std::shared_ptr<Diary> diary) {
  Task<bool> creating = runner->CreateRoom(args);
  bool isCreated = co_await creating;
  (*diary)(isCreated ? "prepare" : "not created");
}

class OfflineRoomTest : public RoomsTest {
 protected:
  // A creation only succeeds here with both flags set. The second test switches SuppressRoomEvents
  // off alone.
  static NetworkGameArgs Offline() {
    NetworkGameArgs args;
    args.RoomName = "offline_room";
    args.PlayersCount = 2;
    args.PlayerTtl = -1;
    args.IsOffline = args.SuppressRoomEvents = true;
    return args;
  }
};

TEST_F(OfflineRoomTest, LivesItsWholeLifeInTheOrderThatMatchesNeed) {
  TestSettings settings;
  NetworkGameService* service = NetworkGameService::Instance();
  EXPECT_FALSE(service->IsInitialized());
  EXPECT_FALSE(service->NetworkGameRunner().InRoom());
  service->Initialize("anna", settings);
  EXPECT_TRUE(service->IsInitialized());
  RoomDevice device(service->NetworkGameRunner(), settings);

  CreateThenPrepare(device.runner, Offline(), device.diary).RunWithoutAwait();
  EXPECT_EQ(device.diary->Take(), Lines());
  Frames(1);
  // The awaiting code runs after the entry but before the session start, so what it prepares is
  // ready for the start listeners.
  EXPECT_EQ(device.diary->Take(), (Lines{"entered 1", "prepare", "start"}));
  EXPECT_TRUE(device->InRoom());
  EXPECT_EQ(device.Room().Players().size(), 1);
  EXPECT_TRUE(device.Room().IsLocalPlayerMaster());
  EXPECT_FALSE(device.Room().PlayerLeftTheGame(1));
  EXPECT_TRUE(device.Room().PlayerLeftTheGame(2));
  EXPECT_FALSE(device.Room().ChangeMasterClientIfAvailble());
  PropertyTable reserved = {{RoomProperty::CleanupCacheOnLeave, true},
                            {RoomProperty::EmptyRoomTtl, 0},
                            {RoomProperty::IsOpen, true},
                            {RoomProperty::IsVisible, true},
                            {RoomProperty::MasterClientId, 1},
                            {RoomProperty::MaxPlayers, 2},
                            {RoomProperty::PlayerTtl, -1},
                            {RoomProperty::NamesForLobby, ""}};
  EXPECT_EQ(device.Room().known, reserved);

  // Events come back even without a network.
  device.Room().RaiseEvent({7, "{}"});
  EXPECT_EQ(device.diary->Take(), Lines());
  Frames(1);
  EXPECT_EQ(device.diary->Take(), (Lines{"event 7 of 1 {}"}));

  // Holds on to the room beyond the leaving, so that the refused write below can be tested.
  std::shared_ptr<ANetworkGameRoom> room = device->GameManager()->CurrentRoom();
  Task<bool> leaving = device->LeaveRoom(false);
  EXPECT_TRUE(device->InRoom());
  Frames(1);
  EXPECT_TRUE(leaving.Result());
  EXPECT_EQ(device.diary->Take(), (Lines{"left -1", "end"}));
  EXPECT_FALSE(device->InRoom());
  EXPECT_FALSE(room->SetCustomProperties({{"GameRound", 1}}));

  // When the second room of a run is created, the client is still in the first one.
  CreateThenPrepare(device.runner, Offline(), device.diary).RunWithoutAwait();
  Frames(1);
  // The 8 are the reserved properties listed above, reported before the new entry.
  EXPECT_EQ(device.diary->Take(), (Lines{"8 changed", "entered 1", "prepare", "start"}));
}

TEST_F(OfflineRoomTest, SaysNothingWithoutSuppressedEvents) {
  RoomDevice device("anna");
  NetworkGameArgs args = Offline();
  args.SuppressRoomEvents = false;
  Task<bool> creating = device->CreateRoom(args);
  Seconds(59);
  EXPECT_TRUE(device->InRoom());
  EXPECT_FALSE(creating.IsCompleted());
  // At 59 seconds the task is still open, and within two more it gives false, although the device
  // had entered the room.
  EXPECT_FALSE(Await(creating, 2));
  EXPECT_EQ(device.diary->Take(), Lines());
}

TEST_F(OfflineRoomTest, IsNeitherDisturbedByTheNetworkNorInItsWay) {
  RoomDevice device("anna");
  Connect(device);
  ASSERT_TRUE(Await(device->CreateRoom(Offline())));
  EXPECT_FALSE(device->ConnectedToMaster());
  rooms->LoseConnection("anna");
  Seconds(15);
  EXPECT_TRUE(device->InRoom());
  EXPECT_EQ(device.diary->Take(), (Lines{"entered 1", "start"}));
  ASSERT_TRUE(Await(device->LeaveRoom(false)));

  // Goes online again, from the state in which the offline room has left the client.
  EXPECT_FALSE(Await(device->CreateOrJoinRoom(Online())));
  // Creating the offline room ended the connection to the master, so an online room can only be
  // entered after a new one.
  Connect(device);
  ASSERT_TRUE(Await(device->CreateOrJoinRoom(Online())));
  EXPECT_FALSE(device.Room().IsOffline());
  ASSERT_TRUE(Await(device->LeaveRoom(false)));
  EXPECT_EQ(rooms->Core().RoomCount(), 0);
}

}  // namespace
}  // namespace ludo
