#pragma once

#include "data/records/leaderboard.h"
#include "data/records/user_collection_item.h"

namespace ludo {

// Makes models of what the player has, to save and to send them.

std::shared_ptr<UserCollectionItemModel> ToModel(const UserCollectionItemData& item);
std::shared_ptr<LeaderBoardDataModel> ToModel(const LeaderBoardData& race);
std::shared_ptr<LeaderBoardPlayerDataModel> ToModel(const LeaderBoardPlayerData& player);
std::shared_ptr<ScheduleConfigModel> ToModel(const Schedule& schedule);
// The schedule of a player's race, which has a table of its own.
std::shared_ptr<ScheduleConfigModel> ToUserModel(const Schedule& schedule);

// Replaces the players of a race's model.
void UpdateListPlayers(LeaderBoardDataModel& model, const DataList<LeaderBoardPlayerData>& players);

}  // namespace ludo
