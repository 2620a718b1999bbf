/*
 * Finds out how long matches last for someone who takes time over each decision. Play looks at the
 * game in small steps, adds up how long it has been waiting for the player, and taps once that
 * reaches the thinking time. Forked children play the matches and write each Played to a pipe. The
 * parent groups them by table size and prints medians and the longest match.
 */
#include <sys/wait.h>
#include <unistd.h>

#include <thread>

#include "bench.h"
#include "core/ui/dialog_manager.h"
#include "data/records/match_start.h"
#include "match/board/token_holder.h"
#include "match/controller/ludo_game_controller.h"
#include "match/seats/ludo_player.h"
#include "match_ui/finish/game_finish_dialog.h"
#include "platform/loop/time.h"
#include "platform/object/scenes.h"
#include "support/game_stage.h"
#include "support/match_setup.h"
#include "support/tapping_player.h"

namespace ludo {
namespace {

constexpr double thinkingSeconds = 2, look = 0.1;

struct Played {
  int players = 0;
  double minutes = 0, secondsBetweenTurns = 0;
};

LudoGameController& Match() { return *dynamic_cast<LudoGameController*>(GameController::Instance()); }

// Whether the game waits for the player to roll, to move a token or to choose a value.
bool IsAsked(const GameStage& game) {
  if (game.IsShown("DiceChoosePopup/Choice")) return true;
  const Button* die = game.Find("PlayerPanels/OwnDice/Tray")->GetInParents<Button>();
  if (die && die->IsInteractable()) return true;
  // A token that can be moved shows by its place accepting a tap at its own position.
  for (const TokenHolder* place : Scenes::Root().GetAllInChildren<TokenHolder>(false))
    if (place->TakesTapAt(place->Object().Position())) return true;
  return false;
}

// A Quick match against strangers, in which the player needs two seconds for each decision.
Played Play(int players, uint64_t seed) {
  GameStage game;
  game.StartInLobby({.finishedMatches = 30, .isOnline = false});
  game.StartMatch({.playersCount = players, .seed = seed});
  game.WaitUntil([] { return Match().IsGameStarted(); }, 60, "the start");
  TappingPlayer player(game);
  const double start = Time::Now();
  double asked = 0;
  int turns = 0;
  bool wasOwnTurn = false;
  // The limit of 3600 seconds ends a match that never comes to its finish dialog; it is still
  // reported, with about 60 minutes.
  while (!DialogManager::Instance()->Get<GameFinishDialog>() && Time::Now() - start < 3600) {
    game.Wait(look);
    const bool isOwnTurn = Match().ActivePlayer() == Match().OwnerPlayer();
    // Stores the new state and returns the old one, so a turn counts only at the first look that
    // finds it. Own, own, other, own makes two turns.
    const bool isNew = !std::exchange(wasOwnTurn, isOwnTurn);
    turns += isOwnTurn && isNew;
    // The waiting time starts again from zero as soon as nothing is asked, so it takes about
    // twenty looks in a row to reach two seconds.
    asked = IsAsked(game) ? asked + look : 0;
    if (asked < thinkingSeconds) continue;
    player.TapOffer();
    asked = 0;
  }
  const double seconds = Time::Now() - start;
  // A match of 600 seconds with 12 own turns gives 10 minutes and 50 seconds between turns.
  // Without a turn of their own, the divisor is 1.
  return {players, seconds / 60, seconds / std::max(turns, 1)};
}

const Bench pace("pace", "how long Quick matches take a player who thinks for two seconds, half of them duels", [](int count) {
  if (count <= 0) count = 200;
  int ends[2];
  if (pipe(ends) != 0) return;
  const int processes = std::min(Bench::Jobs(), count);
  for (int i = 0; i < processes; i++) {
    if (fork() != 0) continue;
    // The children take turns with the numbers: with 8 of them, the third plays 2, 10, 18 and so
    // on.
    for (int number = i; number < count; number += processes) {
      const Played one = Play(number % 2 ? 2 : 4, static_cast<uint64_t>(number) + 1);
      if (write(ends[1], &one, sizeof one) != sizeof one) break;
    }
    _exit(0);
  }
  // Reading ends only when no process holds the writing end any more, including this one.
  close(ends[1]);
  std::map<int, std::vector<double>> minutes, rounds;
  for (Played one; read(ends[0], &one, sizeof one) == sizeof one;) {
    minutes[one.players].push_back(one.minutes);
    rounds[one.players].push_back(one.secondsBetweenTurns);
  }
  while (wait(nullptr) > 0) {
  }
  for (const auto& [players, all] : minutes) {
    const std::string table = players == 2 ? "duel" : "four";
    Bench::Print("pace_" + table + "_minutes", Bench::Median(all));
    Bench::Print("pace_" + table + "_longest", *std::ranges::max_element(all));
    Bench::Print("pace_" + table + "_round_seconds", Bench::Median(rounds[players]));
  }
});

}  // namespace
}  // namespace ludo
