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
  std::string variantName;  // of the A/B test that chooses among the definitions
  EObjectiveType objectiveType{};
  float fasterProgressRequirementShare = 0, fasterProgressTime = 0;  // of the bots
  std::string itemRequirementType;
  int itemRequirementAmount = 0;
  int maxBotPoint = 0;
  std::vector<ChestRewardByRankData> rewardDatas;  // exact ranks first, in their order
  int timeRefresh = 600;                           // between two changes of the bots' points
  int maximumOfBot = 20;                           // with the player the race has one more row
  int64_t eventParticipationThreshold = 0;
  int amountPlayersShown = 0;
  int64_t timeWaitToClaimReward = 0;
  int totalChasingBots = 0;
  float ratioChasingUser = 0;
  std::shared_ptr<LeaderboardObjectiveData> leaderboardObjectiveData;
  std::shared_ptr<ludo::Schedule> schedule;
  std::shared_ptr<LeaderBoardConfigModel> source;  // what it was made from

  void Init(const LeaderBoardConfigModel& model);
  // With a schedule of its own, whose start can be moved.
  std::shared_ptr<Data> Clone() const override;
  // Makes this the player's own copy of a definition. It keeps its id.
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
  // The player's own copy. It is saved with the race and no longer changes once they take part: by these terms the prize is paid.
  std::shared_ptr<ludo::LeaderBoardConfig> LeaderBoardConfig;

  // A new race with a new id.
  LeaderBoardData();
  explicit LeaderBoardData(const std::shared_ptr<LeaderBoardDataModel>& model);
  void UpdateDataWithConfig(const ludo::LeaderBoardConfig& config, const std::string& nameLB);
  // Shares the schedule with the caller. Null changes nothing.
  void SetSchedule(std::shared_ptr<ludo::Schedule> newSchedule);
  // The race's name in the player's journal. It is the same on all devices of the player, also when two of them have made the race before
  // they knew of each other.
  std::string PointsName() const;
  // The player's row; none when there is none.
  std::shared_ptr<LeaderBoardPlayerData> GetPlayerData() const;
  int GetUserRankInLeaderBoard() const;    // -1 without a row
  int GetUserPointsInLeaderBoard() const;  // 0 without a row
  // Equal points keep their order, so that a player passes another only by scoring.
  void RankPlayers();

  // The artwork of the current race, and the step to the next.
  static ELeaderBoardType GetELeaderBoardType();
  static void SetNextLeaderBoard();
};

}  // namespace ludo
