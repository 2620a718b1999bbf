#pragma once

#include <deque>
#include <random>

#include "support/monkey/auditor.h"
#include "support/monkey/sight.h"

namespace ludo {

class GameStage;
class InputField;
struct LeaderBoardDataModel;

// One player who does everything: taps and drags what is on the screen, types, presses Back, puts the phone away, loses the network and
// has the app killed. An errand that changes now and then makes some targets likelier, so that matches get finished and far screens
// reached. When nothing has led on for a while it stops the mischief and tries in earnest, and fails after a minute of that.
class Monkey {
 public:
  Monkey(Troop& troop, uint64_t seed);

  const std::string& Name() const { return name; }
  // Sets the device up. Everybody begins with a first launch; some have an account from a former phone to sign in to.
  void Arrive(GameStage& device);
  bool IsDue() const;
  // Does one thing, and never runs a frame.
  void Act(GameStage& device);
  void Pause(GameStage& device, double seconds);
  // Whether a fault that was brought about accounts for this error line.
  bool Explains(const std::string& line) const;

 private:
  struct Errand;
  enum class State { Off, Paused, Playing };

  void BeginLife(GameStage& device);
  void HadFormerPhone();
  std::shared_ptr<LeaderBoardDataModel> RaceOfThisWeek();
  void NoteWhatIsShown(const Sight& sight);
  void WatchProgress(const Sight& sight);
  bool IsEarnest() const;
  bool HasMishap(GameStage& device);
  void SetOnline(GameStage& device, bool isOnline);
  double TimeOfNews() const;
  void ChooseErrand(const Sight& sight);
  bool StepTowardsSigningIn(const Sight& sight);
  std::string RightTextFor(const InputField& field) const;
  bool MakeMischief(const Sight& sight);
  void TypeSomething();
  void TouchSomething(const Sight& sight);
  double AppealOf(const Target& target) const;
  // At the Start button, until another one is there too.
  bool WaitsForCompany();
  void Tap(Vec2 point, const std::string& what);
  void Drag(Vec2 from, const std::string& what);

  double Share() { return static_cast<double>(chance() >> 11) / (1ULL << 53); }
  bool Happens(double probability) { return Share() < probability; }
  int Between(int least, int most) { return least + static_cast<int>(chance() % static_cast<uint64_t>(most - least + 1)); }
  Vec2 AnyPoint();

  Troop& troop;
  std::string name;
  std::mt19937_64 chance;
  Auditor auditor;

  State state = State::Off;
  double dueAt = 0, nextMishap = 0, mishapInterval = 0, errandEnds = 0;
  bool isOnline = true, hasWaited = false, watchesAd = false;
  double offlineUntil = -1e9;
  double pausedAt = 0, cameBackAt = -1e9;
  std::string userId;     // as last seen in the lobby
  std::string provider;   // of their account
  int stepsToSignIn = 0;  // that they will take before they give up
  const Errand* errand = nullptr;
  std::deque<Vec2> dragWay;                          // what is left of it
  std::map<std::string, int> touches, earnestTries;  // by target: ever, and since anything led on

  double ledOnAt = 0;
  std::string place;
  std::set<std::string> placesSinceHome;
  size_t table = 0;  // a fingerprint of the running match
  bool isInRunningMatch = false;
};

}  // namespace ludo
