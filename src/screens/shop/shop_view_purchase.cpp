/*
 * Carries a purchase from the tap on a pack to the reward, by two routes. CurrencyItemClicked
 * stores the pack and its rewards in fields and asks the store to sell it; BuyProductCallback uses
 * those fields when the store answers. CreditDeliveredPurchase handles a purchase that arrives
 * outside this exchange, and rebuilds the reward from the pack. Both routes can end in
 * GivePurchase, where a ledger entry under the transaction's id lets only the first of them pay.
 */
#include "screens/shop/shop_view.h"

#include "accounts/parting_saves.h"
#include "core/localisation/localization_service.h"
#include "core/localisation/localize.h"
#include "core/ui/info_dialog.h"
#include "core/ui/no_internet.h"
#include "core/ui/toast_message_manager.h"
#include "data/data_manager.h"
#include "data/enums/rewards.h"
#include "data/game_data.h"
#include "data/models/content_models.h"
#include "data/models/user_models.h"
#include "data/records/config_data.h"
#include "data/records/user_data.h"
#include "lobby/main/game_lobby_controller.h"
#include "lobby/main/lobby_main_view.h"
#include "persistence/cache/grant_ledger.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/base/errors.h"
#include "platform/record/json_value.h"
#include "platform/record/record_json.h"
#include "platform/scene/particles.h"
#include "services/ads/ads_manager.h"
#include "services/analytics/analytic_events.h"
#include "services/attribution/mmp_service.h"
#include "services/error_reporting/error_reporting_service.h"
#include "services/sound/sound_manager.h"
#include "services/startup/restart_manager.h"
#include "services/util/util.h"

