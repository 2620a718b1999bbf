#pragma once

#include "core/singletons/mono_singleton.h"
#include "data/records/leaderboard.h"

namespace ludo {

// Runs the leaderboard race.
class LeaderBoardManager : public AManager<LeaderBoardManager> {
 public:
  // None while there is no race.
  std::shared_ptr<LeaderBoardData> CurrentLeaderBoard;

  // Whether a race runs now.
  bool HasActiveLeaderBoard() { return false; }
  // Whether there is a race to play in or to claim a reward from.
  bool HasValidLeaderBoard() { return false; }
  // Seconds until the rewards of a race that has ended are claimed by themselves; 0 when none wait.
  float AutoClaimTime() { return 0; }
};

}  // namespace ludo
