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
  std::string city;                            // that the lobby shows, as "accra"; empty: the last one unlocked
  std::map<std::string, int> items;            // keys and shards, by the collectible's id
  std::vector<std::string> acquired;           // dice and tokens that are the player's, by id
  std::vector<std::string> equipped;           // a die and a token that they play with
  int finishedMatches = 5;                     // past the training matches, and before the first ad
  int gains = 0;                               // of which the journal has the names: "old-0" and so on
  std::shared_ptr<LeaderBoardDataModel> race;  // that they have joined
  bool isTutorialPassed = true;
  bool hasWon = true;
  int secondsToDailyGift = 0;              // online the backend knows better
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

// A device with the whole real game on it, for tests, snaps and benches: as a fixture to derive from, or as a plain variable. It has a data
// folder of its own, which outlives the app's lives, and at first nothing runs on it.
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
  // Starts the game with what the device holds, at first nothing, agrees to the consent form and waits for the lobby or a match.
  void Start();
  // The steps of those two, for tests that do something between them.
  void Prepare(const PreparedPlayer& player);
  void Launch();
  bool WaitForFirstScreen(double limit = 30);

  // --- ending ---
  enum class Ending { Quit, Killed };  // nobody is told of a kill
  // Ends the app and lets so many seconds pass. `Start` or `Launch` comes next.
  void End(Ending ending, double secondsAway = 0);
  // Both end the app and start it again.
  void Restart(double secondsAway = 0);
  void Kill(double secondsAway = 0);

  // --- the surroundings, which last through lives ---
  // The backend and the rooms of all devices, with the faults that a test can give them.
  TestBackend& Backend();
  // Another one from the next launch on, as one with a changed configuration.
  void UseBackend(std::shared_ptr<TestBackend> backend);
  // From the next launch on this device plays as plain `./play` does: alone, in rooms inside the app, which its database keeps. `Backend()`
  // stays its backend, but the rooms there are those of the others.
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
  // The same by an empty battery, which also takes what databases write from now on without asking the disk to keep it.
  void LosePowerBeforeWrite(int number);
  bool HasDied() const;
  // How far this device's date is ahead of that of everybody else, in seconds.
  void SetDateError(double seconds) { dateError = static_cast<int64_t>(seconds * 1e6); }
  // Of all devices; at first 60.
  void SetFramesPerSecond(int rate);
  // Of the game's chance, from the next launch on.
  void SetSeed(uint64_t newSeed) { seed = newSeed; }
  const std::filesystem::path& Folder() const { return folder; }
  // Clears up after a process that has crashed.
  static void RemoveFoldersOf(int process);
  // Called at each launch, before the game starts.
  std::function<void()> onEveryLife;

  // --- short cuts ---
  // Hands a match over as the set-up screens do, and waits for its scene. `TappingPlayer` can play it.
  void StartMatch();
  void StartMatch(const MatchSetup& match);
  // Books a won match and enters the lobby anew, which then has all of it to show.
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

  // Other devices get their frames too.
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

// One more device in the world of a stage: the same clock, backend and rooms. All devices run whenever one of them waits, and `errors`
// holds those of all. It must end before the stage does.
//   OtherDevice ben(game);
//   ben.Do([](GameStage& his) { his.StartInLobby({.name = "Ben"}); });
class OtherDevice {
 public:
  explicit OtherDevice(GameStage& first);
  ~OtherDevice();

  // Singletons, preferences and fingers are this device's while `action` runs.
  void Do(const std::function<void(GameStage& device)>& action);
  // The same for a question without arguments, whose answer it hands back.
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
