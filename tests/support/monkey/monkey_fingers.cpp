/*
 * Turns one look at the screen into input for a simulated player. An errand raises the weight of
 * targets that match its words, and some errands also have a fixed way that is followed tap by
 * tap. What is chosen reaches the game as presses, releases, keys or text fed to Input, and dueAt
 * steers when the player acts next. The steps, the mischief and the weights read the errand
 * without a check for null, so ChooseErrand has to run before them.
 */
#include <cmath>
#include <numeric>

#include "accounts/social_handle_manager.h"
#include "core/ui/dialog_manager.h"
#include "platform/device/input.h"
#include "platform/device/screen.h"
#include "platform/ui/input_field.h"
#include "platform/ui/tap_search.h"
#include "platform/ui/toggle.h"
#include "support/account_steps.h"
#include "support/monkey/monkey.h"
#include "support/monkey/troop.h"

// How a monkey chooses what to do next, and touches the screen.

namespace ludo {

// Targets whose names hold one of the words are preferred.
struct Monkey::Errand {
  std::string_view name;
  // From 1 to 5. ChooseErrand drops a drawn errand if a number between 1 and 5 exceeds this, so 5
  // is kept at once, and 0 would never be taken.
  int frequency;
  // An empty list marks aimless roaming, and several methods test for just that.
  Words words;
};

namespace {

// Words in the names of targets: those that lead on in a match and its dialogs, those that lead back to the lobby, and those that end a
// match or lose a player.
const Words WaysOn = {Target::Token, Target::Hand, "/Tray",    "/Choice",   "/Continue",   "/PlayAgain",
                      "/Accept",     "Tutorial",   "TakeOver", "/JoinRace", "/AdElements", "/CollectAdReward"};
// "Close" also fits "/CloseAd", and "Cancel" fits an entry of WaysOut. AppealOf therefore deals
// with those cases before it comes to this list.
const Words WaysBack = {"Close", "/Leave", "/Ok", "/HomeTab", "Cancel", "/Select", "/Button", "/Back"};
const Words WaysOut = {"/Exit", "InfoDialog/Buttons/Cancel"};

}  // namespace

const std::vector<Monkey::Errand>& Monkey::Errands() {
  // The player keeps a pointer to an element, so the list must not change once it is built.
  static const std::vector<Errand> all = {
      {"play", 5, {"/Play", "/Start", "/Join", "/Claim", "/Ok"}},
      {"meet", 2, {"Safe/Play", "/Start", "/Ok", "/HomeTab"}},
      {"host", 1, {"FriendsAndLocal", "/Create", "/Start", "/Friends"}},
      {"join", 2, {"FriendsAndLocal", "/Join", "/RoomCode", "/Friends"}},
      {"rules", 1, {"/Sandbox", "SettingsView"}},
      {"shop", 2, {"ShopTab", "ShopView", "Preview", "StoreSheet", "Gift"}},
      {"log in", 1, {"/Settings", "/LogIn", "LoginSheet", "ProfileConflictDialog", "/Ok"}},
      {"friends", 2, {"Items/FriendsTab", "SocialFriendsView/Tabs", "/Collect", "/Claim", "/Send", "/Confirm", "/Invite"}},
      {"race", 1, {"/Race", "LeaderBoard"}},
      {"collect", 1, {"Collection"}},
      {"roam", 3, {}},
  };
  return all;
}

// The errand for which the players of this troop play together.
std::string_view Monkey::ErrandOfTeam() const {
  const bool isFirst = std::stoull(name) % Troop::Size == 0, isEven = std::stoull(name) % 2 == 0;
  // Until a room is open, the joiners get an empty name, which equals no errand, and so they do as
  // they like.
  if (troop.Has("friends")) return isFirst ? "host" : troop.IsRoomOpen() ? "join" : "";
  if (troop.Has("custom")) return isEven ? "rules" : "meet";
  // A player who plays alone tries both kinds in turn.
  if (troop.Has("home")) return static_cast<int>(troop.Now() / 300) % 2 == 0 ? "meet" : "rules";
  return troop.Seeks() ? "meet" : "";
}

void Monkey::ChooseErrand(const Sight& sight) {
  // In a scene whose name begins with "Ludo", an errand whose time is up is replaced in only one
  // look out of a hundred. A roaming player is not held back like this.
  const bool isOnlyPassing = errand && sight.place.starts_with("Ludo") && !errand->words.empty();
  // While hasWaited is set, the errand stays, so that a player who waits at the start button still
  // wants the same when the wait is over. Leaving those two screens cancels that.
  if (!sight.place.ends_with("SelectModeView") && !sight.place.ends_with("SettingsView")) hasWaited = false;
  if (errand && (hasWaited || troop.Now() < errandEnds || (isOnlyPassing && Happens(0.99)))) return;
  do errand = &Errands()[chance() % Errands().size()];
  while (Between(1, 5) > errand->frequency);
  // The name must be in the list of errands, because the result of the search is dereferenced
  // without a check.
  const std::string_view common = ErrandOfTeam();
  if (!common.empty() && Happens(0.8)) errand = &*std::ranges::find(Errands(), common, &Errand::name);
  errandEnds = troop.Now() + Between(15, 60);
  troop.Trace(name, "wants to " + std::string(errand->name));
}

// Takes a step on the shortest way to the troop's common errand. From there on, the monkey taps at random again.
bool Monkey::StepTowardsTeam(const Sight& sight) {
  // Returns false without a tap in one look out of five, even if a step is possible. False means
  // that no tap was made.
  if (IsEarnest() || !GameStage::IsInLobby() || errand->name != ErrandOfTeam() || Happens(0.2)) return false;
  // Tries only the first target with this ending. If that one is covered, the answer is false, and
  // the caller's chain of alternatives goes on.
  const auto tap = [&](std::string_view name) {
    const auto target = std::ranges::find_if(sight.targets, [&](const Target& one) { return one.name.ends_with(name); });
    const auto point = target == sight.targets.end() ? std::nullopt : target->Reach();
    if (point) Tap(*point, target->name);
    return point.has_value();
  };
  const auto isSeen = [&](std::string_view name) { return sight.screens.contains(std::string(name)); };
  // A toggle that is already on gives false, too, so that the next choice gets its turn. Once all
  // choices are made, the whole step gives false.
  const auto choose = [&](std::string_view name) {
    const auto target = std::ranges::find_if(sight.targets, [&](const Target& one) { return one.name.ends_with(name); });
    const Toggle* toggle = target == sight.targets.end() ? nullptr : target->object->Get<Toggle>();
    return toggle && !toggle->IsOn() && tap(name);
  };
  // Makes one tap at most: the door if it can be reached, otherwise something that closes a screen
  // or leads back to where the door is.
  const auto goTo = [&](std::string_view door) { return tap(door) || tap("/Close") || tap("/HomeTab") || tap("/Ok"); };
  if (errand->name == "rules") {
    if (!isSeen("SettingsView")) return goTo("Shown/Sandbox");
    return choose(troop.Has("home") ? "/Local/Check" : "/Multiplayer/Check") || choose("/Player 2/Check");
  }
  if (errand->name != "host" && errand->name != "join") return false;
  if (!isSeen("LocalMultiplayerView")) return goTo("/FriendsAndLocal");
  const auto code = std::ranges::find_if(sight.targets, [](const Target& one) { return one.name.ends_with("/RoomCode"); });
  if (code == sight.targets.end()) return tap("/Friends");
  if (errand->name == "host") return tap("Entry/Start");
  // A tap on the field only begins the editing. TypeSomething then enters the code, and a later
  // call finds the right text and taps Join.
  return code->object->Get<InputField>()->Text() == troop.roomCode ? tap("/Join") : tap("/RoomCode");
}

// Takes the last possible step on the way from a new player's lobby to their account.
bool Monkey::StepTowardsSigningIn(const Sight& sight) {
  if (stepsToSignIn == 0 || IsEarnest() || !GameStage::IsInLobby()) return false;
  const ESocialType type = provider == "Facebook" ? ESocialType::FACEBOOK_SIGNIN : ESocialType::GOOGLE_SIGNIN;
  if (SocialHandleManager::IsSocialSynced(type)) {
    stepsToSignIn = 0;
    return false;
  }
  // Ordered from the end of the way to its beginning. If both "Control/LogIn" and
  // "TopBar/Settings" are visible, the former is tapped, because it is further along.
  const std::string way[] = {"InfoDialog/Buttons/Ok",
                             "ProfileConflictDialog/Panel/Confirm",
                             "/Remote",
                             "/SignIn",
                             "/Phrase",
                             "NameRow/Name",
                             "LoginFBConfirmPopup/Panel/LogIn",
                             "Control/LogIn",
                             "LoginResult/Ok",
                             "TopBar/Settings",
                             "/Close"};
  // Also true for what must not be tapped yet or at all: "/SignIn" while a field beside it holds a
  // wrong text, and the login button of another provider.
  const auto isDone = [&](const Target& target) {
    if (const auto* field = target.object->Get<InputField>()) return field->Text() == RightTextFor(*field);
    if (target.name.ends_with("/SignIn"))
      return std::ranges::any_of(target.object->Parent()->GetAllInChildren<InputField>(),
                                 [&](const InputField* field) { return field->Text() != RightTextFor(*field); });
    return target.name.ends_with("Control/LogIn") && target.object->Parent()->Parent()->Name() != provider;
  };
  for (const std::string& step : way)
    for (const Target& target : sight.targets) {
      const auto point = target.name.ends_with(step) && !isDone(target) ? target.Reach() : std::nullopt;
      if (!point) continue;
      // While the backend is being asked, only the close button is left, and must not be tapped.
      if (step == "/Close" && HasAny(place, {"Login"})) return true;
      // Each tap uses up one step, so a login that leads nowhere ends when the count reaches 0.
      stepsToSignIn--;
      dueAt = troop.Now() + 1;
      Tap(*point, target.name);
      return true;
    }
  return false;
}

// Fields of any other name get the former account's name, so callers must pick the fields for
// which that makes sense.
std::string Monkey::RightTextFor(const InputField& field) const {
  const std::string& kind = field.Object().Name();
  return kind == "RoomCode" ? troop.roomCode : kind == "Phrase" ? account_steps::Phrase : formerName;
}

// Braces are evaluated from left to right, so x is drawn before y, and a seed gives the same point
// with any compiler.
Vec2 Monkey::AnyPoint() { return Screen::Size() * Vec2{static_cast<float>(Share()), static_cast<float>(Share())}; }

bool Monkey::MakeMischief(const Sight& sight) {
  // Some screens want a tap anywhere.
  const double rate = IsEarnest() || !isInRunningMatch ? 0.2 : errand->words.empty() ? 0.15 : 0.03;
  if (!Happens(sight.targets.empty() ? 0.5 : rate)) return false;
  const int lot = Between(0, 9);
  // An earnest player in a match doesn't press Back. The lots 0 and 1 then fall through to the
  // drag.
  if (lot < 2 && !(IsEarnest() && isInRunningMatch)) {
    troop.Trace(name, "presses Back");
    Input::FeedKey(Key::Escape);
  } else if (lot < 3) {
    Drag(AnyPoint(), "anywhere");
  } else {
    const Vec2 point = AnyPoint();
    const SceneObject* hit = TapSearch::At(point);
    // A random point may lie on a shunned target or on one of its children. Then nothing is
    // tapped, but the turn is used up all the same.
    const auto isShunned = [&](const Target& target) {
      return hit && HasAny(target.name, troop.shunned) && (hit == target.object || hit->IsChildOf(*target.object));
    };
    if (std::ranges::none_of(sight.targets, isShunned)) Tap(point, "anywhere");
  }
  return true;
}

void Monkey::TypeSomething() {
  static const std::string oddities[] = {"",      " ",  "Zoë",  "<b>x</color>", "{0}%s\\",
                                         "مرحبا", "😀😀", "';--", "0000000",      std::string(300, 'W')};
  // Some field must be in editing when this is called.
  InputField& field = *InputField::Edited();
  std::string text = oddities[chance() % std::size(oddities)];
  if (Happens(0.8)) {
    if (HasAny(field.Object().Name(), {"RoomCode", "Name", "Phrase"})) text = RightTextFor(field);
    if (field.Object().Name() == "Name" && stepsToSignIn == 0 && Happens(0.5)) text = "Monkey" + name;
    if (field.Object().Name() == "Number" && Happens(0.7)) text = std::to_string(Between(0, Happens(0.8) ? 4 : 60));
    // With everything selected, the new text replaces the old one instead of being added to it.
    field.SelectText(0, field.Text().size());
  } else {
    Input::FeedKey(static_cast<Key>(Between(static_cast<int>(Key::Backspace), static_cast<int>(Key::Paste))));
  }
  troop.Trace(name, "types \"" + text.substr(0, 20) + "\"");
  Input::FeedText(text);
  if (Happens(0.7)) Input::FeedKey(Key::Enter);
}

// A weight relative to the other targets; 0 rules a target out. The order of the tests matters, as
// the first that fits decides. In earnest, a promising target falls from 100 to 25 after one vain
// try and to 1 after nine, level with an untried target of no promise.
double Monkey::AppealOf(const Target& target) const {
  if (HasAny(target.name, troop.shunned)) return 0;
  const auto timesIn = [&](const std::map<std::string, int>& counts) { return counts.contains(target.name) ? counts.at(target.name) : 0; };
  // In a troop of friends, players often leave a match and come back, so they also confirm that they want to leave.
  const double wishToLeave = troop.Has("friends") ? (target.name.ends_with("Cancel") ? 60 : 1) : errand->words.empty() ? 0.3 : 0.02;
  // Must come before the lists of ways, because "InfoDialog/Buttons/Cancel" would also pass as a
  // way back.
  if (isInRunningMatch && HasAny(target.name, WaysOut)) return IsEarnest() ? 0 : wishToLeave;
  // Targets that have been tried in vain become less likely, however promising their names are.
  if (IsEarnest()) return (HasAny(target.name, WaysOn) || HasAny(target.name, WaysBack) ? 100 : 1) / std::pow(1 + timesIn(earnestTries), 2);
  if (watchesAd && target.name.ends_with("/CloseAd")) return 0;
  if (!waitingRoom.empty() && companions < 2 && target.name == "RoomCodeDialog/Panel/Start") return 0;
  // The players only meet if all of them search with the same choices.
  if (troop.Seeks() && target.name.starts_with("SelectModeView") && !HasAny(target.name, {"/Start", "Stakes", "/Close"})) return 0;
  if (HasAny(target.name, WaysOn)) return 100;
  // 5 for a target never touched, 3 after one touch, then falling towards 1. For words of the
  // errand this makes 150, 90 and so on down to 30.
  const double novelty = 1 + 4.0 / (1 + timesIn(touches));
  if (HasAny(target.name, errand->words)) return 30 * novelty;
  return HasAny(target.name, WaysBack) && !errand->words.empty() ? (waitingRoom.empty() ? 10 : 0.5) : novelty;
}

// Draws a target in proportion to its appeal. One that can't be reached is struck out and the draw
// repeated, until something is touched, the player idles, or no appeal is left.
void Monkey::TouchSomething(const Sight& sight) {
  std::vector<double> appeals;
  for (const Target& target : sight.targets) appeals.push_back(AppealOf(target));
  // In a match people mostly wait for their turn.
  const bool isPatient = !waitingRoom.empty() || (isInRunningMatch && !DialogManager::Instance()->IsAnyDialogOpen());
  // Acts as one more target that does nothing. If the appeals add up to 40, the player idles in 60
  // of 100 cases.
  const double idleness = isPatient && !IsEarnest() && !errand->words.empty() ? 60 : 0;
  for (double sum; (sum = std::accumulate(appeals.begin(), appeals.end(), 0.0)) > 0;) {
    // With appeals of 100, 30 and 5 and a lot of 110, the first leaves 10 and the second makes it
    // negative, so the second target is taken. What exceeds all appeals falls to idleness.
    double lot = Share() * (sum + idleness);
    size_t i = 0;
    while (i < appeals.size() && (lot -= appeals[i]) >= 0) i++;
    if (i == appeals.size()) return;
    const Target& target = sight.targets[i];
    const std::optional<Vec2> point = target.Reach();
    appeals[i] = 0;
    if (!point) continue;
    if (troop.Seeks() && (target.name == "SelectModeView/Entry/Start" || target.name == "SettingsView/Entry/Play") && WaitsForCompany())
      return;
    touches[target.name]++;
    constexpr double bounce = 0.1;  // a touch so soon after the last one is no try: the screen still shows what that one has closed
    if (troop.Now() > touchedAt + bounce) earnestTries[target.name]++;
    return target.isDraggable ? Drag(*point, target.name) : Tap(*point, target.name);
  }
}

// Called twice for one start. The first call puts the player in the queue and returns true; the
// second, when the player is due again, returns false and so lets the tap happen. Without company
// that is after 120 seconds.
bool Monkey::WaitsForCompany() {
  constexpr double patience = 120;
  if (std::exchange(hasWaited, false)) {
    std::erase(troop.waiting, this);
    return false;
  }
  ledOnAt = dueAt = troop.Now() + patience;
  troop.waiting.push_back(this);
  // The player has joined the queue before this count and is released with the others, each at a
  // moment of their own within 5 seconds.
  if (troop.waiting.size() >= (troop.Has("crowd") ? 3 : 2))
    for (Monkey* one : std::exchange(troop.waiting, {})) one->dueAt = troop.Now() + 5 * Share();
  return hasWaited = true;
}

void Monkey::Tap(Vec2 point, const std::string& what) {
  troop.Trace(name, "taps " + what + " at " + std::to_string(std::lround(point.x)) + "," + std::to_string(std::lround(point.y)));
  hasTouched = true;
  touched = point;
  Input::FeedPress(point);
  Input::FeedRelease(point);
}

// Only presses here. The way is queued in dragWay, to be followed afterwards; with four steps its
// points lie at 25, 50, 75 and 100 percent.
void Monkey::Drag(Vec2 from, const std::string& what) {
  troop.Trace(name, "drags " + what);
  hasTouched = true;
  touched = from;
  Input::FeedPress(from);
  const Vec2 to = AnyPoint();
  for (int step = 1, steps = Between(2, 6); step <= steps; step++)
    dragWay.push_back(from + (to - from) * (static_cast<float>(step) / static_cast<float>(steps)));
  // Due at once, so that the drag goes on without a pause.
  dueAt = troop.Now();
}

}  // namespace ludo
