/*
 * Builds multiplayer room tests in which all devices live in one process and talk to a local rooms
 * service. RoomsTest points the transport factory at that service and moves time forward frame by
 * frame. Each RoomDevice drives a NetworkGameRunner whose builder creates the test room, manager
 * and players below. The room, the manager and the runner's session events write into the same
 * diary, so a test can compare one ordered list of lines. The usual order is to connect, enter a
 * room, run frames and then take the diary.
 */
#pragma once

#include <gtest/gtest.h>

#include "core/singletons/main_thread_executer.h"
#include "net/rooms/network_game_service.h"
#include "platform/loop/engine.h"
#include "platform/object/scenes.h"
#include "platform/realtime/local_rooms.h"

namespace ludo {

// The smallest possible game on the rooms layer. It records everything that it is told.
struct Diary {
  std::vector<std::string> lines;
  void operator()(std::string line) { lines.push_back(std::move(line)); }
  // Empties the diary as it hands the lines over, so the next call gives only what has happened
  // since.
  std::vector<std::string> Take() { return std::exchange(lines, {}); }
  bool Has(const std::string& line) const { return std::find(lines.begin(), lines.end(), line) != lines.end(); }
};

class TestRoom : public ANetworkGameRoom {
 public:
  TestRoom(std::shared_ptr<Diary> diary, std::string name, const NetworkRoomOptions& options, NetworkGameEventHandler handler, bool offline)
      : ANetworkGameRoom(std::move(name), options, std::move(handler), offline), diary(std::move(diary)) {}
  void InternalCacheProperties(const PropertyTable& changes) override {
    // Merged before the loop, so that an onChange callback already finds the new values in known.
    MergeInto(known, changes);
    for (auto& [key, value] : changes)
      if (!key.IsReserved()) {
        (*diary)("room " + key.Text() + "=" + value.AsText().value_or("none"));
        // Runs once for each changed key that isn't reserved, after its line is in the diary.
        if (onChange) onChange(key.Text());
      }
    // Set after the loop, so a callback that reads it still sees the count from the previous
    // change.
    playersAtLastChange = Players().size();
  }
  // An event with code 7 from actor 2 that carries no data is written as "event 7 of 2 none".
  void HandleEventRecived(int actorNumber, const NetworkEventData& event) override {
    (*diary)("event " + std::to_string(event.CustomCode) + " of " + std::to_string(actorNumber) + " " + event.JsonData.value_or("none"));
  }
  bool Write(const std::string& key, Scalar value) { return SetCustomProperties({{key, std::move(value)}}); }

  std::shared_ptr<Diary> diary;
  // The sum of all changes so far, while the diary shows them one by one.
  PropertyTable known;
  size_t playersAtLastChange = 0;
  std::function<void(const std::string& key)> onChange;
};

class TestPlayer : public ANetworkGamePlayer {
 public:
  using ANetworkGamePlayer::ANetworkGamePlayer;
  void InternalCacheProperties(const PropertyTable& changes) override { MergeInto(known, changes); }
  void HandleEventRecived(const NetworkEventData& event) override { lastEvent = event.CustomCode; }
  // Lets a test send an event as this player, through the handler that was given to the
  // constructor.
  void Raise(const NetworkEventData& event) { onRaiseEvent(ENetworkEventCode::Player, event); }
  PropertyTable known;
  // Stays at -1 until the first event arrives.
  int lastEvent = -1;
};

class TestManager : public ANetworkGameManager {
 public:
  TestManager(std::shared_ptr<Diary> diary, std::shared_ptr<ANetworkPlayerManager> players, RoomProvider room, OpRaiseEvent raise)
      : ANetworkGameManager(std::move(players), std::move(room), std::move(raise)), diary(std::move(diary)) {}
  void OnPlayerEnteredRoom(ANetworkGamePlayer& player) override { Say("entered", player); }
  void OnPlayerLeftRoom(ANetworkGamePlayer& player) override {
    // Without a current room the player counts as gone, and the check also keeps the next call
    // from using a missing room. A player who lost the connection but keeps the seat is "away", as
    // in "away 2, master 1". Without a room the part about the master is left out.
    bool isGone = !CurrentRoom() || CurrentRoom()->PlayerLeftTheGame(player.ActorNumber());
    Say(isGone ? "left" : "away", player, CurrentRoom() ? ", master " + std::to_string(CurrentRoom()->MasterClientId()) : "");
  }
  void OnMasterClientSwitched(ANetworkGamePlayer& player) override { Say("master", player); }
  // Writes only how many properties changed. Their names and values come from the room's own
  // lines.
  void OnRoomPropertiesUpdate(const PropertyTable& changes) override { (*diary)(std::to_string(changes.size()) + " changed"); }

