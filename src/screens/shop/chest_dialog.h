#pragma once

#include "core/ui/dialog.h"
#include "lobby/rewards/reward_item.h"
#include "platform/object/build.h"

namespace ludo {

// Shows a chest being opened. The chest stays closed until the player taps, and then shows its rewards until the next tap. The code that
// opens the dialog gives the rewards in a callback.
class ChestDialog : public ADialog {
 public:
  struct ChestOpenDialogParameters : ADialogParameters {
    Callback<void()> onClaimedRewards;
    std::shared_ptr<ChestData> chestData;
  };
  static ChestOpenDialogParameters ConstructParameters(Callback<void()> onClaimedRewards, std::shared_ptr<ChestData> chest);
  static ChestDialog& Build(SceneObject& parent);

  void SetParameters(const ADialogParameters& parameters) override;
  void Show(Callback<void()> onHideCallback) override;
  void Hide() override;

 private:
  Routine Present();
  void ShowClosedChest();
  void ShowRewards();
  Routine WaitForTap(std::string hint);
  // Fades the hint out or in, and then starts the opposite fade.
  void Pulse(bool fadesOut);

  float eachStepWaitTime = 0.6F, transparencyAnimationMinValue = 0.35F, transparencyAnimationSpeedCoef = 1.1F;
  Template<RewardItem> rewardItemTemplate{&RewardItem::Build};
  Ref<Image> background;
  Ref<SceneObject> chestContainer, chestRewardsGrid;
  Ref<Image> closedChestImage, openChestImage;
  Ref<Label> userActionText;

  std::shared_ptr<ChestData> chestData;
  Callback<void()> onClaimedRewards;
  RoutineHandle userActionTextFadeRoutine;
  std::vector<Ref<RewardItem>> chestRewardItems;
};

}  // namespace ludo
