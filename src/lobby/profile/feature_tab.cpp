/*
 * Fills the profile tabs with the player's data each time they are shown. FeatureTab::Show
 * activates the tab and tints its images, and PlayerProfileTab::Show adds the player's details and
 * the next feature to unlock. Separately from that, FitScreen adapts the column to the screen's
 * height.
 */
#include "lobby/profile/feature_tab.h"

#include "core/localisation/format_text.h"
#include "data/data_manager.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "data/records/rooms.h"
#include "data/records/user_profile.h"
#include "platform/device/screen.h"
#include "services/startup/scene_controller.h"
#include "services/util/util.h"

namespace ludo {

void FeatureTab::Show() {
  Object().SetActive(true);
  const RoomData& city = *GameData::CurrentRoom();
  // Takes only the hue from the room and keeps each image's own transparency.
  for (const auto& image : roomActiveColorItems) image->color = city.themeColorActive.WithAlpha(image->color.a);
  for (const auto& image : roomPassiveColorItems) image->color = city.themeColorPassive.WithAlpha(image->color.a);
}

void PlayerLevelProgressView::InitPlayerInfoPanel() {
  DataManager& data = *DataManager::Instance();
  const DataManager::LevelProgress progress = data.GetUserLevelProgress(data.Profile().exp);
  levelProgressBar->SetValue(progress.value);
  levelProgressBarText->SetText(progress.count);
  level->SetText(std::to_string(data.Profile().level));
}

void PlayerProfileTab::OnCreate() {
  editButton->onClick.Add({this, [] { SceneController::Instance()->EditProfile(nullptr, false); }});
  Screen::Changed().Add({this, &PlayerProfileTab::FitScreen});
  // The event reports only later changes, so the first fit is made here.
  FitScreen();
}

void PlayerProfileTab::FitScreen() {
  const Vec2 size = Object().Rect().Size();
  column->Rect().SetSize({size.x, std::max(size.y, neededHeight)});
  // With 800 available and 1000 needed, the column keeps its height of 1000 and is scaled by 0.8,
  // which fills exactly 800. With 1200 available it grows to 1200 and the scale stays at 1.
  column->SetLocalScale(std::min(1.0F, size.y / neededHeight));
}

void PlayerProfileTab::Show() {
  // The base call makes the tab active and applies the colours.
  FeatureTab::Show();
  const DataManager& data = *DataManager::Instance();
  const UserProfile& user = data.Profile();
  playerName->SetText(Util::ShownName(user.playerName));
  progressContainer->InitPlayerInfoPanel();
  userID->SetText("ID: " + user.UserPublicId());
  // Null when no further feature is coming. The picture is then hidden and a general hint takes
  // the place of the level and feature name.
  const auto next = data.GetUpComingFeatureData(user.level);
  featureUnlockImage->Object().SetActive(next != nullptr);
  if (next) {
    Util::ShowPicture(*featureUnlockImage, next->featureImageUrl, next->isIconEmbedded);
    featureUnlockHintText->SetText(FormatText("Reach <color=#2E8BC0>level {0}</color> to unlock <color=#9B26B6>{1}</color>",
                                              {std::to_string(next->unlockLevel), next->featureName}));
  } else {
    featureUnlockHintText->SetText("RECEIVE NEW AWARDS EVERY <color=#2E8BC0>LEVEL UP</color>");
  }
  playerAvatar->SetSprite(data.configData->noAvatar);
  Util::ShowPicture(*playerAvatar, user.userAvatarUrl, user.isAvatarEmbedded);
}

}  // namespace ludo
