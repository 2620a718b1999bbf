// The leaderboard race.

#include "data/enums/race.h"
#include "persistence/prefs/preference_manager.h"
#include "race/leader_board_manager.h"
#include "snap.h"

namespace ludo {
namespace {

// Both are in seconds. RaceMonday is a midnight in UTC, counted from the Unix epoch.
constexpr int64_t RaceMonday = 1'767'571'200, RaceDay = 86'400;

// Starts the game on the third day of a race, where the player is invited to it.
void StartInRace(GameStage& game, ELeaderBoardType theme) {
  // The clock takes microseconds. Two days and 4000 seconds after Monday's midnight is Wednesday,
  // 01:06:40. It is set before the lobby starts, so that the game finds itself within a race from
  // the beginning.
  game.clock->SetUtc((RaceMonday + 2 * RaceDay + 4000) * 1'000'000);
  game.StartInLobby({.level = 6});
  PreferenceManager::SetLeaderBoardType(theme);
  game.WaitFor("JoinRace");
  game.Wait(1.1);
}

void JoinWithPoints(GameStage& game, ELeaderBoardType theme, int points) {
  StartInRace(game, theme);
  game.Tap("JoinRace");
  game.Tap("SelectModeView/Close");
  // The points are added after joining and before the race is opened, so the standings open with a
  // climb still to show.
  LeaderBoardManager::Instance()->UpdateOwnerScore(points);
  game.Wait(1.5);
  game.Tap("Race");
}

const Snap raceIntroSnap("race_intro", "the invitation to the race",
                         [](GameStage& game) { StartInRace(game, ELeaderBoardType::TropicalAdventure); });

const Snap raceSnap("race", "the standings after a climb", [](GameStage& game) {
  JoinWithPoints(game, ELeaderBoardType::DiveChampions, 60);
  game.Wait(5);
});

// The same steps as `race` without its last five seconds, in which the climb takes place.
const Snap raceOpens("race_opens", "the first frame of the standings",
                     [](GameStage& game) { JoinWithPoints(game, ELeaderBoardType::DiveChampions, 60); });

const Snap raceClimbSnap("race_climb", "the player's row on its way up", [](GameStage& game) {
  JoinWithPoints(game, ELeaderBoardType::DroneRace, 52);
  game.Wait(3.25);
});

const Snap raceHelpSnap("race_help", "the explanation for a player who has joined", [](GameStage& game) {
  JoinWithPoints(game, ELeaderBoardType::UpUpAndAway, 0);
  game.Wait(0.5);
  game.Tap("Help");
  game.Wait(1);
});

const Snap raceFinishedSnap("race_finished", "a race that waits to be claimed", [](GameStage& game) {
  JoinWithPoints(game, ELeaderBoardType::AcrossSahara, 0);
  // Four days on from Wednesday is Sunday, still the same week, and the race already counts as
  // finished. The wait lets the running game notice the jump.
  game.clock->Advance(4 * RaceDay * 1'000'000);
  game.Wait(3);
});

}  // namespace
}  // namespace ludo