  std::shared_ptr<Diary> diary;

 private:
  void Say(const char* what, const ANetworkGamePlayer& player, const std::string& more = "") {
    (*diary)(std::string(what) + " " + std::to_string(player.ActorNumber()) + more);
  }
};

struct TestGame : INetworkGameBuilder {
  // Created with the game and passed to each manager and room that it makes, which is how their
  // lines end up in one list.
  std::shared_ptr<Diary> diary = std::make_shared<Diary>();
  std::shared_ptr<ANetworkLobbyManager> CreateNetworkLobbyManager() override { return std::make_shared<ANetworkLobbyManager>(); }
  std::shared_ptr<ANetworkGameManager> CreateNetworkGameManager(std::shared_ptr<ANetworkPlayerManager> players,
                                                                ANetworkGameManager::RoomProvider room,
                                                                ANetworkGameManager::OpRaiseEvent raise) override {
    return std::make_shared<TestManager>(diary, players, room, raise);
  }
  std::shared_ptr<ANetworkPlayerManager> CreateNetworkPlayerManager(ANetworkPlayerManager::LocalPlayerProvider local,
                                                                    ANetworkPlayerManager::PlayersProvider players) override {
    return std::make_shared<ANetworkPlayerManager>(local, players);
  }
  std::shared_ptr<ANetworkGameRoom> CreateNetworkGameRoom(const std::string& name, const NetworkRoomOptions& options, bool isOffline,
                                                          NetworkGameEventHandler handler) override {
    return std::make_shared<TestRoom>(diary, name, options, handler, isOffline);
  }
  std::shared_ptr<ANetworkGamePlayer> CreateNetworkGamePlayer(const std::string& name, int number, bool isLocal,
                                                              const PropertyTable& properties, NetworkGameEventHandler handler) override {
    return std::make_shared<TestPlayer>(name, number, isLocal, properties, handler);
  }
};

// Copies of these settings share the game through its pointer, and so the diary too. RoomDevice
// relies on this, because it takes its settings by value.
struct TestSettings : ANetworkGameSettingsAsset {
  std::shared_ptr<TestGame> game = std::make_shared<TestGame>();
  TestSettings() {
    AppId = "test";
    AppVersion = "1";
    Region = "eu";
  }
  std::shared_ptr<INetworkGameBuilder> GetNetworkGameBuilder() const override { return game; }
};

// A device with a runner of its own. One diary contains everything that the device is told.
struct RoomDevice {
  // The default argument makes new settings for each call, so two devices built this way have
  // separate diaries. Listening starts after Initialize, so session events raised during it would
  // not be recorded.
  explicit RoomDevice(const std::string& userId, TestSettings settings = {}) : userId(userId), diary(settings.game->diary) {
    runner = SceneObject::New(userId).Add<NetworkGameRunner>();
    runner->Initialize(userId, settings);
    Listen();
  }
  // Wraps a runner that exists already and leaves userId empty. The settings must be the ones the
  // runner was initialized with, or the room's lines and the session's lines go into different
  // diaries.
  explicit RoomDevice(NetworkGameRunner& runner, const TestSettings& settings) : diary(settings.game->diary), runner(runner) { Listen(); }

