// Moments of a match. The real game plays them, and the user's seat rolls and moves as soon as it may.

#include <map>
#include <optional>
#include <utility>

#include "core/localisation/localize.h"
#include "core/managers/gameplay_events_manager.h"
#include "core/ui/dialog_manager.h"
#include "core/ui/popup_manager.h"
#include "data/records/user_profile.h"
#include "engine/events/gameplay_events.h"
#include "match/controller/ludo_game_controller.h"
#include "match/seats/ludo_player.h"
#include "match_ui/dice/dice_choose_popup.h"
#include "match_ui/finish/chest_reward_open_dialog.h"
#include "match_ui/finish/game_finish_dialog.h"
#include "match_ui/hud/game_view_controller.h"
#include "platform/loop/time.h"
#include "platform/object/scenes.h"
#include "platform/scene/camera.h"
#include "snap.h"
#include "support/match_setup.h"

namespace ludo {
namespace {

// Designated initialisers have to follow the order of these fields. The seed is fixed by default,
// which makes a match run the same way each time and lets the screens below rely on what happens
// in it.
struct Seating {
  std::string gameMode = "Quick";
  int playersCount = 4;
  uint64_t seed = 7;
  std::string city = "lagos";
  int finishedMatches = 5;  // that the user has finished before this one
};

// Starts a match and plays the user's seat in it. It listens to the game's events and counts
// captures and rolls, and the screens build their conditions from these counts and from the state
// of the match. PlayUntil is where it all meets: it taps for the user until such a condition
// holds.
class Table {
 public:
  // Returns only after StartMatch, so the match's objects can be asked for from then on. The game
  // itself may not have started yet, which is why MayRoll and MovableToken check that first.
  Table(GameStage& app, const Seating& seating) : app(app) {
    app.StartInLobby({.name = "Adaeze", .cities = 10, .city = seating.city, .finishedMatches = seating.finishedMatches});
    app.StartMatch({.gameMode = seating.gameMode, .playersCount = seating.playersCount, .seed = seating.seed});
    // The match may outlive this object.
    GameplayEventsManager::Instance()->SubscribeToEvent([heard = heard](const AGameplayEvent& event) { heard->Hear(event); });
  }

  // The cast isn't checked. It holds because the constructor has started a Ludo match.
  static LudoGameController& Match() { return *static_cast<LudoGameController*>(GameController::Instance()); }
  static LudoPlayer* User() { return Match().OwnerPlayer(); }
  PlayerPanelBase& Panel() const { return *GameViewController::Instance()->PlayerPanels().front(); }
  // The order matters: the panel's button is looked at only once the game has started.
  bool MayRoll() const { return Match().IsGameStarted() && Panel().ownerPlayerDiceContainer->diceRollButton->IsInteractable(); }
  // The token that a finger can move now.
  Token* MovableToken() const {
    // Asks each of the user's tokens whether it would take a tap at its own place, and returns the
    // first that would. So the user plays the first movable token, not the best one. Null means
    // that there is nothing to move.
    if (!Match().IsGameStarted()) return nullptr;
    for (const auto& token : User()->Tokens)
      if (token && token->TokenHolder && token->TokenHolder->TakesTapAt(token->TokenHolder->Object().Position())) return token.Get();
    return nullptr;
  }

  // The popup that asks which die a token shall go by, while it is open.
  static DiceChoosePopup* DiceChoice() {
    // The popup can exist while its grid is hidden, so being found isn't enough. Null covers both
    // cases.
    auto* popup = PopupManager::Instance()->Get<DiceChoosePopup>(0);
    return popup && popup->diceNumbersGrid->Object().IsActive() ? popup : nullptr;
  }

  void Roll() { Panel().ownerPlayerDiceContainer->diceRollButton->Click(); }
  // Unlike Roll, this goes through a real tap: the token's place in the world is turned into a
  // point on the screen. The token needs a holder, which MovableToken has made sure of.
  void Move(Token& token) { app.TapAt(Camera::WorldToScreen(token.TokenHolder->Object().Position())); }

