/*
 * Turns records back into models: the player's items, leaderboard races with their players, and
 * schedules. A race is built from the other conversions, and both kinds of schedule model are
 * filled by one helper.
 */
#include "data/records/to_models.h"

#include "data/enums/race.h"
#include "data/models/leaderboard_models.h"
#include "data/models/user_models.h"

namespace ludo {

// collectionItemData must be set, because it is read without a check. The state and type are
// stored as numbers, so a new order of the enum members would change their meaning in stored
// models.
std::shared_ptr<UserCollectionItemModel> ToModel(const UserCollectionItemData& item) {
  auto model = std::make_shared<UserCollectionItemModel>();
  model->CollectionItemDataId = item.collectionItemData->id;
  model->State = static_cast<int>(item.state);
  model->Equipped = item.equipped;
  model->Count = item.Count();
  model->IsSeen = item.isSeen;
  model->CollectionItemType = static_cast<int>(item.collectionItemData->type);
  return model;
}

std::shared_ptr<LeaderBoardDataModel> ToModel(const LeaderBoardData& race) {
  auto model = std::make_shared<LeaderBoardDataModel>();
  model->IdLeaderBoard = race.idLeaderBoard;
  model->ObjectiveType = EnumName(race.objectiveType);
  model->IsUserJoinLeaderBoard = race.IsUserJoinLeaderBoard;
  model->IsStartingData = race.isStartingData;
  model->IsClaimedReward = race.IsClaimedReward;
  model->VariantName = race.variantName;
  model->Name = race.name;
  UpdateListPlayers(*model, race.listPlayers);
  // A race without a schedule gets the values of a default one, whose zeros mean a window without
  // limits.
  model->LeaderBoardSchedule = ToUserModel(race.schedule ? *race.schedule : Schedule());
  // The terms go along only for a race that the user has joined.
  if (race.LeaderBoardConfig && race.IsUserJoinLeaderBoard) model->Terms = race.LeaderBoardConfig->source;
  return model;
}

std::shared_ptr<LeaderBoardPlayerDataModel> ToModel(const LeaderBoardPlayerData& player) {
  auto model = std::make_shared<LeaderBoardPlayerDataModel>();
  model->IdPlayer = player.IdPlayer;
  model->IsUser = player.IsUser;
  model->PlayerName = player.PlayerName;
  model->AvatarUrl = player.AvatarUrl;
  model->Point = player.Point;
  model->MaxPoint = player.MaxPoint;
  model->Rank = player.Rank;
  model->IsChasingBot = player.IsChasingBot;
  return model;
}

// Takes the model as its base type, so that the caller decides which class is filled.
static std::shared_ptr<ScheduleConfigModel> WithSchedule(std::shared_ptr<ScheduleConfigModel> model, const Schedule& schedule) {
  // The start comes from the schedule and not from its raw model, because SetStartTime changes
  // only the former. The rule is taken from the raw model, as the schedule itself keeps it only in
  // parsed form.
  model->Start = schedule.StartTime();
  model->End = schedule.EndTime();
  model->Duration = schedule.Duration();
  model->PreDuration = schedule.PreDuration();
  if (schedule.RawSchedule()) model->Rule = schedule.RawSchedule()->Rule;
  return model;
}

std::shared_ptr<ScheduleConfigModel> ToModel(const Schedule& schedule) {
  return WithSchedule(std::make_shared<ScheduleConfigModel>(), schedule);
}

std::shared_ptr<ScheduleConfigModel> ToUserModel(const Schedule& schedule) {
  return WithSchedule(std::make_shared<UserScheduleConfigModel>(), schedule);
}

void UpdateListPlayers(LeaderBoardDataModel& model, const DataList<LeaderBoardPlayerData>& players) {
  // Starts from an empty list, so a model that already has players gets the new ones in their
  // place.
  model.ListPlayers = model.ListPlayers.Empty();
  for (const auto& player : players) model.ListPlayers.push_back(ToModel(*player));
}

}  // namespace ludo