  void Listen() {
    // Each listener holds the diary itself and doesn't reach it through the device.
    runner->onSessionStart.Add({this, [diary = diary] { (*diary)("start"); }});
    runner->onSessionEnd.Add({this, [diary = diary] { (*diary)("end"); }});
    runner->onSessionFailed.Add({this, [diary = diary](EFailToJoinReason reason) { (*diary)("failed " + EnumName(reason)); }});
    runner->onSessionShutdown.Add({this, [diary = diary](EDisconnectionReason reason) { (*diary)("shutdown " + EnumName(reason)); }});
    runner->onSessionPause.Add({this, [diary = diary] { (*diary)("pause"); }});
    runner->onSessionRestart.Add({this, [diary = diary](bool isOut) { (*diary)(isOut ? "restart outside" : "restart inside"); }});
    runner->onHostChanged.Add({this, [diary = diary] { (*diary)("host changed"); }});
  }
  // The cast holds because TestGame makes no other kind of room. The device must be in a room,
  // since the pointer is used unchecked.
  TestRoom& Room() const { return static_cast<TestRoom&>(*runner->GameManager()->CurrentRoom()); }
  TestPlayer& Player(int number) const { return static_cast<TestPlayer&>(*runner->GameManager()->PlayerManager().Players().at(number)); }
  TestPlayer& LocalPlayer() const { return static_cast<TestPlayer&>(*runner->GameManager()->PlayerManager().LocalPlayer()); }
  NetworkGameRunner* operator->() const { return &*runner; }

  std::string userId;
  std::shared_ptr<Diary> diary;
  Ref<NetworkGameRunner> runner;
};

using Lines = std::vector<std::string>;

class RoomsTest : public testing::Test {
 protected:
  // The factory has to be in place before a test makes a device connect. It keeps a shared pointer
  // to the service, so the service lives as long as the factory does.
  void SetUp() override {
    *makeRoomsTransport = [rooms = rooms] { return rooms->MakeTransport(); };
    MainThreadExecuter::Instance();
    Frames(1);
  }
  void Frames(int count) {
    while (count-- > 0) engine.RunFrame();
  }
  // The 64 belongs to the clock's step below: 64 frames of 15,625 make 1,000,000, which is counted
  // as one second. Parts of a frame are dropped.
  void Seconds(double seconds) { Frames(static_cast<int>(seconds * 64)); }
  // Runs frames until the operation has ended and gives its result.
  bool Await(const Task<bool>& task, double seconds = 1) {
    // With 0 seconds no frame runs, so the task must have ended already. A task that doesn't end
    // in time fails the test even where the caller expects false.
    for (int i = 0; i < seconds * 64 && !task.IsCompleted(); i++) Frames(1);
    EXPECT_TRUE(task.IsCompleted());
    return task.IsCompleted() && task.Result();
  }
  // A failed ASSERT leaves only this method, not the test that called it. The same goes for
  // Gather.
  void Connect(const RoomDevice& device, const std::string& region = "eu") { ASSERT_TRUE(Await(device->ConnectToMaster(region))); }
  // The name may stay empty for calls that don't ask for a certain room. Tests change the returned
  // copy where they need other values.
  static NetworkGameArgs Online(const std::string& name = "", uint8_t players = 4) {
    NetworkGameArgs args;
    args.RoomName = name;
    args.PlayersCount = players;
    args.PlayerTtl = -1;
    args.MatchmakingParameters = {{"game_mode", "classic"}, {"player_mode", "FourPlayer"}};
    return args;
  }
  // Brings these devices into one room, in their order.
  void Gather(const std::vector<RoomDevice*>& devices, NetworkGameArgs args = Online("room")) {
    // The first device creates the room and the others join it one after another, so their actor
    // numbers are 1, 2 and so on.
    for (RoomDevice* device : devices) {
      Connect(*device);
      ASSERT_TRUE(Await(device == devices[0] ? (*device)->CreateRoom(args) : (*device)->JoinRoom(args)));
    }
    // Gives the news of the last arrival time to reach everyone. The diaries are emptied
    // afterwards, so a test starts with blank ones.
    Frames(10);
    for (RoomDevice* device : devices) device->diary->Take();
  }

  // Must be declared before the engine, which is built from it.
  std::shared_ptr<VirtualClock> clock = std::make_shared<VirtualClock>(15'625);
  // Only these two regions exist, so a test can use another name as an invalid one.
  std::shared_ptr<LocalRooms> rooms = LocalRooms::Start({"eu", "us"});
  Engine engine{clock};
};

}  // namespace ludo
