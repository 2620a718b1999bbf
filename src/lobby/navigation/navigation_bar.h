#pragma once

#include "core/ui/view.h"
#include "lobby/navigation/free_item.h"
#include "lobby/navigation/navigation_bar_item.h"

namespace ludo {

// The row of buttons at the foot of the lobby that leads to its main views, one for each feature that the configuration lists for it. The
// views that have a button show the bar, all others hide it. The bar stays hidden until the player has reached the level that unlocks the
// bar itself.
class NavigationBar : public Component {
 public:
  static constexpr float Height = 200;

  static NavigationBar& Build(SceneObject& parent);
  // The lobby's bar; none in the other scenes.
  static NavigationBar* Instance() { return instance->Get(); }

  void OnCreate() override;

  // Shows the bar with the button of this view selected.
  void Show(AView& view);
  void Hide() { contentContainer->SetActive(false); }
  void SetCurrentView(AView& view);
  // Greys out buttons that are locked or not ready, and refreshes the badges of the others.
  void UpdateFeaturesState() { UpdateItemsFeaturesState(); }
  void UpdateItemsFeaturesState();
  // Refreshes the badge of the current view.
  void UpdateNewItemNotification();
  // The feature whose button opens this view; none for a view without a button.
  std::shared_ptr<FeatureData> GetViewFeatureData(const AView& view) const;
  // The first component of type T on a button; none when no button has one.
  template <class T>
  T* GetNavigationBarItem() const {
    for (const auto& item : items)
      if (T* found = item->Object().template Get<T>()) return found;
    return nullptr;
  }
  void InitFreeItem() { freeItem->Init(); }
  void HideFreeItem() { freeItem->HideFreeItem(); }
  void ItemSelected(NavigationBarItem& item);

 private:
  void HighlightItem(const AView& view);
  NavigationBarItem* ItemOf(const AView& view) const;

  inline static AppStatic<Ref<NavigationBar>> instance{};
  Ref<SceneObject> contentContainer;
  // `items[i]` opens the view with the class name `views[i]`, for feature i of the configuration's list.
  std::vector<Ref<NavigationBarItem>> items;
  std::vector<std::string> views;
  Ref<FreeItem> freeItem;
  Ref<AView> currentView;
  OrderedMap<std::shared_ptr<FeatureData>, std::string> featureViews;
};

}  // namespace ludo
