#pragma once

#include "data/records/rooms.h"
#include "data/records/schedule.h"

namespace ludo {

struct LeaderBoardConfigModel;
struct LeaderBoardDataModel;
struct LeaderBoardPlayerDataModel;
enum class ELeaderBoardType;

// The definition of a leaderboard race. Times are in seconds.
struct LeaderBoardConfig : Data {
  LUDO_RECORD(LeaderBoardConfig)
  std::string displayName, name, imageUrl, smallIconUrl;
  std::string variantName;  // which variant of the A/B test uses this definition
  EObjectiveType objectiveType{};
  float fasterProgressRequirementShare = 0, fasterProgressTime = 0;  // how fast the bots' points grow at first, and how long
  std::string itemRequirementType;
  int itemRequirementAmount = 0;
  int maxBotPoint = 0;
  std::vector<ChestRewardByRankData> rewardDatas;  // exact ranks first, in their order
  int timeRefresh = 600;                           // seconds between two changes of the bots' points
  int maximumOfBot = 20;                           // the player comes in addition
  int64_t eventParticipationThreshold = 0;
  int amountPlayersShown = 0;
  int64_t timeWaitToClaimReward = 0;
  int totalChasingBots = 0;
  float ratioChasingUser = 0;
  std::shared_ptr<LeaderboardObjectiveData> leaderboardObjectiveData;
  std::shared_ptr<ludo::Schedule> schedule;
  std::shared_ptr<LeaderBoardConfigModel> source;  // the model from which this was made

  void Init(const LeaderBoardConfigModel& model);
  // The copy has a schedule of its own, so that its start can be moved.
  std::shared_ptr<Data> Clone() const override;
  // Copies a definition into this record, except its id. The player's race keeps such a copy.
  void SetLeaderBoardProperties(const LeaderBoardConfig& config);
  // The prize tiers, which are the same for every objective.
  const std::vector<ChestRewardByRankData>& GetChestRewardList(EObjectiveType /*objective*/) const { return rewardDatas; }
  // The rewards of a rank, which counts from 1. If several percentage tiers include the rank, the last one in the list counts.
  DataList<RewardData> GetRewardUserByRank(int userRank) const;
  bool CheckUserHasRewardFromLeaderBoard(int userRank) const { return !GetRewardUserByRank(userRank).empty(); }
};

// One row of a race: the player or a simulated opponent.
struct LeaderBoardPlayerData {
  std::string IdPlayer;
  bool IsUser = false;
  std::string PlayerName, AvatarUrl;
  int Point = 0, MaxPoint = 0, Rank = 0;
  bool IsStartingData = false, IsChasingBot = false, IsChasingBotActive = false;

  LeaderBoardPlayerData() = default;
  explicit LeaderBoardPlayerData(const LeaderBoardPlayerDataModel& model);
};

// The player's state of one race.
struct LeaderBoardData {
  std::string name;  // the id of its definition
  std::string variantName, idLeaderBoard;
  bool isStartingData = false;
  std::shared_ptr<ludo::Schedule> schedule;
  EObjectiveType objectiveType{};
  DataList<LeaderBoardPlayerData> listPlayers;
  bool IsClaimedReward = false, IsUserJoinLeaderBoard = false;
  // The player's own copy of the definition. It is saved with the race. It no longer changes once the player takes part, because the prize
  // is paid by these terms.
  std::shared_ptr<ludo::LeaderBoardConfig> LeaderBoardConfig;

  // Makes a new race with a new id.
  LeaderBoardData();
  explicit LeaderBoardData(const std::shared_ptr<LeaderBoardDataModel>& model);
  void UpdateDataWithConfig(const ludo::LeaderBoardConfig& config, const std::string& nameLB);
  // Uses the caller's schedule, not a copy of it. Null changes nothing.
  void SetSchedule(std::shared_ptr<ludo::Schedule> newSchedule);
  // The name in the player's journal for points of this race. It is the same on all devices of the player, even if two of them have made
  // the race independently.
  std::string PointsName() const;
  // The player's row; none when there is none.
  std::shared_ptr<LeaderBoardPlayerData> GetPlayerData() const;
  int GetUserRankInLeaderBoard() const;    // -1 when the player isn't in the race
  int GetUserPointsInLeaderBoard() const;  // 0 when the player isn't in the race
  // Sorts the players by points. Players with equal points keep their order, so that a player passes another only by scoring.
  void RankPlayers();

  // The first function returns the artwork of the current race, the second moves on to the next artwork.
  static ELeaderBoardType GetELeaderBoardType();
  static void SetNextLeaderBoard();
};

}  // namespace ludo
