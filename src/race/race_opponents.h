#pragma once

#include "data/records/leaderboard.h"

// The simulated opponents of a leaderboard race. Each has a target of points. It gains points fast at first and slowly later.
namespace ludo::race_opponents {

// Makes the opponents of a new race, without points. They get names and pictures of the bots that play matches.
DataList<LeaderBoardPlayerData> Create(const LeaderBoardConfig& definition);

// The points that an opponent with the target `maxPoint` has after `elapsed` seconds of a race that lasts `duration` seconds.
int PointsOnSchedule(const LeaderBoardConfig& definition, int maxPoint, float elapsed, float duration);

// Gives the opponents the points that they have now, or had at the end of the race if it is over. While the race runs, the chasing
// opponents get points close to the player's.
void Advance(LeaderBoardData& race, int64_t now);

}  // namespace ludo::race_opponents
