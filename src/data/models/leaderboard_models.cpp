/*
 * Lists the fields of the leaderboard race records, each with its JSON name where one is given.
 * The records nest: a race definition holds its schedule, its rewards by rank and its board items,
 * while the player's state of a race holds its rows, its schedule and a whole definition in Terms.
 * Members and names are paired by hand, so a member added to a struct needs an entry here too.
 */
#include "data/models/leaderboard_models.h"

#include "platform/record/describe.h"

namespace ludo {

LUDO_FIELDS(ScheduleConfigModel, DataModel) {
  return {
      FIELD(Start, "start"), FIELD(End, "end"), FIELD(Duration, "duration"), FIELD(Rule, "rrule"), FIELD(PreDuration, "preDuration"),
  };
}

// The list is empty because the second argument names the base, whose list already has the five
// fields of a window.
LUDO_FIELDS(UserScheduleConfigModel, ScheduleConfigModel) { return {}; }

// VariantName and FasterProgressRequirementShare have shorter names in JSON, "variant" and
// "fasterProgressShare". Renaming a member leaves the data format alone; changing the string
// doesn't.
LUDO_FIELDS(LeaderBoardConfigModel, DataModel) {
  return {
      FIELD(ObjectiveType, "objectiveType"),
      FIELD(DisplayName, "displayName"),
      FIELD(VariantName, "variant"),
      FIELD(ImageUrl, "imageUrl").Picture(),
      FIELD(SmallIconUrl, "smallIconUrl").Picture(),
      FIELD(MaximumOfBot, "maximumOfBot"),
      FIELD(TimeRefresh, "timeRefresh"),
      FIELD(EventParticipationThreshold, "eventParticipationThreshold"),
      FIELD(FasterProgressRequirementShare, "fasterProgressShare"),
      FIELD(FasterProgressTime, "fasterProgressTime"),
      FIELD(ItemRequirementType, "itemRequirementType"),
      FIELD(ItemRequirementAmount, "itemRequirementAmount"),
      FIELD(MaxBotPoint, "maxBotPoint"),
      FIELD(TimeWaitToClaimReward, "timeWaitToClaimReward"),
      FIELD(RewardDatas, "rewardDatas"),
      FIELD(TotalChasingBots, "totalChasingBots"),
      FIELD(RatioChasingUser, "ratioChasingUser"),
      FIELD(ObjectiveDataModel, "objectiveDataModel"),
      FIELD(ScheduleConfigModel, "scheduleConfigModel"),
  };
}

LUDO_FIELDS(ChestRewardByRankConfigModel, DataModel) {
  return {
      FIELD(IsRank, "isRank"),
      FIELD(Rank, "rank"),
      FIELD(ImageChest, "imageChest").Picture(),
      FIELD(Rewards, "rewards"),
  };
}

// In JSON the four numbers end in "Objective", which their members leave out.
LUDO_FIELDS(LeaderboardGameBoardObjectiveDataModel, DataModel) {
  return {
      FIELD(Objective, "objective"),
      FIELD(MinValue, "minValueObjective"),
      FIELD(MaxValue, "maxValueObjective"),
      FIELD(InitialSpawnCount, "initialSpawnCountObjective"),
      FIELD(AdditionalSpawnCount, "additionalSpawnCountObjective"),
  };
}

// The marks of Terms and TermsJson complement each other: the object is kept out of storage, the
// text out of JSON. ObjectiveType isn't stored either, and has no such twin.
LUDO_FIELDS(LeaderBoardDataModel, DataModel) {
  return {
      FIELD(IdLeaderBoard, "idLeaderBoard"),
      FIELD(IsUserJoinLeaderBoard, "isUserJoinLeaderBoard"),
      FIELD(IsClaimedReward, "isClaimedReward"),
      FIELD(Name, "name"),
      FIELD(IsStartingData),
      FIELD(VariantName),
      FIELD(ListPlayers, "listPlayers").AtMost(200),
      FIELD(LeaderBoardSchedule, "leaderBoardSchedule"),
      FIELD(ObjectiveType, "objectiveType").NotStored(),
      FIELD(Terms, "terms").NotStored(),
      FIELD(TermsJson).NotInJson(),
  };
}

LUDO_FIELDS(LeaderBoardPlayerDataModel, DataModel) {
  return {
      FIELD(IdPlayer, "idPlayer"),
      FIELD(IsUser, "isUser"),
      FIELD(PlayerName, "playerName"),
      FIELD(AvatarUrl, "avatarUrl"),
      FIELD(Point, "point"),
      FIELD(MaxPoint, "maxPoint"),
      FIELD(Rank, "rank"),
      FIELD(IsChasingBot, "isChasingBot"),
      FIELD(IsStartingData),
      FIELD(IsChasingBotActive),
  };
}

}  // namespace ludo
