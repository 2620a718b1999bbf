#pragma once

#include "core/ui/view.h"
#include "lobby/profile/feature_tab.h"
#include "lobby/profile/player_profile_tab_item.h"
#include "platform/object/build.h"
#include "platform/ui/button.h"

namespace ludo {

// The player's profile on a whole screen, with a tab for each feature that the configuration lists for it. The player can only open it from
// the navigation bar, and only if the configuration puts the profile there.
class PlayerProfileView : public AView {
 public:
  static PlayerProfileView& Build(SceneObject& parent);

  void OnCreate() override;
  // The callback runs once, when the view hides.
  void Show(Callback<void()> onHideCallback) override;
  void Hide(bool showPrevious) override;
  void TabChanged(PlayerProfileTabItem& tab);
  static bool CheckFeatureUnlocked(const FeatureData& feature);
  // Shows the name and the picture that the player has just chosen.
  void RefreshPlayer();

 private:
  void InitTabs();

  Ref<SceneObject> tabsGrid;
  Template<PlayerProfileTabItem> tabTemplate{&PlayerProfileTabItem::Build};
  Ref<ToggleGroup> tabsToggleGroup;
  Ref<Image> tabRowColorImage, background;
  Ref<PlayerProfileTab> playerProfileTab;
  Ref<Button> closeButton;
  Ref<Label> appVersionText, appVersionNumber;

  OrderedMap<std::shared_ptr<FeatureData>, Ref<FeatureTab>> featureTabs;  // a feature may have none
  std::vector<Ref<PlayerProfileTabItem>> playerProfileTabItems;
  Ref<PlayerProfileTabItem> selectedTab;
  Callback<void()> onHide;
};

}  // namespace ludo
