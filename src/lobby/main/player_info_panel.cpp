/*
 * Builds and fills the badge with the player's picture, level and experience bar. Build creates
 * the widgets and keeps references to them, and the other methods only update those.
 * InitPlayerInfoPanel sets the colour, level and picture but leaves the bar alone, which SetValue
 * and SetNextLevelProgress move. The player's data comes from DataManager.
 */
#include "lobby/main/player_info_panel.h"

#include "core/theme/theme.h"
#include "data/data_manager.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "data/records/rooms.h"
#include "data/records/user_data.h"
#include "services/util/util.h"

namespace ludo {
namespace {

// A new level is shown here only after it has been celebrated.
int ShownLevel() {
  const UserData& user = *DataManager::Instance()->userData;
  // With level 5 still unclaimed this gives 4, and with nothing unclaimed it gives the player's
  // own level.
  return user.unclaimedLevel > 0 ? user.unclaimedLevel - 1 : user.level;
}

}  // namespace

PlayerInfoPanel& PlayerInfoPanel::Build(SceneObject& parent) {
  using namespace theme;
  SceneObject& object = Box(parent, "PlayerInfo", Size);
  object.Add<Image>();  // the gaps can be tapped too
  return object.Add<PlayerInfoPanel>([&](PlayerInfoPanel& panel) {
    panel.levelProgressBar = Progress(object, "LevelProgress", Tone::Blue);
    panel.levelProgressBar->Object().Rect().Place({1, 0.5F}, {132, 44}, {0, 0});
    SceneObject& portrait = Box(object, "Portrait");
    portrait.Rect().Place({0, 0.5F}, {140, 140});
    Picture(portrait, "Shadow", "ui/shadow_round", {190, 190}).Object().Rect().SetAnchoredPosition({0, -10});
    panel.avatar = Face(portrait, "Avatar", 124);
    panel.bg = Picture(portrait, "Frame", "ui/avatar_frame_tint", {144, 144});
    SceneObject& star = Picture(object, "Star", "lobby/level_star", {92, 92}).Object();
    star.Rect().SetAnchoredPosition({6, 0});
    panel.level = Shrinking(Heading(star, "Level", "1", 36));
    panel.level->Object().Rect().Stretch({13, 15, 23, 15});
    GetRewardEffect::AddTo(object, star, "lobby/receive_exp");
  });
}

void PlayerInfoPanel::InitPlayerInfoPanel() {
  const DataManager& data = *DataManager::Instance();
  bg->color = GameData::CurrentRoom()->themeColorActive;
  level->SetText(std::to_string(ShownLevel()));
  // Set before ShowPicture, because in the other order this stock picture could replace the
  // player's own.
  avatar->SetSprite(data.configData->noAvatar);
  Util::ShowPicture(*avatar, data.Profile().userAvatarUrl, data.Profile().isAvatarEmbedded);
}

void PlayerInfoPanel::SetValue(float rewardValue) {
  DataManager& data = *DataManager::Instance();
  const int from = data.GetExpSumToReachLevel(ShownLevel()), to = data.GetExpSumToReachLevel(ShownLevel() + 1);
  // If the shown level starts at 100 and the next at 300, a value of 150 gives (150 - 100) / (300
  // - 100) = 0.25. The clamp holds the bar at full while the experience already belongs to a level
  // that is not yet celebrated. Equal sums give a full bar and avoid a division by zero.
  levelProgressBar->SetValue(to > from ? Clamp01(static_cast<float>(Whole(rewardValue) - from) / static_cast<float>(to - from)) : 1);
}

void PlayerInfoPanel::SetNextLevelProgress(const LevelUpData* levelUpData) {
  DataManager& data = *DataManager::Instance();
  levelProgressBar->SetValue(levelUpData ? 1 : data.GetUserLevelProgress(data.Profile().exp).value);
  level->SetText(std::to_string(levelUpData ? levelUpData->level : data.Profile().level));
}

}  // namespace ludo
