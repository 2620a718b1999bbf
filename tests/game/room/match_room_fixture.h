/*
 * Takes a room through its set-up and records what it reports as short texts, which tests compare
 * with the expected order. TestMatch passes itself to the room as owner, local state and listener,
 * and its callbacks request the next stage: the room leads to the local seat, the seat to the
 * board, the board to the countdown. The test class puts a runner and a match on one scene object
 * for each user and connects the runner's session start to Begin. So entering or creating a room
 * is enough to set everything going.
 */
#pragma once

#include "data/enums/game_types.h"
#include "data/enums/match.h"
#include "data/enums/tiles.h"
#include "data/game_data.h"
#include "data/records/match_start.h"
#include "data/records/player_data.h"
#include "engine/room/ludo_network_game_manager.h"
#include "engine/room/ludo_network_game_settings.h"
#include "game/rooms/rooms_fixture.h"

namespace ludo {

// A match controller without board and seats. It takes its room through the set-up as the real one does, gives seats to players and bots
// when it is the master, and records the room's events.
class TestMatch : public Component, public IOwnerProvider, public IRoomLocalState, public IRoomEventListener {
 public:
  // This cast and the one in LocalPlayer are unchecked and rely on the runner using the Ludo
  // types. Room() can be used only once the manager has a room.
  LudoNetworkGameManager& Manager() const { return static_cast<LudoNetworkGameManager&>(*runner->GameManager()); }
  LudoNetworkGameRoom& Room() const { return *Manager().Room(); }
  LudoNetworkPlayer& LocalPlayer() const { return *std::static_pointer_cast<LudoNetworkPlayer>(Manager().PlayerManager().LocalPlayer()); }
  void Begin() {
    // The stored table goes in before the set-up, which can then continue that match; for a new
    // match the optional is empty.
    if (Room().IsOffline()) Room().RestoreOfflineRoom(stored);
    Manager().InitializeRoomIfNecessary(*this, *this, *this, 4, prizedPlaceCount, isTutorial, false);
  }
  // The room's events since the last call, without the frequent updates.
  Lines Told() { return std::exchange(told, {}); }

  Ref<NetworkGameRunner> runner;
  std::string userId;
  // Begin hands this and isTutorial to the set-up, so they must be set before the session starts,
  // as in PlayOffline's prepare.
  int prizedPlaceCount = 1;
  bool isTutorial = false;
  std::optional<RoomProperties> stored;  // the table of a match that is to be continued
  Lines told;
  Steps steps;
  std::set<int> finished;  // seats that have brought their tokens home
  std::function<void()> onPropertyUpdated;

  int GetOwnerSlotIndex() override { return Room().GetSlotIndexOfPlayer(LocalPlayer().ActorNumber()); }
  std::shared_ptr<LudoNetworkPlayer> GetOwnerNetworkPlayer() override {
    return std::static_pointer_cast<LudoNetworkPlayer>(Manager().PlayerManager().LocalPlayer());
  }
  std::string GetLocalPlayerUserId() override { return userId; }
  // The profile follows from the index alone despite the name, so bots are the same in each run.
  std::shared_ptr<PlayerData> GenerateRandomBotData(int index) override {
    auto profile = std::make_shared<PlayerData>();
    profile->Init(EPlayerType::AI, "bot " + std::to_string(index), "face", true);
    return profile;
  }
  bool IsLocalPlayerSlotIndexSet() override { return isSeated; }
  bool HasFinished(int slotIndex) override { return finished.contains(slotIndex); }

