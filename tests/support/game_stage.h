#pragma once

#include <filesystem>
#include <map>

#include "data/data_manager.h"
#include "platform/base/scalar.h"
#include "platform/loop/app_life.h"
#include "support/probes.h"
#include "support/ui_driver.h"

namespace ludo {

struct ConfigDataModel;
struct LeaderBoardDataModel;
struct MatchSetup;
class TestBackend;

// What an earlier life of the app has left on the device.
struct PreparedPlayer {
  std::string name = "Anna";
  bool hasChosenName = true;
  int level = 1;
  int exp = 0;  // within the level
  int coins = 1000, gems = 20;
  int cities = 1;                              // unlocked, from the first on
  std::string city;                            // shown in the lobby, as "accra"; empty: the last one unlocked
  std::map<std::string, int> items;            // keys and shards, by the collectible's id
  std::vector<std::string> acquired;           // ids of the dice and tokens that the player owns
  std::vector<std::string> equipped;           // ids of the die and the token with which the player plays
  int finishedMatches = 5;                     // past the training matches, and before the first ad
  int gains = 0;                               // the journal lists so many, with the names "old-0" and so on
  std::shared_ptr<LeaderBoardDataModel> race;  // the race that the player has joined
  bool isTutorialPassed = true;
  bool hasWon = true;
  int secondsToDailyGift = 0;              // with a network, the backend's countdown replaces this
  std::map<std::string, Scalar> abValues;  // by remote key; the player takes part in these tests
  bool isOnline = true;
  uint64_t seed = 1;

  // As the cache and the backend keep them.
  std::shared_ptr<UserDataModel> ToModel() const;
};

struct MatchPrize {
  int coins = 0, gems = 0, exp = 0;
  int racePoints = 0;
  std::map<std::string, int> items;  // keys and shards, by id
};

// A device with the whole real game on it, for tests, snaps and benches: as a fixture to derive from, or as a plain variable. At first
// nothing runs on it. A life is one run of the app, from its launch to its end. The device's data folder outlives the app's lives.
//   GameStage game;
//   game.StartInLobby({.level = 5, .coins = 300});
//   game.Tap("Play");
//   game.Kill();
//   EXPECT_EQ(game.User().coins, 200);
// Stand-ins (`Outside<T>::Use`) and preferences can be set before a start; `onEveryLife` does the same for the lives that follow.
class GameStage : public AppTest {
 public:
  explicit GameStage(Vec2 screenSize = {1080, 1920});
  ~GameStage() override;

  // --- starting ---
  // Starts the game as this player and waits until the lobby has settled.
  void StartInLobby(const PreparedPlayer& player = {});
  // Starts the game with the data that the device has, at first none, agrees to the consent form and waits for the lobby or a match.
  void Start();
  // The single steps of these two functions, for tests that do something in between.
  void Prepare(const PreparedPlayer& player);
  void Launch();
  bool WaitForFirstScreen(double limit = 30);

  // --- ending ---
  enum class Ending { Quit, Killed };  // a killed app gets no notice, and can't save anything more
  // Ends the app and lets so many seconds pass. `Start` or `Launch` comes next.
  void End(Ending ending, double secondsAway = 0);
  // Both end the app and start it again.
  void Restart(double secondsAway = 0);
  void Kill(double secondsAway = 0);

  // --- the surroundings, which last through lives ---
  // The backend and the rooms that all devices use. A test can make them fail.
  TestBackend& Backend();
  // Uses another backend from the next launch on, for example one with a changed configuration.
  void UseBackend(std::shared_ptr<TestBackend> backend);
  // From the next launch on, this device plays as plain `./play` does: alone, in rooms inside the app, which are kept in its database. It
  // still uses `Backend()`, but not the rooms there.
  bool hasOwnRooms = false;
  // Takes the network away or brings it back, at once.
  void SetOnline(bool isOnline);
  // The remote configuration of the next start.
  void SetAbValues(const std::map<std::string, Scalar>& values);
  // From now on the disk is full for this device, or has room again.
  void SetDiskFull(bool isFull);
  // The app dies right before its `number`th write from now on (1: the next), also in the middle of a frame: what it does after that
  // reaches neither the disk nor the network. End it with `Kill` once `HasDied` says so.
  void DieBeforeWrite(int number);
  // The same, but the battery is empty. Everything is lost, too, that databases write from now on without asking the disk to keep it.
  void LosePowerBeforeWrite(int number);
  bool HasDied() const;
  // Sets how far this device's date is ahead of the backend's and the other devices' date, in seconds.
  void SetDateError(double seconds) { dateError = static_cast<int64_t>(seconds * 1e6); }
  // The frame rate of all devices, which is 60 at first.
  void SetFramesPerSecond(int rate);
  // The seed of the game's random numbers, from the next launch on.
  void SetSeed(uint64_t newSeed) { seed = newSeed; }
  const std::filesystem::path& Folder() const { return folder; }
  // Deletes the folders of a process that has crashed.
  static void RemoveFoldersOf(int process);
  // Called at each launch, before the game starts.
  std::function<void()> onEveryLife;

  // --- short cuts ---
  // Prepares a match as the set-up screens do, and waits for its scene. `TappingPlayer` can play it.
  void StartMatch();
  void StartMatch(const MatchSetup& match);
  // Credits the prize of a won match and enters the lobby, which then presents everything.
  void ComeBackFromMatch(const MatchPrize& prize);

  // Whether the lobby waits for a tap and no dialog is open.
  static bool IsIdle();
  // Taps the open dialog of the lobby, three times a second, until `stop` holds or the lobby has been idle for two seconds.
  void TapThrough(const std::function<bool()>& stop = [] { return false; });

  static UserProfile& User() { return DataManager::Instance()->Profile(); }
  static ConfigData& Config() { return *DataManager::Instance()->configData; }
  static const ConfigDataModel& PackagedConfig();
  // The player's keys or shards of a collectible.
  static int CountOf(const std::string& itemId);
  static bool IsInLobby();

  // Runs frames on all devices.
  void Frames(int count = 1) override;

 private:
  friend class OtherDevice;
  struct World;
  GameStage(std::shared_ptr<World> world, AppLife* life, Vec2 screenSize);
  void TestBody() override {}

  struct Storage;
  std::shared_ptr<World> world;
  AppLife* life;  // none for the first device
  std::filesystem::path folder;
  std::shared_ptr<Storage> storage;
  bool isOnline = true;
  int64_t dateError = 0;
  uint64_t seed;
};

// One more device for a stage, with the same clock, backend and rooms. Whenever one device waits, all of them run. `errors` contains those
// of all devices. It must end before the stage does.
//   OtherDevice ben(game);
//   ben.Do([](GameStage& his) { his.StartInLobby({.name = "Ben"}); });
class OtherDevice {
 public:
  explicit OtherDevice(GameStage& first);
  ~OtherDevice();

  // Runs `action` on this device, with its singletons, preferences and input.
  void Do(const std::function<void(GameStage& device)>& action);
  // The same for a function that returns something.
  template <class Question>
  auto Ask(Question question) {
    decltype(question()) answer{};
    Do([&](GameStage&) { answer = question(); });
    return answer;
  }

 private:
  AppLife life;
  std::unique_ptr<GameStage> stage;
};

}  // namespace ludo
