#pragma once

#include "data/records/leaderboard.h"
#include "data/records/user_collection_item.h"

namespace ludo {

// Functions that make models from the player's records, so that these can be saved and sent.

std::shared_ptr<UserCollectionItemModel> ToModel(const UserCollectionItemData& item);
std::shared_ptr<LeaderBoardDataModel> ToModel(const LeaderBoardData& race);
std::shared_ptr<LeaderBoardPlayerDataModel> ToModel(const LeaderBoardPlayerData& player);
std::shared_ptr<ScheduleConfigModel> ToModel(const Schedule& schedule);
// Makes the model for the schedule of a player's race. These schedules are stored in a table of their own.
std::shared_ptr<ScheduleConfigModel> ToUserModel(const Schedule& schedule);

// Replaces the list of players in the model of a race.
void UpdateListPlayers(LeaderBoardDataModel& model, const DataList<LeaderBoardPlayerData>& players);

}  // namespace ludo
