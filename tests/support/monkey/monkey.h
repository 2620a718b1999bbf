#pragma once

#include <deque>

#include "support/monkey/auditor.h"
#include "support/monkey/circumstance.h"
#include "support/monkey/lots.h"
#include "support/monkey/sight.h"

namespace ludo {

class InputField;
class LudoNetworkGameRoom;
struct LeaderBoardDataModel;
struct PreparedPlayer;

// One player who does everything: taps and drags what is on the screen, types, and presses Back, while circumstances befall the device. An
// errand that changes now and then makes some targets likelier, so that matches get finished and far screens reached. When nothing has led
// on for a while it stops the mischief and tries in earnest, and fails after a minute of that.
class Monkey : public Lots {
 public:
  Monkey(Troop& troop, GameStage& device, uint64_t seed);

  const std::string& Name() const { return name; }
  // Sets the device up. Half of them have hundreds of matches behind them, so that long careers meet all circumstances too. The others come
  // from a former phone, have played here for some weeks, or never before.
  void Arrive();
  bool IsDue() const;
  // Does one thing, and never runs a frame.
  void Act();
  void Meet(const Circumstance& circumstance);
  // Chooses an errand anew.
  void Hurry() { errandEnds = 0; }
  // Something befalls it in so many seconds, if it can still be found waiting in a room then.
  void MeetSoon(const Circumstance& circumstance, double seconds);
  // In a room whose match has not begun; empty: nowhere.
  const std::string& WaitingRoom() const { return waitingRoom; }
  void Hear(const UserDataModel& record) { auditor.Hear(record); }
  bool HasDied() const;
  bool IsOnline() const { return isOnline; }
  // Whether nothing from the last room has reached this device any more, which the game may not know yet.
  bool IsRoomSilent() const { return isRoomSilent; }
  // Whether a fault that was brought about accounts for this error line.
  bool Explains(const std::string& line) const;
  // Whether what has been done so far outlives a death.
  bool IsSaved() const;
  // Whether all that the game has sent has arrived.
  bool IsInTouch() const;
  // Whether it hasn't just come back from a pause.
  bool HasBeenAwake() const;
  // Whether nothing has come between the game and its backend or disk since it was started.
  bool IsUndisturbed() const;
  // Seconds for which a match waits for its players, or nearly so.
  static constexpr double LongestWaitOfMatch = 71 * 3600;
  // A match that the server has lost costs nothing.
  void NoteLostRooms() { auditor.books.NoteLostRooms(); }
  // In a match of the server's that is running.
  bool IsInServedMatch() const { return isInServedMatch; }
  // A player in a match doesn't touch the phone for so many seconds. Then they must be in the match, or see how it has ended.
  void AwaitMatch(double seconds);
  // What has befallen it last, for the report.
  std::string LastMishap() const;

  // --- for the circumstances ---
  void LookAway(double seconds);
  void Pause(double seconds);
  void End(bool isKilled, double secondsAway);
  void FillDisk(double seconds);
  void LoseNetwork(double seconds);
  void LoseOneLine();
  void ChangeScreen();
  void DrawTests();
  void UpdateApp();

  // --- for code that plays in its place, and leaves it the watching ---
  // Before the first launch.
  void Watch();
  void Launch();
  // Its own fingers are asked again, or rest.
  void LetRoam(bool isFree);
  void FindNetwork();

  Troop& troop;

 private:
  struct Errand;
  enum class State { Off, Paused, Playing };

  void BeginLife();
  void HasPlayedHere(const PreparedPlayer& past);
  void HadFormerPhone(const PreparedPlayer& past);
  PreparedPlayer PastOfWeeks();
  PreparedPlayer PastOfYears();
  std::shared_ptr<LeaderBoardDataModel> RaceOfThisWeek();
  void BeginFrame();
  void NoteRoom();
  void NotePrice();
  void NoteWhatIsShown(const Sight& sight);
  void WatchProgress(const Sight& sight);
  bool IsEarnest() const;
  bool IsNetworkBack() const;
  bool HasDiskRoom() const;
  bool HasMishap();
  void NoteShownPrice();
  void SetOnline(bool isOnline);
  void LoseRooms();
  double TimeOfNews() const;
  static const std::vector<Errand>& Errands();
  std::string_view ErrandOfTeam() const;
  void ChooseErrand(const Sight& sight);
  bool StepTowardsTeam(const Sight& sight);
  bool StepTowardsSigningIn(const Sight& sight);
  std::string RightTextFor(const InputField& field) const;
  bool MakeMischief(const Sight& sight);
  void TypeSomething();
  void TouchSomething(const Sight& sight);
  double AppealOf(const Target& target) const;
  // At the Start button, until others are there too.
  bool WaitsForCompany();
  void Tap(Vec2 point, const std::string& what);
  void Drag(Vec2 from, const std::string& what);
  Vec2 AnyPoint();

  GameStage& device;
  std::string name;
  Auditor auditor;

  State state = State::Off;
  double dueAt = 0, nextMishap = 0, mishapInterval = 0, errandEnds = 0;
  const Circumstance *met = nullptr, *coming = nullptr;
  double metAt = 0, comingAt = 0;
  bool isGuided = false;  // the taps come from elsewhere
  bool isOnline = true, isDiskFull = false, hasWaited = false, hasTouched = false, watchesAd = false;
  double offlineUntil = -1e9, diskFullUntil = -1e9;
  double pausedAt = 0, cameBackAt = -1e9, startedAt = 0, touchedAt = 0, touchedElsewhereAt = -1e9;
  Vec2 touched, touchedBefore;
  std::string waitingRoom;
  std::weak_ptr<LudoNetworkGameRoom> silentRoom;
  bool isRoomSilent = false;
  int companions = 0;      // in it
  std::string userId;      // as last seen in the lobby
  std::string provider;    // of their account
  std::string formerName;  // and what it is called there
  int stepsToSignIn = 0;   // that they will take before they give up
  const Errand* errand = nullptr;
  std::deque<Vec2> dragWay;                          // what is left of it
  std::map<std::string, int> touches, earnestTries;  // by target: ever, and since anything led on

  double ledOnAt = 0;
  std::string place;
  std::set<std::string> placesSinceHome;
  size_t table = 0;                                        // a fingerprint of the running match
  bool isInRunningMatch = false, isInServedMatch = false;  // of any kind, and in a room of the server
  double seenServedMatchAt = -1e18;                        // in seconds of UTC
  double backInMatchAt = 0;                                // 0: nobody expects that
};

}  // namespace ludo
