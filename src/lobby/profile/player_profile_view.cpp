/*
 * Runs the profile screen: a row of tabs made anew at each Show, and below it the panel of the
 * chosen tab. featureTabs links a feature to its panel, and TabChanged uses it to hide the old
 * panel and show the new one. The callback given to Show is kept until Hide calls it.
 */
#include "lobby/profile/player_profile_view.h"

#include "core/localisation/localization_service.h"
#include "data/data_manager.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "lobby/navigation/navigation_bar.h"
#include "match/board/board_backdrop.h"
#include "platform/device/device.h"
#include "services/util/util.h"

namespace ludo {

void PlayerProfileView::OnCreate() {
  AView::OnCreate();
  closeButton->onClick.Add({this, [this] { Hide(true); }});
  appVersionText->SetText(LocalizationService::Version);
  appVersionNumber->SetText(Device::AppVersion());
}

void PlayerProfileView::Show(Callback<void()> onHideCallback) {
  AView::Show(nullptr);
  onHide = std::move(onHideCallback);
  // Must come before InitTabs, which already looks up the first tab's panel.
  featureTabs[DataManager::Instance()->configData->playerProfileFeature] = *playerProfileTab;
  InitTabs();
  // A room without a skyline leaves the present background in place.
  if (SpritePtr skyline = BoardBackdrop::SkylineOf(*GameData::CurrentRoom())) background->SetSprite(std::move(skyline));
  Util::AlignBackgroundSprite(*background, background->Object().Rect());
  NavigationBar::Instance()->Hide();
}

void PlayerProfileView::Hide(bool showPrevious) {
  AView::Hide(showPrevious);
  // The member is emptied before the call, so the callback runs once and may set a new one by
  // showing the view again.
  std::exchange(onHide, nullptr)();
}

void PlayerProfileView::RefreshPlayer() {
  if (IsShowing() && playerProfileTab->IsActive()) playerProfileTab->Show();
}

bool PlayerProfileView::CheckFeatureUnlocked(const FeatureData& feature) { return DataManager::Instance()->IsFeatureUnlocked(feature); }

void PlayerProfileView::InitTabs() {
  Util::RemoveObjectsAndClearList(playerProfileTabItems);
  const DataList<FeatureData>& features = DataManager::Instance()->configData->playerProfileViewFeatures;
  for (const auto& feature : features) {
    if (!CheckFeatureUnlocked(*feature)) continue;
    PlayerProfileTabItem& tab = tabTemplate.Instantiate(*tabsGrid);
    tab.Init(feature, *tabsToggleGroup, feature == features.front(), {this, &PlayerProfileView::TabChanged});
    playerProfileTabItems.emplace_back(tab);
  }
  // If the first configured feature is locked, no tab was created as selected, and this still
  // opens the first available one.
  if (!playerProfileTabItems.empty()) TabChanged(*playerProfileTabItems.front());
}

void PlayerProfileView::TabChanged(PlayerProfileTabItem& tab) {
  // Hiding comes before showing, so choosing the same tab twice leaves its panel visible. A
  // feature without a panel only changes the row's colour.
  if (const auto before = selectedTab ? featureTabs.Get(selectedTab->Data()) : nullptr) before->Hide();
  selectedTab = tab;
  tabRowColorImage->color = tab.Data()->featureColor;
  if (const auto panel = featureTabs.Get(tab.Data())) panel->Show();
}

}  // namespace ludo
