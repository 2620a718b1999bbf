/*
 * Turns stored models into leaderboard races with their terms, ranks the rows and finds the prize
 * of a rank. A definition goes through LeaderBoardConfig::Init, and UpdateDataWithConfig then puts
 * a copy of it into the race, for saved terms as for new ones. The rank getter returns the number
 * stored in the row, so RankPlayers must run after points change. Ranks count from 1, and the -1
 * of an absent player earns no rewards. The artwork choice is kept in the preferences, not in a
 * race.
 */
#include "data/records/leaderboard.h"

#include "data/enums/race.h"
#include "data/models/journal.h"
#include "data/models/leaderboard_models.h"
#include "data/records/building.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/base/guid.h"
#include "platform/record/describe.h"

namespace ludo {

LUDO_FIELDS(LeaderBoardConfig, Data) {
  return {FIELD(displayName),
          FIELD(name),
          FIELD(imageUrl),
          FIELD(smallIconUrl),
          FIELD(variantName),
          FIELD(objectiveType),
          FIELD(fasterProgressRequirementShare),
          FIELD(fasterProgressTime),
          FIELD(itemRequirementType),
          FIELD(itemRequirementAmount),
          FIELD(maxBotPoint),
          FIELD(rewardDatas),
          FIELD(timeRefresh),
          FIELD(maximumOfBot),
          FIELD(eventParticipationThreshold),
          FIELD(amountPlayersShown),
          FIELD(timeWaitToClaimReward),
          FIELD(totalChasingBots),
          FIELD(ratioChasingUser),
          FIELD(leaderboardObjectiveData),
          FIELD(schedule)};
}

// Doesn't set `name` or `amountPlayersShown`, which keep their values. A schedule or objective
// that the model lacks also leaves the present one in place.
void LeaderBoardConfig::Init(const LeaderBoardConfigModel& model) {
  source = ludo::Clone(model);
  id = Text(model.Id);
  timeRefresh = model.TimeRefresh;
  // A name that the enum doesn't know keeps the type that the record already has.
  objectiveType = EnumFromName<EObjectiveType>(Text(model.ObjectiveType)).value_or(objectiveType);
  displayName = Text(model.DisplayName);
  variantName = Text(model.VariantName);
  imageUrl = Text(model.ImageUrl);
  smallIconUrl = Text(model.SmallIconUrl);
  maxBotPoint = model.MaxBotPoint;
  maximumOfBot = model.MaximumOfBot;
  totalChasingBots = model.TotalChasingBots;
  ratioChasingUser = model.RatioChasingUser;
  timeWaitToClaimReward = model.TimeWaitToClaimReward;
  eventParticipationThreshold = model.EventParticipationThreshold;
  fasterProgressRequirementShare = model.FasterProgressRequirementShare;
  fasterProgressTime = model.FasterProgressTime;
  itemRequirementType = Text(model.ItemRequirementType);
  itemRequirementAmount = model.ItemRequirementAmount;
  if (model.ScheduleConfigModel) schedule = std::make_shared<ludo::Schedule>(model.ScheduleConfigModel);
  // Without this, a second Init would append its tiers to the old ones, and GetRewardUserByRank
  // would pick by wrong positions.
  rewardDatas.clear();
  for (const auto& tier : model.RewardDatas)
    if (tier) rewardDatas.push_back({tier->IsRank, tier->Rank, Text(tier->ImageChest), MakeRecords<RewardData>(tier->Rewards)});
  if (model.ObjectiveDataModel) {
    leaderboardObjectiveData = std::make_shared<LeaderboardObjectiveData>();
    leaderboardObjectiveData->Init(*model.ObjectiveDataModel);
  }
}

// Works on a local copy, because the final assignment overwrites this record's id, name and
// schedule, which are still needed until then. The name survives only if the definition has none,
// and the schedule only if the definition has no raw schedule to build from.
void LeaderBoardConfig::SetLeaderBoardProperties(const LeaderBoardConfig& config) {
  LeaderBoardConfig copy = config;
  copy.id = id;
  if (copy.name.empty()) copy.name = name;
  // The copy gets its own schedule, so that its race can be moved without changing the definition.
  copy.schedule =
      config.schedule && config.schedule->RawSchedule() ? std::make_shared<ludo::Schedule>(config.schedule->RawSchedule()) : schedule;
  *this = copy;
}

DataList<RewardData> LeaderBoardConfig::GetRewardUserByRank(int userRank) const {
  int exactRanks = static_cast<int>(std::ranges::count_if(rewardDatas, [](const auto& tier) { return tier.IsRank; }));
  if (userRank < 1) return {};
  // Uses the rank as an index, which is right only while the exact ranks stand at the front of the
  // list: rank 1 reads entry 0.
  if (userRank <= exactRanks) return rewardDatas[static_cast<size_t>(userRank) - 1].Rewards;
  DataList<RewardData> rewards;
  int bound = exactRanks;
  for (const ChestRewardByRankData& tier : rewardDatas) {
    if (tier.IsRank) continue;
    // Here Rank is a percentage of all players, bots plus the user, and the division rounds down.
    // With 20 bots, a tier of 50 reaches down to rank 50 * 21 / 100 = 10.
    int top = tier.Rank * (maximumOfBot + 1) / 100;
    // A match leaves `bound` alone, so a later tier that also covers the rank can still replace
    // the rewards. A tier that doesn't match moves `bound` to its own end.
    if (bound < userRank && userRank <= top)
      rewards = tier.Rewards;
    else
      bound = top;
  }
  return rewards;
}

LeaderBoardPlayerData::LeaderBoardPlayerData(const LeaderBoardPlayerDataModel& model)
    : IdPlayer(Text(model.IdPlayer)),
      IsUser(model.IsUser),
      PlayerName(Text(model.PlayerName)),
      AvatarUrl(Text(model.AvatarUrl)),
      Point(model.Point),
      MaxPoint(model.MaxPoint),
      Rank(model.Rank),
      IsStartingData(model.IsStartingData),
      IsChasingBot(model.IsChasingBot),
      IsChasingBotActive(model.IsChasingBotActive) {}

LeaderBoardData::LeaderBoardData() : idLeaderBoard(NewGuid()) {}

LeaderBoardData::LeaderBoardData(const std::shared_ptr<LeaderBoardDataModel>& model) {
  // A null model leaves the defaults and an empty idLeaderBoard, since only the default
  // constructor makes a new id.
  if (!model) return;
  objectiveType = EnumFromName<EObjectiveType>(Text(model->ObjectiveType)).value_or(objectiveType);
  IsUserJoinLeaderBoard = model->IsUserJoinLeaderBoard;
  IsClaimedReward = model->IsClaimedReward;
  idLeaderBoard = Text(model->IdLeaderBoard);
  name = Text(model->Name);
  variantName = Text(model->VariantName);
  isStartingData = model->IsStartingData;
  for (const auto& player : model->ListPlayers)
    if (player) listPlayers.push_back(std::make_shared<LeaderBoardPlayerData>(*player));
  schedule = std::make_shared<ludo::Schedule>(model->LeaderBoardSchedule);
  if (!model->Terms) return;
  ludo::LeaderBoardConfig terms;
  terms.Init(*model->Terms);
  // Replaces the variantName read above with that of the saved terms. Without saved terms,
  // LeaderBoardConfig stays null.
  UpdateDataWithConfig(terms, name);
}

void LeaderBoardData::UpdateDataWithConfig(const ludo::LeaderBoardConfig& config, const std::string& nameLB) {
  // A new record instead of a change in place, so whoever still holds the former terms sees them
  // unchanged. The race's own `schedule` isn't touched.
  LeaderBoardConfig = std::make_shared<ludo::LeaderBoardConfig>();
  LeaderBoardConfig->SetLeaderBoardProperties(config);
  variantName = config.variantName;
  name = nameLB;
}

void LeaderBoardData::SetSchedule(std::shared_ptr<ludo::Schedule> newSchedule) {
  if (newSchedule) schedule = std::move(newSchedule);
}

std::string LeaderBoardData::PointsName() const {
  // Built from the name and the start time, because idLeaderBoard is a new GUID for each race
  // made. A race "daily" that starts at 1200 ends in "daily/1200", so moving the start changes the
  // name.
  return std::string(GainModel::Race) + name + "/" + std::to_string(schedule ? schedule->StartTime() : 0);
}

std::shared_ptr<LeaderBoardPlayerData> LeaderBoardData::GetPlayerData() const {
  return FindFirst(listPlayers, [](const LeaderBoardPlayerData& player) { return player.IsUser; });
}

int LeaderBoardData::GetUserRankInLeaderBoard() const {
  auto player = GetPlayerData();
  return player ? player->Rank : -1;
}

int LeaderBoardData::GetUserPointsInLeaderBoard() const {
  auto player = GetPlayerData();
  return player ? player->Point : 0;
}

void LeaderBoardData::RankPlayers() {
  // Equal points still get different ranks: rows A 30, B 50, C 50 become B 1, C 2, A 3.
  std::ranges::stable_sort(listPlayers, std::greater{}, [](const auto& row) { return row->Point; });
  int rank = 0;
  for (const auto& row : listPlayers) row->Rank = ++rank;
}

ELeaderBoardType LeaderBoardData::GetELeaderBoardType() { return PreferenceManager::GetLeaderBoardType(); }

void LeaderBoardData::SetNextLeaderBoard() {
  int next = static_cast<int>(PreferenceManager::GetLeaderBoardType()) + 1;
  // Returns to the enum's zero value after the last member. This relies on consecutive numbers,
  // since a gap would also end the round.
  PreferenceManager::SetLeaderBoardType(IsEnumMember<ELeaderBoardType>(next) ? static_cast<ELeaderBoardType>(next) : ELeaderBoardType{});
}

std::shared_ptr<Data> LeaderBoardConfig::Clone() const {
  auto copy = std::static_pointer_cast<LeaderBoardConfig>(Data::Clone());
  if (schedule) copy->schedule = std::make_shared<ludo::Schedule>(*schedule);
  // `source` isn't in the field list above, so it is carried over by hand. Both records then share
  // one model.
  copy->source = source;
  return copy;
}

}  // namespace ludo