  // Plays until `condition` is true after a frame. Then waits so many seconds without touching anything.
  void PlayUntil(const std::function<bool()>& condition, double seconds = 0, bool isUserPlaying = true) {
    // Runs once a frame. The condition comes first, so a state is noticed before the user's next
    // tap can end it. The user acts only on every 20th frame, and an open choice of dice goes
    // before a roll and a roll before a move, since the turn can't go on until the choice is made.
    // The condition is then tested again, so on those frames it can run twice. A condition that
    // remembers something has to bear that.
    auto play = [&] {
      if (condition()) return true;
      if (!isUserPlaying || ++frames % 20 != 0) return false;
      if (DiceChoosePopup* choice = DiceChoice())
        choice->diceNumbersGrid->Object().GetInChildren<Button>()->Click();
      else if (MayRoll())
        Roll();
      else if (Token* token = MovableToken())
        Move(*token);
      return condition();
    };
    // A match can take long to reach a rare moment, hence the high limit.
    app.WaitUntil(play, 3600, "the moment");
    app.Wait(seconds);
  }

 private:
  struct Heard {
    int captures = 0, rolls = 0, userRolls = 0;
    void Hear(const AGameplayEvent& event) {
      // The cast gives null for other kinds of event, so the comparison adds 1 for a capture and 0
      // for the rest.
      captures += dynamic_cast<const TokenCaptureGameplayEvent*>(&event) != nullptr;
      if (!dynamic_cast<const DiceResultGameplayEvent*>(&event)) return;
      rolls++;
      // The event doesn't say here whose roll it was. The seat whose turn it is at that moment
      // decides.
      userRolls += Match().ActivePlayer() == Match().OwnerPlayer();
    }
  };
  // Shared with the subscription, which holds its own copy of the pointer and can still count
  // after the table is gone. It has to be declared before the references below, because members
  // are initialised in the order of their declaration.
  std::shared_ptr<Heard> heard = std::make_shared<Heard>();

 public:
  // Let the screens read the live counts without being able to change them. They refer into
  // `heard`, so they are valid as long as the table is.
  const int &captures = heard->captures, &rolls = heard->rolls, &userRolls = heard->userRolls;

