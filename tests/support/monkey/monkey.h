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

// A simulated player who does everything at random: taps and drags what is on the screen, types, and presses Back, while circumstances
// happen to the device. The monkey has an errand, which changes now and then. It makes some targets more likely, so that matches are
// finished and remote screens reached. If the game hasn't moved on for a while, the monkey stops all nonsense and seriously looks for a way
// on. If there is none within a minute, the run fails.
class Monkey : public Lots {
 public:
  Monkey(Troop& troop, GameStage& device, uint64_t seed);

  const std::string& Name() const { return name; }
  // Prepares the device. Half of the players have hundreds of matches behind them, so that circumstances also meet long careers. The others
  // come from a former phone, have played here for some weeks, or have never played before.
  void Arrive();
  bool IsDue() const;
  // Does one thing, and never runs a frame.
  void Act();
  void Meet(const Circumstance& circumstance);
  // Chooses an errand anew.
  void Hurry() { errandEnds = 0; }
  // Lets the circumstance happen in so many seconds, if the player is still waiting in a room then.
  void MeetSoon(const Circumstance& circumstance, double seconds);
  // The name of the room in which the player waits for the match to begin; empty when there is none.
  const std::string& WaitingRoom() const { return waitingRoom; }
  void Hear(const UserDataModel& record) { auditor.Hear(record); }
  bool HasDied() const;
  bool IsOnline() const { return isOnline; }
  // Whether this device has lost the connection to its last room. The game may not know that yet.
  bool IsRoomSilent() const { return isRoomSilent; }
  // Whether this error line is explained by a fault that was caused on purpose.
  bool Explains(const std::string& line) const;
  // Whether everything up to now has been saved and would survive the app's death.
  bool IsSaved() const;
  // Whether all that the game has sent has arrived.
  bool IsInTouch() const;
  // False shortly after a pause.
  bool HasBeenAwake() const;
  // Whether the game has always reached its backend and its disk since it was started.
  bool IsUndisturbed() const;
  // A match waits for its players a little longer than so many seconds.
  static constexpr double LongestWaitOfMatch = 71 * 3600;
  // Tells the books that the server has lost matches, which then cost nothing.
  void NoteLostRooms() { auditor.books.NoteLostRooms(); }
  void NoteSetBack() { auditor.books.NoteSetBack(); }
  // Whether the player is in a running match on the server.
  bool IsInServedMatch() const { return isInServedMatch; }
  // A player in a match doesn't touch the phone for so many seconds. Afterwards the player must be in the match without a tap, or see how
  // it has ended.
  void AwaitMatch(double seconds);
  // The last circumstance that has happened to this player, for the report.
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

  // --- for code that makes the taps itself, while the monkey only watches ---
  void Watch();
  void Launch();
  // Lets the monkey tap by itself again, or stops that.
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
  // Whether the player is waiting at the Start button until the others are there, too.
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
  bool isGuided = false;  // other code makes the taps
  bool isOnline = true, isDiskFull = false, hasWaited = false, hasTouched = false, watchesAd = false;
  double offlineUntil = -1e9, diskFullUntil = -1e9;
  double pausedAt = 0, cameBackAt = -1e9, startedAt = 0, touchedAt = 0, touchedElsewhereAt = -1e9;
  Vec2 touched, touchedBefore;
  std::string waitingRoom;
  std::weak_ptr<LudoNetworkGameRoom> silentRoom;
  bool isRoomSilent = false;
  int companions = 0;      // other people in the player's room
  std::string userId;      // as last seen in the lobby
  std::string provider;    // of the player's account
  std::string formerName;  // the name of the account there
  int stepsToSignIn = 0;   // steps that the player takes to log in before giving up
  const Errand* errand = nullptr;
  std::deque<Vec2> dragWay;                          // the rest of the present drag
  std::map<std::string, int> touches, earnestTries;  // by target: in all, and since the game last moved on

  double ledOnAt = 0;
  std::string place;
  std::set<std::string> placesSinceHome;
  size_t table = 0;                                        // a fingerprint of the running match
  bool isInRunningMatch = false, isInServedMatch = false;  // in any match, and in one on the server
  double seenServedMatchAt = -1e18;                        // in seconds of UTC
  double backInMatchAt = 0;                                // when the player must be back in the match without a tap; 0: not expected
};

}  // namespace ludo