namespace ludo {
namespace {

// Remembers the contents of a pack. A payment can take days, and the shop may no longer have the pack when the payment arrives.
void KeepBoughtPack(const CurrencyData& pack) {
  // The copy holds just what a later reward and its report need. It is stored under the product's
  // id, so there is one copy for each product, not one for each purchase.
  CurrencyDataModel kept;
  kept.ProductId = pack.productId;
  kept.Type = static_cast<int>(pack.type);
  kept.Value = pack.value;
  kept.Price = pack.Price;
  PreferenceManager::SetBoughtPack(pack.productId, WriteJson(kept));
}

// The configuration goes first, so a pack that it still lists counts with its present value; the
// kept copy serves packs that have gone from it. The result is null if neither knows the product.
// BuyProductCallback then throws, and CreditDeliveredPurchase returns false.
std::shared_ptr<CurrencyData> FindBoughtPack(const std::string& productId) {
  if (auto pack = DataManager::Instance()->configData->FindPack(productId)) return pack;
  const std::string kept = PreferenceManager::GetBoughtPack(productId);
  return kept.empty() ? nullptr : std::make_shared<CurrencyData>(*ReadRecord<CurrencyDataModel>(std::string_view(kept)));
}

}  // namespace

void ShopView::OnInAppPurchaseInitialized() { Log::Info("On In App Purchase Initialized Succeeded!"); }

void ShopView::OnInAppPurchaseInitializeFailed(InitializationFailureReason reason, const std::string& message) {
  ErrorReportingService::Notify("On In App Purchase Initialize Failed : " + EnumName(reason) + " " + message);
}

void ShopView::CurrencyItemClicked(ShopItem& item) {
  using Parameter = AnalyticEvents::ParametrType;
  if (!Util::IsInternetReachable()) return ShowNoInternet();
  *RestartManager::ignoreHomeMode = true;
  // Stays up until BuyProductCallback hides it, so each path through the store has to end in that
  // callback.
  GameLobbyController::Instance()->ShowLoadingOverlay();
  purchasedItemRewards = item.Rewards();
  lastBoughtCurrencyData = item.CurrCurrencyData();
  const CurrencyData& pack = *item.CurrCurrencyData();
  // Done before the store is asked, so that the copy already exists if the game is closed while
  // the payment is under way.
  KeepBoughtPack(pack);
  AnalyticEvents::SendEvent(AnalyticEvents::PurchaseInitiated, {{Parameter::Product_id, pack.productId},
                                                                {Parameter::Price, pack.localizedPrice},
                                                                {Parameter::Value, pack.Price},
                                                                {Parameter::Currency, pack.CurrencyIso},
                                                                {Parameter::Quantity, pack.value}});
  InAppPurchaseService::Instance()->BuyProduct(pack.productId, {this, &ShopView::BuyProductCallback});
}

void ShopView::BuyProductCallback(const std::string& productId, EBuyProductResult result, const std::string& transactionId) {
  using Parameter = AnalyticEvents::ParametrType;
  *RestartManager::ignoreHomeMode = false;
  // The overlay goes before the lookup below can throw, otherwise the lobby would stay covered.
  GameLobbyController::Instance()->HideLoadingOverlay();
  // The pack of the last tap counts only if it is the product that the store reports. If the
  // player last tapped pack A and the answer is for B, B is looked up instead.
  if (!lastBoughtCurrencyData || lastBoughtCurrencyData->productId != productId) lastBoughtCurrencyData = FindBoughtPack(productId);
  if (!lastBoughtCurrencyData) throw InvalidOperationError("The shop has no pack " + productId);
  // Refers to the object that lastBoughtCurrencyData holds, so that field must not be reassigned
  // in the rest of this function.
  const CurrencyData& pack = *lastBoughtCurrencyData;
  const StoreProduct* known = InAppPurchaseService::Instance()->GetProduct(productId);
  // This is a copy, so the changes below don't touch the store's own record. A product that the
  // store doesn't know is put together from the pack, which gives the reports a currency and a
  // price.
  StoreProduct product = known ? *known : StoreProduct{{productId}, false, "", pack.CurrencyIso, pack.localizedPrice, "", ""};
  product.transactionId = transactionId;
  if (result != EBuyProductResult::Succeeded) product.receipt.clear();  // this receipt belongs to an earlier purchase

  AnalyticsParameters parameters{{Parameter::OrderId, OrderId(product)},  {Parameter::Product_id, productId},
                                 {Parameter::Price, pack.localizedPrice}, {Parameter::Value, pack.Price},
                                 {Parameter::Quantity, pack.value},       {Parameter::Currency, product.isoCurrencyCode}};
  const bool isPending = result == EBuyProductResult::ExistingPurchasePending;
  if (isPending)  // otherwise the player might think that it has failed, and buy again
    InfoDialog::Tell(Localize::GetText("!!PURCHASE_PENDING_TITLE"), Localize::GetText("!!PURCHASE_PENDING"));
  if (result == EBuyProductResult::Succeeded) {
    // The exchange empties the field, so a second callback can't hand out the same contents. If no
    // contents were set, GivePurchase gives nothing and returns false.
    GivePurchase(product, pack, std::exchange(purchasedItemRewards, {}));
    parameters.emplace_back(Parameter::Status, "Succeeded");
  } else {
    if (!isPending)
      ShowProblemDialog(EUnexpectedProblemType::UnexpectedError, LocalizationService::PurchaseFailed,
                        LocalizationService::PurchaseFailedDescription);
    parameters.emplace_back(Parameter::FailedReason, AnalyticEvents::ParametersValue::UserCancled);
    parameters.emplace_back(Parameter::Status, AnalyticEvents::ParametersValue::Failed);
  }
  AnalyticEvents::SendEvent(AnalyticEvents::PurchaseCompleted, std::move(parameters));
}

bool ShopView::GivePurchase(const StoreProduct& product, const CurrencyData& pack, const DataList<RewardData>& rewards) {
  if (rewards.empty()) return false;  // `CreditDeliveredPurchase` is called next, and gives the purchase
  // If transaction T1 comes first through the callback and then as a delivery, the second call
  // finds its entry and skips the function. It also returns before the events, the counters and
  // the attribution report, so none of them counts T1 twice.
  const bool isNew = GrantLedger::GrantOnce(GrantLedger::Purchase(product.transactionId), [&] {
    AdsManager::Instance()->UpdateAdBreakTimer(EForcedAdBreakType::Purchase, pack.Price);
    DataManager::Instance()->Receive("purchase-" + product.transactionId, rewards);
  });
  if (!isNew) return false;
  for (const auto& reward : rewards)
    AnalyticEvents::SendRewardEvent(*reward, EnumName(reward->rewardType), AnalyticEvents::ParametersValue::InAppPurchase, "", "");
  // Needed even when the shop is hidden, as the celebration below is only for a shop that is on
  // screen.
  UpdateUserInfo();
  if (IsShowing()) CelebratePurchase(rewards);
  MMPService::SendInAppPurchase(product.definition.Id, product.localizedPrice, product.isoCurrencyCode);
  return true;
}

void ShopView::CelebratePurchase(const DataList<RewardData>& rewards) {
  for (const auto& reward : rewards) {
    GetRewardEffect* counter = GetRewardTargetObject(reward->rewardType);
    if (!counter) continue;
    counter->Initialize(nullptr);
    // The balance already includes the purchase, because GivePurchase calls this after the grant.
    // With 1200 coins before and a pack of 500, the counter is told 1700 and 500.
    counter->Show(DataManager::Instance()->userData->GetUserRewards(reward->rewardType), reward->rewardValue);
  }
  SceneObject& confetti = BuildEffect(*viewContainer, "result/confetti");
  confetti.SetLocalPosition({0, -300});
  confetti.DestroyAfter(3);
  SoundManager::Instance()->Play(SoundManager::RewardsGivenSoundID, false);
}

// Sends a purchase to the player who paid for it but has left this device. The backend gives it to them on the device on which they log in.
static void SendToBuyer(const StoreProduct& product, const DataList<RewardData>& rewards) {
  // Uses the same ledger key as GivePurchase, so a transaction is either given on this device or
  // sent to its buyer, but not both.
  GrantLedger::GrantOnce(GrantLedger::Purchase(product.transactionId), [&] {
    Journal journal;
    // The save carries the purchase as a journal entry with amounts to add, not as a balance,
    // since the buyer's present balance isn't known here.
    journal.Add("purchase-" + product.transactionId, RewardData::AmountsOf(rewards), 0);
    const auto save = std::make_shared<UserDataModel>();  // it has no save number, so it can't replace a newer record
    save->Id = product.buyer;
    save->Level = 1;
    save->Unheard = journal.unheard;
    PartingSaves::Keep(save);
  });
  // Stands outside the ledger's function, so it also runs when the purchase was recorded earlier,
  // and a save that is still kept gets another attempt. The caller doesn't wait for the outcome.
  PartingSaves::Deliver().RunWithoutAwait();
}

bool ShopView::CreditDeliveredPurchase(const StoreProduct& product) {
  const auto pack = FindBoughtPack(product.definition.Id);
  // Nothing has been written to the ledger yet, so the same purchase can still be credited when it
  // is delivered again.
  if (!pack) {
    Log::Warning("A paid purchase waits for its pack to be configured again: " + product.definition.Id);
    return false;
  }
  // The reward comes from the pack, because purchasedItemRewards may be empty or belong to another
  // purchase.
  const auto reward = std::make_shared<RewardData>();
  reward->Init(pack->type, pack->value);
  // If the buyer has left this device and has a log-in, the purchase is sent to them. A buyer without a log-in can't come back, so the
  // present player gets it.
  if (product.buyer != PreferenceManager::GetUserId() && PartingSaves::HasLeft(product.buyer))
    SendToBuyer(product, {reward});
  else if (GivePurchase(product, *pack, {reward}))
    ToastMessageManager::Instance()->ShowToastMassage(Localize::GetText("!!PURCHASE_ARRIVED"));
  // Asks the ledger rather than reporting what happened above. For a purchase credited earlier
  // GivePurchase returns false, but the ledger still knows the transaction.
  return GrantLedger::IsSafe(GrantLedger::Purchase(product.transactionId));
}

std::string ShopView::OrderId(const StoreProduct& product) {
  // A receipt has several layers of JSON, each stored as text in the one around it.
  std::string text = product.receipt;
  try {
    // Each pass replaces the text with one member of it: first the receipt's Payload, then the
    // json inside that, and finally the orderId. The order of the names is therefore the order of
    // the layers. A missing member or unreadable text throws, and the transaction's id is used
    // instead.
    for (const char* member : {"Payload", "json", "orderId"}) text = JsonValue::Parse(text)[member].ToScalar().AsText().value();
    return text;
  } catch (const std::exception&) {
    return product.transactionId;
  }
}

}  // namespace ludo
