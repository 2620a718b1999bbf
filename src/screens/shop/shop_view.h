#pragma once

#include "core/ui/problem_explanation_dialog.h"
#include "core/ui/view.h"
#include "lobby/main/player_reward_panel.h"
#include "platform/ui/scroll_view.h"
#include "screens/shop/daily_gift_item.h"
#include "screens/shop/shop_item.h"
#include "services/purchases/in_app_purchase_service.h"
#include "services/startup/timer_service.h"

namespace ludo {

enum class ShopCategory { Default, Chest, DailyGift, Gem, Coin };

// The lobby's shop: the daily gift, and those packs of the configuration that the store sells. It runs a purchase from the tap to the
// reward. It also credits purchases that the store delivers later, even while the shop isn't shown. All purchases go through `GrantLedger`,
// so that none is credited twice.
class ShopView : public AView, public IRewardTargetProvider {
 public:
  static ShopView& Build(SceneObject& parent);

  // The section at which the shop opens next time. Set it before changing to the shop.
  ShopCategory openOnCategory = ShopCategory::Default;
  void SetOpenCategory(ShopCategory category) { openOnCategory = category; }

  void OnCreate() override;
  void OnStart() override;
  void OnEnable() override;
  void OnDisable() override;
  // Builds the packs that the store offers when the shop is first shown.
  void Init() override;
  void Show(Callback<void()> onHideCallback) override;
  void Hide(bool showPrevious) override;

  void UpdateUserInfo();
  void NavigateShopToCategory(ShopCategory category);
  // The section of a category; none for `Default`.
  SceneObject* GetCategoryRectTransform(ShopCategory category) const;

  // --- buying ---
  void CurrencyItemClicked(ShopItem& item);
  // Sets the contents of the purchase in progress. Needed for a purchase that doesn't begin with a tap on a cell.
  void UpdatePurchaseRewards(DataList<RewardData> rewards) { purchasedItemRewards = std::move(rewards); }
  void BuyProductCallback(const std::string& productId, EBuyProductResult result, const std::string& transactionId);
  // The store's order number from the receipt, or the transaction's id if the receipt has none.
  static std::string OrderId(const StoreProduct& product);

  // --- the daily gift ---
  void OpenDailyGiftPreview();
  // Gives the gift at once, unless today's has been taken. Then tells the backend, whose countdown to the next gift replaces the device's.
  Task<> DailyGiftItemClicked(std::shared_ptr<DailyGiftData> gift, bool doubled);

  GetRewardEffect* GetRewardTargetObject(RewardType type) override { return collectedRewardsTargets.Get(type).Get(); }
  GetRewardEffect* GetRewardTargetObject(CollectionItemType, const std::string&) override { return nullptr; }

 private:
  // A heading over a grid of packs; hidden while it has none.
  struct PackSection {
    Ref<SceneObject> container, grid;
    std::vector<Ref<ShopItem>> items;
  };

  void BuildHeader(SceneObject& safe);
  void BuildSections(SceneObject& safe);

  void InitCurrencyItems();
  void CreateCurrencyItems(const DataList<CurrencyData>& packs);
  void InitDailyGiftItem(const std::shared_ptr<DailyGiftData>& gift);
  void ShowNavigationBar();
  Routine NavigateOnceLaidOut();
  void CoinButtonClicked() { AddButtonClicked(ShopCategory::Coin); }
  void GemButtonClicked() { AddButtonClicked(ShopCategory::Gem); }
  void AddButtonClicked(ShopCategory category);
  static void ShowProblemDialog(EUnexpectedProblemType type, std::string title, std::string description);

  void OnInAppPurchaseInitialized();
  void OnInAppPurchaseInitializeFailed(InitializationFailureReason reason, const std::string& message);
  // Gives the player a purchase. False if the player already had it, or if `rewards` is empty.
  bool GivePurchase(const StoreProduct& product, const CurrencyData& pack, const DataList<RewardData>& rewards);
  // Shows confetti, and lets the counters jump up to the new balances.
  void CelebratePurchase(const DataList<RewardData>& rewards);
  bool CreditDeliveredPurchase(const StoreProduct& product);

  void StartDailyGiftCountdown();
  void UpdateDailyGiftTimerView();
  void StopFollowingTimer();
  void ShowRewardDistributeDialog(DataList<RewardData> rewards);
  void HideRewardDistributeDialog();

  RewardObjectDictionary collectedRewardsTargets;
  Ref<PlayerRewardPanel> coins, gems;
  Ref<ScrollView> scrollRect;
  PackSection coinSection, gemSection, chestSection;
  Ref<SceneObject> dailyGiftContainer, dailyGiftItemParent;
  Template<ShopItem> shopItemTemplate{&ShopItem::Build};
  Template<DailyGiftItem> dailyGiftItemTemplate{&DailyGiftItem::Build};

  Ref<DailyGiftItem> dailyGiftItem;
  DataList<RewardData> purchasedItemRewards;
  std::shared_ptr<CurrencyData> lastBoughtCurrencyData;
  Callback<void()> onHide;
  Ref<InAppPurchaseService> inAppPurchaseService;
  Ref<TimerService> timerService;
};

}  // namespace ludo
