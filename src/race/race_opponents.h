#pragma once

#include "data/records/leaderboard.h"

// The simulated opponents of a leaderboard race. Each has a target of points, towards which it goes fast at first and then slowly.
namespace ludo::race_opponents {

// The opponents of a new race, without points, named after the bots of matches.
DataList<LeaderBoardPlayerData> Create(const LeaderBoardConfig& definition);

// The points of an opponent with this target, `elapsed` seconds into a race of that `duration`.
int PointsOnSchedule(const LeaderBoardConfig& definition, int maxPoint, float elapsed, float duration);

// Gives the opponents of a race the points that they have now, or had at its end. While the race runs, the chasing opponents get points
// close to the player's.
void Advance(LeaderBoardData& race, int64_t now);

}  // namespace ludo::race_opponents