 private:
  GameStage& app;
  // Goes on from one PlayUntil to the next, so the rhythm of 20 frames doesn't begin anew.
  int frames = 0;
};

template <class T>
bool IsOpen() {
  // Needs no arguments, so it can be passed by its name as a condition, as match_result does.
  return DialogManager::Instance()->Get<T>() != nullptr;
}

const Snap running("match_running", "some time into a match of four; SNAP_SECONDS, SNAP_CITY, SNAP_MODE and SNAP_PLAYERS choose",
                   [](GameStage& app) {
                     // Gives the environment variable if it is set, even to an empty text, and the
                     // second argument otherwise. The numbers are converted by the caller, and
                     // text that isn't a number throws there.
                     auto wish = [](const char* name, const char* otherwise) {
                       return std::string(std::getenv(name) ? std::getenv(name) : otherwise);
                     };
                     Table table(app, {.gameMode = wish("SNAP_MODE", "Quick"),
                                       .playersCount = std::stoi(wish("SNAP_PLAYERS", "4")),
                                       .city = wish("SNAP_CITY", "lagos")});
                     // The condition holds at the start of the game, and the seconds count from
                     // there. During them nobody taps for the user.
                     table.PlayUntil([&] { return table.Match().IsGameStarted(); }, std::stod(wish("SNAP_SECONDS", "10")));
                   });
// The match is always the same. So the printed list tells at which second a strip should begin.
const Snap moment("match_moment", "a match after SNAP_SECONDS; without them it is played on, and its captures and last flights are listed",
                  [](GameStage& app) {
                    Table table(app, {});
                    const char* wish = std::getenv("SNAP_SECONDS");
                    // Compared with Time::Now, not with the time since the match began. The
                    // printed times come from the same clock, so they can be used as SNAP_SECONDS.
                    const double end = wish ? std::stod(wish) : 1500;
                    int captures = 0;
                    bool isLast = false;
                    const auto passed = [&] {
                      // `exchange` stores the new count and gives back the old one, so a line is
                      // printed only when the count has risen. If it goes from 2 to 4 between two
                      // calls, that is still one line.
                      if (table.captures > std::exchange(captures, table.captures)) std::printf("%.1f capture\n", Time::Now());
                      // `isLastFlight` stays true for many frames, but the flight should be listed
                      // once. The exchange is reached only for a token on its last flight, and
                      // from then on it gives true and stops further lines.
                      for (LudoPlayer* seat : table.Match().LudoPlayers())
                        for (const auto& token : seat->Tokens)
                          if (token && token->Effects().isLastFlight && !std::exchange(isLast, true))
                            std::printf("%.1f %s flies home to win\n", Time::Now(), seat->PlayerName.c_str());
                      return Time::Now() >= end || IsOpen<GameFinishDialog>();
                    };
                    table.PlayUntil(passed);
                  });
const Snap start("match_start", "everybody has sat down", [](GameStage& app) {
  Table table(app, {});
  table.PlayUntil([&] { return table.Match().IsGameStarted(); }, 0.8);
});
const Snap ownTurn("match_own_turn", "the user may roll", [](GameStage& app) {
  Table table(app, {});
  // Two rolls of the user are already over, so this is a later turn and not the very first one.
  table.PlayUntil([&] { return table.userRolls > 1 && table.MayRoll(); }, 0.6);
});
const Snap rolling("match_rolling", "the user's die is in the air", [](GameStage& app) {
  Table table(app, {});
  // The roll is counted when its result is announced, while the die is still being shown. So the
  // wait after it has to stay short.
  table.PlayUntil([&] { return table.userRolls > 1; }, 0.35);
});
const Snap choosingToken("match_choosing_token", "the user has rolled and may choose a token", [](GameStage& app) {
  Table table(app, {});
  table.PlayUntil([&] { return table.userRolls > 2 && table.MovableToken(); }, 1.2);
});
const Snap choosingDie("match_choosing_die", "a token could go by either die", [](GameStage& app) {
  Table table(app, {.gameMode = "Zumvek"});
  // PlayUntil tests the condition before it taps, so it stops at the popup instead of answering
  // it.
  table.PlayUntil([] { return Table::DiceChoice() != nullptr; }, 0.6);
});
const Snap hop("match_hop", "a token is on its way", [](GameStage& app) {
  Table table(app, {});
  // Where each token stood at the last call. A token that is new to the map is compared with a
  // default Vec2, so the first call nearly always reports movement.
  std::map<const Token*, Vec2> places;
  auto hops = [&] {
    bool anyMoves = false;
    for (LudoPlayer* seat : table.Match().LudoPlayers())
      for (const auto& token : seat->Tokens) {
        if (!token) continue;
        const Vec2 now = token->Object().Position();
        // `|=` doesn't stop at the first token that moves, so the places of all the others are
        // brought up to date as well. With `||` they would be left behind and seem to move at a
        // later call.
        anyMoves |= std::exchange(places[token.Get()], now) != now;
      }
    return anyMoves;
  };
  // `hops()` stands first so that it runs at every call and its places stay current. The other way
  // round, its first call would come after the ninth roll and report a movement that is none.
  table.PlayUntil([&] { return hops() && table.rolls > 8; }, 0.1);
});
const Snap capture("match_capture", "a captured token flies back to its yard", [](GameStage& app) {
  Table table(app, {});
  table.PlayUntil([&] { return table.captures > 0; }, 0.3);
});
const Snap rocket("match_rocket", "a rocket carries a token ahead", [](GameStage& app) {
  Table table(app, {.city = "nairobi"});
  table.PlayUntil([] { return Scenes::FindActive("trail_rocket") != nullptr; }, 0.45);
});
const Snap reward("match_reward", "a reward from the board has reached the user", [](GameStage& app) {
  Table table(app, {});
  table.PlayUntil([] { return Scenes::FindActive("ItemReceived") != nullptr; }, 0.8);
});
const Snap silverDie("match_silver_die", "a silver die has reached the dice of its seat", [](GameStage& app) {
  Table table(app, {});
  table.PlayUntil([] { return Scenes::FindActive("arrival_silver_die") != nullptr; }, 0.12);
});
const Snap reroll("match_reroll", "the user may roll again for gems", [](GameStage& app) {
  Table table(app, {});
  table.PlayUntil([&] { return table.Panel().RerollTimerActive(); }, 0.8);
});
const Snap tooDear("match_reroll_too_dear", "the user lacks the gems for it, in German", [](GameStage& app) {
  Table table(app, {});
  // Changed after the match has started and before it is played, so the offer further down is
  // written in German.
  Localize::SetLanguage(LanguageCode::DE);
  table.PlayUntil([&] { return table.userRolls > 1 && table.MayRoll(); });
  // The gems are lowered first, then the counter is refreshed, and only then is the offer made,
  // since it depends on what the user can pay.
  app.User().gems = 2;
  GameViewController::Instance()->SetCurrency();
  table.Panel().ShowRerollIfNeeded();
  app.Wait(0.6);
});
const Snap autoplay("match_autoplay", "the user was away and may take the seat back", [](GameStage& app) {
  Table table(app, {.gameMode = std::getenv("SNAP_MODE") ? std::getenv("SNAP_MODE") : "Quick"});
  // The last argument keeps the user from playing. The seat has to stay idle, or the button to
  // take it back wouldn't appear.
  table.PlayUntil([&] { return app.IsShown("TakeOver"); }, 1.5, false);
});
const Snap out("match_out", "seats that play no more: with a prize, without one, and one that has left", [](GameStage& app) {
  Table table(app, {});
  table.PlayUntil([&] { return table.rolls > 1; });
  // The three endings are set by hand, because a real match would hardly show them all at once.
  // Indices 2 and 3 need the four seats that Seating gives by default.
  const auto& panels = GameViewController::Instance()->PlayerPanels();
  table.User()->SetFinishedView(false, 3, {});
  panels[2]->FinishedGame(true, 1, {});
  panels[3]->PlayerLeft();
  app.Wait(0.8);
});
const Snap late("match_late", "homes are open and tokens crowd", [](GameStage& app) {
  Table table(app, {.gameMode = "Classic", .city = "zanzibar"});
  // Counts the rolls of all the seats, not just the user's.
  table.PlayUntil([&] { return table.rolls > 150; }, 0.5);
});
const Snap two("match_two", "two players", [](GameStage& app) {
  Table table(app, {.playersCount = 2, .city = "marrakesh"});
  table.PlayUntil([&] { return table.userRolls > 5 && table.MayRoll(); }, 0.6);
});
const Snap otherCity("match_other_city", "the board of another city", [](GameStage& app) {
  Table table(app, {.city = "cairo"});
  table.PlayUntil([&] { return table.rolls > 12; }, 0.2);
});
const Snap result("match_result", "the result of a match that was played", [](GameStage& app) {
  Table table(app, {});
  table.PlayUntil(IsOpen<GameFinishDialog>, 4);
});
const Snap chest("match_chest", "the cards of the winner's chest", [](GameStage& app) {
  // Bots play worse against a new player. Still, the player may need a few tries to win.
  std::optional<Table> table;
  // Each try is a new match with another seed, from 1 to 10. The first one in which the user gets
  // a prize ends the loop.
  for (uint64_t seed = 1; seed <= 10; seed++) {
    // The former match has to be left before the next table starts one in the lobby. In the first
    // round there is no table yet.
    if (table) app.End(GameStage::Ending::Quit);
    // A table starts its match when it is constructed, so it can't be used twice and is replaced.
    // `Seating` is written out because `emplace` can't deduce a type from bare braces.
    table.emplace(app, Seating{.playersCount = 2, .seed = seed, .finishedMatches = 0});
    table->PlayUntil(IsOpen<GameFinishDialog>, 8);
    if (table->User()->HasPrizedPlace) break;
  }
  // The finish dialog can offer either of two buttons to go on, so the one that is shown is
  // tapped.
  app.Tap(app.IsShown("GameFinishDialog/ContinueCTA") ? "GameFinishDialog/ContinueCTA" : "GameFinishDialog/Continue");
  app.WaitUntil(IsOpen<ChestRewardOpenDialog>, 10, "the chest");
  app.Wait(6);
});

}  // namespace
}  // namespace ludo
