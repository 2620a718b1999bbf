/*
 * Presents rewards in rows and then sends them to their counters. `SetParameters` has to come
 * before `Show`, which builds the items anew and starts `AnimRewards`; that routine ends in
 * `MoveRewardsToTargets`, which starts `MoveRewards`. A launched reward adds an entry to
 * `inProgressGetRewardEffects`, and a landing or a missed target removes one. The final report is
 * made once launching is finished and no entry is left.
 */
#include "lobby/rewards/reward_distribute_dialog.h"

#include <algorithm>

#include "core/theme/theme.h"
#include "data/data_manager.h"
#include "data/enums/rewards.h"
#include "services/util/util.h"

namespace ludo {

RewardDistributeDialog::RewardDistributeDialogParameters RewardDistributeDialog::ConstructParameters(
    DataList<RewardData> rewards, Callback<void()> keyRewardsStartHandler, Callback<void()> distributedHandler,
    Ref<IRewardTargetProvider> targetProvider) {
  RewardDistributeDialogParameters parameters;
  parameters.RewardsData = std::move(rewards);
  parameters.KeyRewardsStartDistributionHandler = std::move(keyRewardsStartHandler);
  parameters.RewardsDistributedHandler = std::move(distributedHandler);
  parameters.RewardTargetProvider = std::move(targetProvider);
  return parameters;
}

RewardDistributeDialog& RewardDistributeDialog::Build(SceneObject& parent) {
  using namespace theme;
  SceneObject& object = Fill(parent, "RewardDistributeDialog");
  return object.Add<RewardDistributeDialog>([&](RewardDistributeDialog& dialog) {
    dialog.container = Fill(object, "Container");
    dialog.dusk = Darken(*dialog.container, "ui/vignette_deep");
    dialog.rewardItemsBasicGrid = Column(*dialog.container, "Rows", {1000, 1000}, 30).Object();
    dialog.rewardItemsBasicGrid->Rect().SetAnchoredPosition({0, 170});
    dialog.rewardItemsRowTemplate = {[](SceneObject& rows) -> SceneObject& {
      return Row(rows, "Row", {1000, CollectedRewardItem::Size.y}, 20).Object();
    }};
  });
}

void RewardDistributeDialog::SetParameters(const ADialogParameters& parameters) {
  const auto& own = parameters.As<RewardDistributeDialogParameters>();
  cityUnlockKeyPopupIsOpen = false;
  rewardsData = own.RewardsData;
  keyRewardsStartDistributionHandler = own.KeyRewardsStartDistributionHandler;
  rewardsDistributedHandler = own.RewardsDistributedHandler;
  rewardTargetProvider = own.RewardTargetProvider;
}

void RewardDistributeDialog::Show(Callback<void()> onHideCallback) {
  ADialog::Show(std::move(onHideCallback));
  DeleteRewardItems();
  CreateRewardItems();
}

void RewardDistributeDialog::Hide() {
  StopAllRoutines();
  ADialog::Hide();
}

void RewardDistributeDialog::DeleteRewardItems() {
  StopAllRoutines();
  // The items run routines of their own, which have to stop before the rows are removed, because
  // the items are children of the rows.
  for (const auto& item : rewards) item->StopAllRoutines();
  Util::RemoveObjectsAndClearList(rewardItemsRows);
  rewards.clear();
}

void RewardDistributeDialog::CreateRewardItems() {
  for (const auto& reward : rewardsData) {
    // Starts a new row before items 0, 3, 6 and so on: seven rewards make rows of 3, 3 and 1.
    if (rewards.size() % rewardItemsCountInRow == 0)
      rewardItemsRows.emplace_back(rewardItemsRowTemplate.Instantiate(*rewardItemsBasicGrid));
    CollectedRewardItem& item = rewardItemTemplate.Instantiate(*rewardItemsRows.back());
    item.Init(reward);
    // A missed target counts like a landing. Otherwise its entry would stay and hold back the
    // final report.
    item.onTargetMissed = {this, &RewardDistributeDialog::RewardReachedToTargetHandler};
    item.Container().SetActive(false);
    rewards.emplace_back(item);
  }
  ShowRewards();
}

void RewardDistributeDialog::ShowRewards() {
  dusk->strength = 1;
  StartRoutine(AnimRewards());
}

Routine RewardDistributeDialog::AnimRewards() {
  for (const auto& item : rewards) {
    item->Container().SetActive(true);
    item->InitEffects();
    co_yield Seconds(rewardAppearanceWaitTime);
  }
  // Four rewards appear at 0, 0.2, 0.4 and 0.6 seconds. The loop also waits after the last one, so
  // the flights begin at about 0.8 + 0.65 = 1.45 seconds.
  co_yield Seconds(rewardsAnimCompleteWaitTime);
  MoveRewardsToTargets();
}

void RewardDistributeDialog::MoveRewardsToTargets() {
  // Ends `AnimRewards` if this is called while rewards still appear, or that routine would start
  // the flights a second time.
  StopAllRoutines();
  dusk->strength = 0;
  StartRoutine(MoveRewards());
}

Routine RewardDistributeDialog::MoveRewards() {
  inProgressGetRewardEffects.clear();
  // The first reward may land before the second is launched. The list is empty then, and this flag
  // prevents an early report.
  areAllLaunched = false;
  for (size_t i = 0; i < rewards.size(); i++) {
    if (i > 0) co_yield Seconds(rewardMovementWaitTime);
    Launch(*rewards[i]);
  }
  areAllLaunched = true;
  // Reports at once if nothing is in flight, for example when no reward has a target.
  ReportIfDistributed();
}

void RewardDistributeDialog::Launch(CollectedRewardItem& item) {
  // `exchange` returns the old flag, so further collectibles don't call the handler again until
  // `SetParameters` resets it.
  if (item.Data()->rewardType == RewardType::Collection && !std::exchange(cityUnlockKeyPopupIsOpen, true))
    keyRewardsStartDistributionHandler();
  GetRewardEffect* target = GetTargetTransform(*item.Data());
  if (!target) return item.Container().SetActive(false);
  target->Initialize({this, &RewardDistributeDialog::RewardReachedToTargetHandler});
  // Two rewards for one counter make two entries with the same target, and a landing erases just
  // one of them.
  inProgressGetRewardEffects.emplace_back(target);
  item.MoveToTarget(*target);
}

GetRewardEffect* RewardDistributeDialog::GetTargetTransform(const RewardData& reward) const {
  if (reward.rewardType == RewardType::None || !rewardTargetProvider) return nullptr;
  if (reward.rewardType != RewardType::Collection) return rewardTargetProvider->GetRewardTargetObject(reward.rewardType);
  const auto& item = reward.collectionItem;
  return item ? rewardTargetProvider->GetRewardTargetObject(item->type, item->id) : nullptr;
}

// The target can be null, which matches an entry whose target no longer exists. A target without
// an entry is ignored, so it can't cause a second report.
void RewardDistributeDialog::RewardReachedToTargetHandler(GetRewardEffect* target) {
  const auto flight = std::ranges::find_if(inProgressGetRewardEffects, [&](const auto& one) { return one.Get() == target; });
  if (flight == inProgressGetRewardEffects.end()) return;
  inProgressGetRewardEffects.erase(flight);
  ReportIfDistributed();
}

void RewardDistributeDialog::ReportIfDistributed() {
  if (areAllLaunched && inProgressGetRewardEffects.empty()) rewardsDistributedHandler();
}

}  // namespace ludo
