#pragma once

#include "data/models/content_models.h"
#include "data/models/data_model.h"

namespace ludo {

struct ScheduleConfigModel;
struct ChestRewardByRankConfigModel;
struct LeaderboardGameBoardObjectiveDataModel;
struct LeaderBoardPlayerDataModel;

// A time window in Unix seconds, which can come again by an iCalendar rule.
struct ScheduleConfigModel : DataModel {
  LUDO_RECORD(ScheduleConfigModel)
  int64_t Start = 0, End = 0, Duration = 0;
  MaybeText Rule;
  int64_t PreDuration = 0;
};

// The time window of a race that the player is in. These windows have a table of their own.
struct UserScheduleConfigModel : ScheduleConfigModel {
  LUDO_RECORD(UserScheduleConfigModel)
};

// The definition of a leaderboard race.
struct LeaderBoardConfigModel : DataModel {
  LUDO_RECORD(LeaderBoardConfigModel)
  MaybeText ObjectiveType;  // name of an EObjectiveType
  MaybeText DisplayName, VariantName, ImageUrl, SmallIconUrl;
  int MaximumOfBot = 0, TimeRefresh = 0;
  int64_t EventParticipationThreshold = 0;
  float FasterProgressRequirementShare = 0, FasterProgressTime = 0;
  MaybeText ItemRequirementType;
  int ItemRequirementAmount = 0, MaxBotPoint = 0;
  int64_t TimeWaitToClaimReward = 0;
  RecordList<ChestRewardByRankConfigModel> RewardDatas;
  int TotalChasingBots = 0;
  float RatioChasingUser = 0;
  std::shared_ptr<LeaderboardGameBoardObjectiveDataModel> ObjectiveDataModel;
  std::shared_ptr<ludo::ScheduleConfigModel> ScheduleConfigModel;
};

// The rewards for one rank of a race, or for a percentage of its best players.
struct ChestRewardByRankConfigModel : DataModel {
  LUDO_RECORD(ChestRewardByRankConfigModel)
  bool IsRank = false;
  int Rank = 0;
  MaybeText ImageChest;
  RecordList<RewardDataModel> Rewards;
};

// The items that the players of a race collect on the board.
struct LeaderboardGameBoardObjectiveDataModel : DataModel {
  LUDO_RECORD(LeaderboardGameBoardObjectiveDataModel)
  int Objective = 0;  // EObjectiveType number
  int MinValue = 0, MaxValue = 0, InitialSpawnCount = 0, AdditionalSpawnCount = 0;
};

// The player's state of one leaderboard race.
struct LeaderBoardDataModel : DataModel {
  LUDO_RECORD(LeaderBoardDataModel)
  MaybeText IdLeaderBoard;
  bool IsUserJoinLeaderBoard = false, IsClaimedReward = false;
  MaybeText Name;
  bool IsStartingData = false;
  MaybeText VariantName;
  RecordList<LeaderBoardPlayerDataModel> ListPlayers;
  std::shared_ptr<ScheduleConfigModel> LeaderBoardSchedule;
  MaybeText ObjectiveType;                        // name of an EObjectiveType
  std::shared_ptr<LeaderBoardConfigModel> Terms;  // the definition under which the player takes part
  MaybeText TermsJson;
};

// One row of a race: the player or a simulated opponent.
struct LeaderBoardPlayerDataModel : DataModel {
  LUDO_RECORD(LeaderBoardPlayerDataModel)
  MaybeText IdPlayer;
  bool IsUser = false;
  MaybeText PlayerName, AvatarUrl;
  int Point = 0, MaxPoint = 0, Rank = 0;
  bool IsChasingBot = false, IsStartingData = false, IsChasingBotActive = false;
};

}  // namespace ludo
