/*
 * Holds the state of a navigation button and turns it into its look. Whether the button is grey
 * depends on the feature's lock, the selection and isItemReady, and its width and name depend on
 * the selection alone. ShopBarItem adds a wait for the store and opens the shop at a given
 * section.
 */
#include "lobby/navigation/navigation_bar_item.h"

#include <algorithm>

#include "core/localisation/format_text.h"
#include "core/localisation/localization_service.h"
#include "core/ui/toast_message_manager.h"
#include "core/ui/view.h"
#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "screens/shop/shop_view.h"
#include "services/purchases/in_app_purchase_service.h"

namespace ludo {

void NavigationBarItem::Initialize(std::shared_ptr<ludo::FeatureData> feature, Callback<void(NavigationBarItem&)> onClick) {
  isItemReady = true;
  featureData = std::move(feature);
  onClickHandler = std::move(onClick);
  notificationIcon->SetActive(false);
}

void NavigationBarItem::UpdateFeatureState() {
  // The player can reach some views in other ways, before the level that unlocks their button. The selected button is never grey.
  const bool isUnlocked = isSelected || DataManager::Instance()->IsFeatureUnlocked(*featureData), isOpen = isUnlocked && isItemReady;
  iconImage->color = isOpen ? colors::White : Color{0.5F, 0.5F, 0.5F, 1};
  lockIcon->SetActive(!isUnlocked);
  if (isOpen) UpdateNewItemNotification();
}

void NavigationBarItem::UpdateNewItemNotification() {
  notificationIcon->SetActive(showNotificationIcon && featureData->GetNewFeaturesCount() > 0);
}

void NavigationBarItem::SetSelected(bool selected) {
  // Stores the new state and stops if nothing changed, so that selecting a button again does not
  // restart its animation.
  if (std::exchange(isSelected, selected) == selected) return;
  background->SetSprite(selected ? selectedSprite : deSelectedSprite);
  itemText->Object().SetActive(selected);
  animator->SetBool("IsSelected", selected);
  const auto widen = [this](float width) { layoutElement->SetMin({width, -1}); };
  widening.Kill();
  // Starts from the present width, so a reversal is smooth: a button caught at 60 on its way to
  // 110 shrinks from 60 to 0. A negative minimum is taken as 0.
  widening = Tween(*this).Append(tween::Value(std::max(layoutElement->Min().x, 0.0F), selected ? selectedMinWidth : 0, 0.2, {this, widen}));
}

void NavigationBarItem::SayNotReady() const {
  ToastMessageManager::Instance()->ShowToastMassage(FormatText(LocalizationService::FeatureNotReady, {featureData->featureName}));
}

void ShopBarItem::Initialize(std::shared_ptr<ludo::FeatureData> feature, Callback<void(NavigationBarItem&)> onClick) {
  NavigationBarItem::Initialize(std::move(feature), std::move(onClick));
  // Must follow the base call, which sets the flag to true.
  isItemReady = false;
  InAppPurchaseService& store = *InAppPurchaseService::Instance();
  // The store may have finished before this button exists, and then there is no event left to wait
  // for.
  if (store.IsPurchasingInitialized())
    SetReady();
  else
    store.onInitialized.Add({this, &ShopBarItem::SetReady});
}

void ShopBarItem::SetReady() {
  isItemReady = true;
  UpdateFeatureState();
}

void ShopBarItem::OpenShop(ShopCategory category) {
  if (!isItemReady) return SayNotReady();
  DataManager::Instance()->configData->SetCurrentDailyGiftData();
  ViewManager& views = *ViewManager::Instance();
  // The section is chosen before the change of view, so that it is already set when the shop
  // opens.
  views.Get<ShopView>()->SetOpenCategory(category);
  views.Change<ShopView>();
}

}  // namespace ludo
