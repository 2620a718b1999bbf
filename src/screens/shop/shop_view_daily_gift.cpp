#include "screens/shop/shop_view.h"

#include "core/ui/no_internet.h"
#include "data/data_manager.h"
#include "data/enums/rewards.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "data/records/user_data.h"
#include "lobby/navigation/navigation_bar.h"
#include "lobby/rewards/reward_distribute_dialog.h"
#include "net/backend/request_manager.h"
#include "persistence/cache/cache_service.h"
#include "screens/shop/daily_gift_item_preview_dialog.h"
#include "screens/shop/shop_item_preview.h"
#include "services/analytics/analytic_events.h"
#include "services/util/util.h"

namespace ludo {

void ShopView::InitDailyGiftItem(const std::shared_ptr<DailyGiftData>& gift) {
  if (dailyGiftItem) dailyGiftItem->Object().DestroyNow();
  dailyGiftContainer->SetActive(gift != nullptr);
  if (!gift) return;
  dailyGiftItem = dailyGiftItemTemplate.Instantiate(*dailyGiftItemParent);
  dailyGiftItem->Init(gift, {this, &ShopView::OpenDailyGiftPreview});
}

void ShopView::UpdateDailyGiftTimerView() {
  if (dailyGiftItem) dailyGiftItem->UpdateState();
}

void ShopView::StopFollowingTimer() {
  if (timerService) timerService->onDailyGiftTimeChanged.Remove({this, &ShopView::UpdateDailyGiftTimerView});
}

void ShopView::OpenDailyGiftPreview() {
  // Without the backend, only the phone's date says which day it is. A player who changes that date could get two gifts in one day.
  if (GameData::IsOffline()) return ShowNoInternet();
  DialogManager::Instance()->Show<DailyGiftItemPreviewDialog>(DailyGiftItemPreviewDialog::ConstructParameters(
      DataManager::Instance()->configData->currentDailyGiftData, {this, &ShopView::DailyGiftItemClicked}));
}

Task<> ShopView::DailyGiftItemClicked(std::shared_ptr<DailyGiftData> gift, bool doubled) {
  // After watching the ad, the player gets the gift even without a network. The device remembers that it was taken, even if the backend
  // can't be told.
  if (!doubled && !Util::IsInternetReachable()) co_return ShowNoInternet();
  const std::shared_ptr<UserData> user = DataManager::Instance()->userData;
  if (user->DailyGiftRemainingTime() > 0) co_return;

  const auto reward = std::make_shared<RewardData>();
  reward->Init(gift->type, gift->rewardAmount * (doubled ? 2 : 1));
  const std::string request = UserData::TodaysGift();
  if (!CacheService::CanSave()) co_return;
  StartDailyGiftCountdown();  // first, so that it is saved together with the reward
  if (!DataManager::Instance()->Receive(request, {reward})) co_return;
  AnalyticEvents::SendRewardEvent(*reward, EnumName(reward->rewardType), AnalyticEvents::ParametersValue::DailyGift, "", "");
  if (IsShowing())
    ShowRewardDistributeDialog({reward});  // the counters change when the flying reward lands
  else
    UpdateUserInfo();  // an ad can pay long after the player has left the shop
  DialogManager::Instance()->Hide<ShopItemPreview>();

  // After a restart of the game there is a new record, perhaps of another account. That account's gift must not be claimed.
  const auto hasBegunAnew = [user] {
    const DataManager* data = DataManager::InstanceIfAny();
    return !data || data->userData != user;
  };
  co_await CacheService::Saved();  // the backend must not hear that the gift was claimed before the reward is on the disk
  if (hasBegunAnew()) co_return;
  Task<int> claim = RequestManager::ClaimDailyGiftAsync(*gift, request, {reward});
  const int seconds = co_await claim;
  if (hasBegunAnew()) co_return;
  user->SetDailyGiftRemainingTime(seconds);
  TimerService::Instance()->SetUpDailyGiftTimer();
  CacheService::SaveUserData(DataManager::GetUserDataModel(*user), false);
  AnalyticEvents::SendEvent(AnalyticEvents::ShopDailyGiftCollect);
}

void ShopView::StartDailyGiftCountdown() {
  DataManager::Instance()->userData->SetDailyGiftRemainingTime(Util::GetRemainingTimeInSecondsTillEndOfDay());
  TimerService::Instance()->SetUpDailyGiftTimer();
  UpdateDailyGiftTimerView();
  NavigationBar::Instance()->UpdateFeaturesState();
}

void ShopView::ShowRewardDistributeDialog(DataList<RewardData> rewards) {
  DialogManager::Instance()->Show<RewardDistributeDialog>(
      RewardDistributeDialog::ConstructParameters(std::move(rewards), nullptr, {this, &ShopView::HideRewardDistributeDialog}, this));
}

void ShopView::HideRewardDistributeDialog() {
  UpdateUserInfo();
  DialogManager::Instance()->Hide<RewardDistributeDialog>();
}

}  // namespace ludo
