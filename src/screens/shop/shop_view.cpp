/*
 * Runs the shop's screen: it keeps the player's amounts up to date, builds a cell for each pack
 * the store knows, and scrolls to the section that was asked for. The handlers for the store
 * follow OnEnable and OnDisable, while the daily gift's timer is followed from Show until Hide or
 * OnDisable. Init builds the cells, and Show then refreshes the gift and the amounts and scrolls
 * one frame later.
 */
#include "screens/shop/shop_view.h"

#include <algorithm>

#include "core/localisation/localization_service.h"
#include "data/cheat_manager.h"
#include "data/data_manager.h"
#include "data/enums/rewards.h"
#include "data/records/config_data.h"
#include "data/records/user_profile.h"
#include "lobby/main/lobby_main_view.h"
#include "lobby/navigation/navigation_bar.h"
#include "net/images/asset_management_service.h"
#include "services/analytics/analytic_events.h"
#include "services/startup/restart_manager.h"
#include "services/util/util.h"

namespace ludo {

void ShopView::OnCreate() {
  AView::OnCreate();
  coins->AddButton().onClick.Add({this, &ShopView::CoinButtonClicked});
  gems->AddButton().onClick.Add({this, &ShopView::GemButtonClicked});
  DataManager::Instance()->onReceivedFromOutside.Add({this, &ShopView::UpdateUserInfo});
}

void ShopView::OnEnable() {
  inAppPurchaseService = InAppPurchaseService::Instance();
  inAppPurchaseService->onInitialized.Add({this, &ShopView::OnInAppPurchaseInitialized});
  inAppPurchaseService->onInitializeFailed.Add({this, &ShopView::OnInAppPurchaseInitializeFailed});
}

// Setting the handler at once credits the purchases that wait. So the whole lobby must have been built by now.
void ShopView::OnStart() { inAppPurchaseService->SetCreditHandler({this, &ShopView::CreditDeliveredPurchase}); }

void ShopView::OnDisable() {
  StopFollowingTimer();
  *RestartManager::ignoreHomeMode = false;  // otherwise it would stay set, because the store's answer doesn't reach the shop any more
  if (!inAppPurchaseService) return;
  // Undoes what OnEnable has added, so that the handlers don't pile up when the view is enabled
  // again.
  inAppPurchaseService->onInitialized.Remove({this, &ShopView::OnInAppPurchaseInitialized});
  inAppPurchaseService->onInitializeFailed.Remove({this, &ShopView::OnInAppPurchaseInitializeFailed});
}

void ShopView::Init() {
  AView::Init();
  AssetManagementService::Instance()->ChangeDownloadDataPriority();
  InitCurrencyItems();
}

void ShopView::Show(Callback<void()> onHideCallback) {
  // The base class gets no callback, because Hide calls the one kept here.
  AView::Show(nullptr);
  onHide = std::move(onHideCallback);
  InitDailyGiftItem(DataManager::Instance()->configData->currentDailyGiftData);
  ShowNavigationBar();
  UpdateUserInfo();
  StartRoutine(NavigateOnceLaidOut());
  // Ends an earlier following first, in case Show is called again without a Hide in between.
  StopFollowingTimer();
  timerService = TimerService::Instance();
  timerService->onDailyGiftTimeChanged.Add({this, &ShopView::UpdateDailyGiftTimerView});
  AnalyticEvents::SendEvent(AnalyticEvents::ShopView);
}

void ShopView::Hide(bool showPrevious) {
  AView::Hide(showPrevious);
  // The field is emptied before the call, so the callback can't run twice for one Show, and a new
  // one set during the call isn't wiped.
  std::exchange(onHide, nullptr)();
  // The chosen section counts for one opening only.
  openOnCategory = ShopCategory::Default;
  StopFollowingTimer();
}

void ShopView::ShowNavigationBar() { NavigationBar::Instance()->Show(*this); }

void ShopView::UpdateUserInfo() {
  const UserProfile& user = DataManager::Instance()->Profile();
  coins->SetValue(static_cast<float>(user.coins));
  gems->SetValue(static_cast<float>(user.gems));
  // The lobby shows the same amounts, so it is refreshed too, but only while it is visible.
  if (auto* lobby = viewManager->Get<LobbyMainView>(); lobby && lobby->IsShowing()) lobby->UpdateUserInfo();
}

void ShopView::ShowProblemDialog(EUnexpectedProblemType type, std::string title, std::string description) {
  DialogManager::Instance()->Show<ProblemExplanationDialog>(
      ProblemExplanationDialog::ConstructParameters(std::move(title), std::move(description), type, LocalizationService::Ok, nullptr));
}

// --- the packs ---

void ShopView::InitCurrencyItems() {
  DataList<CurrencyData> packs;
  for (const auto& pack : DataManager::Instance()->configData->currenciesData) {
    const StoreProduct* product = InAppPurchaseService::Instance()->GetProduct(pack->productId);
    // A pack that the store doesn't know has no price to show and is left out.
    if (!product) continue;
    // Writes into the shared record, so a dialog that gets the same pack shows the store's price
    // too.
    pack->SetLocalizedPrice(static_cast<float>(product->localizedPrice), product->isoCurrencyCode);
    packs.push_back(pack);
  }
  CreateCurrencyItems(packs);
}

void ShopView::CreateCurrencyItems(const DataList<CurrencyData>& packs) {
  const auto sections = {&gemSection, &coinSection, &chestSection};
  // Clearing first lets this run again with a new list without doubling the cells.
  for (PackSection* section : sections) Util::RemoveObjectsAndClearList(section->items);
  for (const auto& pack : packs) {
    // Whatever is neither coins nor gems goes to the chests.
    PackSection& section = pack->type == RewardType::Coin ? coinSection : pack->type == RewardType::Gem ? gemSection : chestSection;
    ShopItem& item = shopItemTemplate.Instantiate(*section.grid);
    item.Object().SetName(pack->productId);
    item.InitCurrencyItem(pack, {this, &ShopView::CurrencyItemClicked});
    section.items.emplace_back(item);
  }
  // A section without cells is hidden with its whole container.
  for (PackSection* section : sections) section->container->SetActive(!section->items.empty());
}

// --- scrolling ---

SceneObject* ShopView::GetCategoryRectTransform(ShopCategory category) const {
  switch (category) {
    case ShopCategory::Chest:
      return chestSection.container.Get();
    case ShopCategory::DailyGift:
      return dailyGiftContainer.Get();
    case ShopCategory::Gem:
      return gemSection.container.Get();
    case ShopCategory::Coin:
      return coinSection.container.Get();
    case ShopCategory::Default:
      break;
  }
  return nullptr;
}

Routine ShopView::NavigateOnceLaidOut() {
  // Show has only just filled the view, so the scrolling waits a frame. The category is read after
  // the wait, so one set right after Show still counts.
  co_yield NextFrame();
  NavigateShopToCategory(openOnCategory);
}

void ShopView::NavigateShopToCategory(ShopCategory category) {
  // The sizes and positions read below are right only once the layout is up to date.
  Layout::RebuildNow(*scrollRect->content);
  SceneObject* section = GetCategoryRectTransform(category);
  const float scrollable = scrollRect->content->Rect().Size().y - scrollRect->Object().Rect().Size().y;
  // The position 1 is the top. It is used when there is no section to go to, and when the content
  // fits the window, where the division below would have no sensible divisor.
  if (!section || scrollable <= 0) return scrollRect->SetVerticalPosition(1);
  // With content of 3000 in a window of 1800, 1200 can be scrolled. A section at -600 gives 1 -
  // 600 / 1200 = 0.5. One at -1500 is limited to 1200 and gives 0, the very bottom.
  scrollRect->SetVerticalPosition(1 - std::min(-section->Rect().AnchoredPosition().y, scrollable) / scrollable);
}

void ShopView::AddButtonClicked(ShopCategory category) {
  // With cheats on, the button only refreshes the amounts and the list stays where it is.
  if (CheatManager::Instance()->CheatsEnabled())
    UpdateUserInfo();
  else
    NavigateShopToCategory(category);
}

}  // namespace ludo
