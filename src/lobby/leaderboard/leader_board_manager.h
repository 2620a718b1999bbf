#pragma once

#include "core/singletons/mono_singleton.h"
#include "data/records/leaderboard.h"

namespace ludo {

// Runs the leaderboard race.
class LeaderBoardManager : public AManager<LeaderBoardManager> {
 public:
  // None while there is no race.
  std::shared_ptr<LeaderBoardData> CurrentLeaderBoard;
  // Of the current match: rerolls, items of the race that the player collected, and those that were laid on the board.
  int CountReroll = 0, CollectedObjectivePerGame = 0, CountObjectiveSpawned = 0;
  void ResetCountForEvent() { CountReroll = CollectedObjectivePerGame = CountObjectiveSpawned = 0; }

  // Whether a race runs now.
  bool HasActiveLeaderBoard() { return false; }
  // Whether there is a race to play in or to claim a reward from.
  bool HasValidLeaderBoard() { return false; }
  // Seconds until the rewards of a race that has ended are claimed by themselves; 0 when none wait.
  float AutoClaimTime() { return 0; }

  // The player's points; 0 outside a race.
  int GetUserScore() const { return CurrentLeaderBoard ? CurrentLeaderBoard->GetUserPointsInLeaderBoard() : 0; }
  // Adds to them while the player takes part in a race that runs.
  void UpdateOwnerScore(int score);
};

}  // namespace ludo
