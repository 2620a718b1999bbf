#pragma once

#include "core/theme/dusk.h"
#include "core/ui/dialog.h"
#include "lobby/rewards/collected_reward_item.h"

namespace ludo {

// Presents rewards that have been credited, one after another, and then lets each fly to its counter on the screen behind. It has no
// button: the code that opened it must hide it in `RewardsDistributedHandler`, which is called when all have landed.
class RewardDistributeDialog : public ADialog {
 public:
  struct RewardDistributeDialogParameters : ADialogParameters {
    DataList<RewardData> RewardsData;
    Callback<void()> KeyRewardsStartDistributionHandler;  // called before the dialog asks for the target of the first collectible
    Callback<void()> RewardsDistributedHandler;           // called once, also when a flight is interrupted
    Ref<IRewardTargetProvider> RewardTargetProvider;
  };
  static RewardDistributeDialogParameters ConstructParameters(DataList<RewardData> rewards, Callback<void()> keyRewardsStartHandler,
                                                              Callback<void()> distributedHandler,
                                                              Ref<IRewardTargetProvider> targetProvider);
  static RewardDistributeDialog& Build(SceneObject& parent);

  void SetParameters(const ADialogParameters& parameters) override;
  void Show(Callback<void()> onHide) override;
  void Hide() override;
  // Starts the flight of the rewards.
  void MoveRewardsToTargets();

 private:
  void DeleteRewardItems();
  void CreateRewardItems();
  void ShowRewards();
  Routine AnimRewards();
  Routine MoveRewards();
  void Launch(CollectedRewardItem& item);
  GetRewardEffect* GetTargetTransform(const RewardData& reward) const;
  void RewardReachedToTargetHandler(GetRewardEffect* target);
  void ReportIfDistributed();

  float rewardAppearanceWaitTime = 0.2F, rewardsAnimCompleteWaitTime = 0.65F, rewardMovementWaitTime = 0.2F;  // seconds
  size_t rewardItemsCountInRow = 3;
  Ref<SceneObject> rewardItemsBasicGrid;
  Template<SceneObject> rewardItemsRowTemplate;
  Template<CollectedRewardItem> rewardItemTemplate{&CollectedRewardItem::Build};
  Ref<Dusk> dusk;  // removed when the flights begin, so that the counters are visible

  DataList<RewardData> rewardsData;
  Callback<void()> keyRewardsStartDistributionHandler, rewardsDistributedHandler;
  Ref<IRewardTargetProvider> rewardTargetProvider;
  bool cityUnlockKeyPopupIsOpen = false, areAllLaunched = false;
  std::vector<Ref<SceneObject>> rewardItemsRows;
  std::vector<Ref<CollectedRewardItem>> rewards;
  std::vector<Ref<GetRewardEffect>> inProgressGetRewardEffects;  // one entry for each icon in flight
};

}  // namespace ludo
