/*
 * Keeps the row of buttons in step with the current view and opens views on a tap. A view is
 * matched to its button through its class name, which leads to a feature in featureViews and from
 * there to the item. Build must have filled items and views before OnCreate pairs them with the
 * configured features.
 */
#include "lobby/navigation/navigation_bar.h"

#include "core/localisation/localization_service.h"
#include "core/ui/toast_message_manager.h"
#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "services/startup/timer_service.h"

namespace ludo {

void NavigationBar::OnCreate() {
  // The first bar stays the instance, and a later one removes itself before it registers anything.
  if (Instance()) return Object().DestroyNow();
  *instance = *this;
  const DataList<FeatureData>& features = DataManager::Instance()->configData->navigationBarFeatures;
  // Relies on Build having added the items and views in the order of this same list.
  for (size_t i = 0; i < items.size(); i++) {
    items[i]->Initialize(features[i], {this, &NavigationBar::ItemSelected});
    featureViews[features[i]] = views[i];
  }
  TimerService::Instance()->onDailyGiftReady.Add({this, &NavigationBar::UpdateFeaturesState});
}

void NavigationBar::Show(AView& view) {
  const DataManager& data = *DataManager::Instance();
  if (!data.IsFeatureUnlocked(*data.configData->navigationBarFeature)) return;
  contentContainer->SetActive(true);
  SetCurrentView(view);
  // Comes after the selection, because a selected button counts as unlocked.
  UpdateItemsFeaturesState();
}

void NavigationBar::SetCurrentView(AView& view) {
  currentView = view;
  HighlightItem(view);
  HideFreeItem();
}

void NavigationBar::UpdateItemsFeaturesState() {
  for (const auto& item : items) item->UpdateFeatureState();
}

void NavigationBar::UpdateNewItemNotification() {
  if (NavigationBarItem* item = currentView ? ItemOf(*currentView) : nullptr) item->UpdateNewItemNotification();
}

std::shared_ptr<FeatureData> NavigationBar::GetViewFeatureData(const AView& view) const {
  for (const auto& [feature, viewName] : featureViews)
    if (viewName == ClassNameOf(view)) return feature;
  return nullptr;
}

NavigationBarItem* NavigationBar::ItemOf(const AView& view) const {
  const auto feature = GetViewFeatureData(view);
  for (auto item = items.rbegin(); item != items.rend(); ++item)
    if ((*item)->FeatureData() == feature) return item->Get();
  return nullptr;
}

void NavigationBar::HighlightItem(const AView& view) {
  // Null for a view without a button, in which case every button is deselected.
  const NavigationBarItem* selected = ItemOf(view);
  for (const auto& item : items) {
    if (item.Get() == selected)
      item->Select();
    else
      item->Deselect();
  }
}

void NavigationBar::ItemSelected(NavigationBarItem& item) {
  const std::string& viewName = featureViews.At(item.FeatureData());
  const AView* current = ViewManager::Instance()->CurrentView();
  // A tap on the button of the view that is already showing does nothing.
  if (current && current->IsShowing() && ClassNameOf(*current) == viewName) return;
  if (!DataManager::Instance()->IsFeatureUnlocked(*item.FeatureData()))
    return ToastMessageManager::Instance()->ShowToastMassage(LocalizationService::ComingSoon);
  // Checked after the lock, so a button that is both locked and not ready gives the "coming soon"
  // message.
  if (!item.IsItemReady()) return item.SayNotReady();
  ViewManager::Instance()->Change(viewName);
}

}  // namespace ludo
