/*
 * Runs the bubble as a routine that alternates between hidden and shown until its count is used
 * up. Hiding the bubble also stops the routine.
 */
#include "lobby/navigation/free_item.h"

#include "core/singletons/coroutine_runner.h"
#include "core/ui/popup_manager.h"
#include "data/data_manager.h"
#include "data/records/user_data.h"
#include "lobby/navigation/navigation_bar.h"
#include "screens/shop/shop_view.h"

namespace ludo {

void FreeItem::Init() {
  UpdateFreeItemState();
  // Set after the routine is started, because Appear skips its first wait only if the count is 0
  // when it begins.
  appearCount = appearingCount;
}

void FreeItem::UpdateFreeItemState() {
  NavigationBar::Instance()->UpdateItemsFeaturesState();
  // Stops the earlier routine, so that two never drive the same bubble.
  HideFreeItem();
  if (DataManager::Instance()->userData->DailyGiftRemainingTime() > 0 || appearingCount <= 0) return;
  freeItemRoutine = SceneCoroutineRunner::Instance()->StartRoutine(Appear());
}

Routine FreeItem::Appear() {
  do {
    if (appearCount > 0) co_yield Seconds(freeItemAppearTime);
    // An open popup suppresses the bubble without using up an appearance.
    if (!PopupManager::Instance()->IsAnyPopUpOpened()) {
      container->SetActive(true);
      appearCount--;
    }
    co_yield Seconds(freeItemDisappearTime);
    container->SetActive(false);
  } while (appearCount > 0);
}

void FreeItem::HideFreeItem() {
  container->SetActive(false);
  SceneCoroutineRunner::Instance()->StopRoutine(freeItemRoutine);
}

void FreeItem::ItemClick() {
  // If the shop is not ready, the tap only shows a message and the bubble carries on.
  if (shopBarItem->IsItemReady()) HideFreeItem();
  shopBarItem->OpenShop(ShopCategory::DailyGift);
}

}  // namespace ludo