  void RoomInitialized() override {
    told.push_back("room");
    Manager().InitializeLocalPlayerIfNecessary();
  }
  void LocalPlayerInitialized() override {
    told.push_back("seat " + std::to_string(GetOwnerSlotIndex()));
    // Set before the board is requested, so that IsLocalPlayerSlotIndexSet already answers true
    // during that stage.
    isSeated = true;
    // All sixteen tokens begin in the yard, numbered from 0 to 15 across the slots: token 3 of
    // slot 2 gets 2 * 4 + 3 = 11.
    std::vector<std::shared_ptr<TokenData>> tokens;
    for (int slot = 0; slot < 4; slot++)
      for (int id = 0; id < 4; id++) tokens.push_back(std::make_shared<TokenData>(id, slot, slot * 4 + id, ETokenHolderType::Yard));
    Manager().InitializeBoardIfNecessary(tokens,
                                         {std::make_shared<DynamicTileData>(7, ETokenHolderType::Normal, BoardTileActionType::Rocket, 5)});
  }
  void BoardInitialized() override {
    told.push_back("board");
    Manager().InitializeGameStartCountdownTimerIfNecessary();
  }
  void BoardInitializedWithPredeployedTokens(bool isNew) override { told.push_back(isNew ? "predeployed" : "not predeployed"); }
  void CountdownTimersUpdated(float gameStart, float addBots, float frequency) override {
    told.push_back("countdown " + NumberText(gameStart) + " " + NumberText(addBots) + " " + NumberText(frequency));
  }
  void WaitUntilPlayersConnect() override { told.push_back("wait"); }
  void GameStarted(bool isAlreadyStarted) override { told.push_back(isAlreadyStarted ? "already started" : "started"); }
  void GameFinished(bool isOld) override { told.push_back(isOld ? "already finished" : "finished"); }
  void PlayersStaticsUpdated() override {}
  void PlayersDynamicsUpdated() override {}
  void PlayerIsReadyInRoom(const PlayerIsReadyEventData& player) override {
    told.push_back("ready " + std::to_string(player.ActorNumber));
    // Only the master gives out seats, and only before the start; otherwise the event is just
    // recorded.
    if (!Room().GameStarted() && Room().IsLocalPlayerMaster()) Room().InitializeNewPlayer(player);
  }
  void PlayerLeftTheRoom(int slot) override { told.push_back("left " + std::to_string(slot)); }
  void StartAddingBots(bool instant) override {
    told.push_back(instant ? "bots now" : "bots");
    if (!instant || !Room().IsLocalPlayerMaster()) return;
    // The condition does the work, one bot for each pass. GameStarted() is asked again each time
    // because the match can start as seats fill, and a refused bot ends the loop instead of being
    // tried forever.
    while (!Room().SlotsAreFull() && !Room().GameStarted() && Room().InitializeNewBot("dice", "token", 0, 3, 1, 0)) {
    }
  }
  void TurnHolderChanged() override { told.push_back("turn " + std::to_string(Room().GetTurnHolder()->PlayerSlotIndex)); }
  void NewStepsReceived(const Steps& received) override { steps.insert(steps.end(), received.begin(), received.end()); }
  void RoomPropertyUpdated() override {
    if (onPropertyUpdated) onPropertyUpdated();
  }

 private:
  bool isSeated = false;
};

class MatchRoomTest : public RoomsTest {
 protected:
  void SetUp() override {
    RoomsTest::SetUp();
    PrepareData(EGameType::Multiplayer);
    settings.AppId = "test";
    settings.EmptyRoomLiveTimeInMilliseconds = 300'000;
    settings.BotInitializationTimeBuffer = 1;
    settings.CountdownTimersUpdateFrequency = 1;
  }
  // A player, a city and the start of a match.
  static void PrepareData(EGameType gameType);

  TestMatch& NewMatch(const std::string& userId) {
    SceneObject& object = SceneObject::New(userId);
    auto& runner = object.Add<NetworkGameRunner>();
    runner.Initialize(userId, settings);
    TestMatch& match = object.Add<TestMatch>([&](TestMatch& m) {
      m.runner = runner;
      m.userId = userId;
    });
    // Connected before a room is entered, since Begin runs from this event.
    runner.onSessionStart.Add({&match, &TestMatch::Begin});
    return match;
  }
  // Creates a new match, which enters the room "room" and goes through its set-up. The first match creates the room.
  TestMatch& Enter(const std::string& userId, int maxPlayers) {
    TestMatch& match = NewMatch(userId);
    EXPECT_TRUE(Await(match.runner->ConnectToMaster("eu")));
    const NetworkGameArgs args = Online("room", static_cast<uint8_t>(maxPlayers));
    EXPECT_TRUE(Await(rooms->Core().RoomCount() ? match.runner->JoinRoom(args) : match.runner->CreateRoom(args)));
    match.LocalPlayer().SetFirstJoin();
    Frames(10);
    return match;
  }
  TestMatch& PlayOffline(int maxPlayers, const std::function<void(TestMatch&)>& prepare = {}) {
    TestMatch& match = NewMatch("anna");
    // The match exists but its session has not started. Whatever Begin reads, or must hear the
    // first property update, is set here.
    if (prepare) prepare(match);
    NetworkGameArgs args;
    args.PlayersCount = static_cast<uint8_t>(maxPlayers);
    args.IsOffline = args.SuppressRoomEvents = true;
    EXPECT_TRUE(Await(match.runner->CreateRoom(args)));
    return match;
  }

  LudoNetworkGameSettings settings;
};

}  // namespace ludo
