#pragma once

#include <memory>
#include <vector>

#include "core/ui/dialog.h"
#include "platform/object/build.h"

namespace ludo {

class Image;
class Label;
class RewardItem;
class Skeleton;
struct RoomData;

// Announces a new city with what its chest holds, and closes on a tap. It credits nothing, because that happened when the city was
// unlocked.
class RoomUnlockDialog : public ADialog {
 public:
  struct RoomUnlockDialogParameters : ADialogParameters {
    std::shared_ptr<ludo::RoomData> RoomData;
  };
  static RoomUnlockDialogParameters ConstructParameters(std::shared_ptr<RoomData> room);
  static RoomUnlockDialog& Build(SceneObject& parent);

  void SetParameters(const ADialogParameters& parameters) override;
  void Show(Callback<void()> onHide) override;
  void Hide() override;

 private:
  void Clear();
  Routine Present();
  void ShowRewards();
  void PulseHint(bool fadesOut);

  float eachStepWaitTime = 0.6F;
  float transparencyAnimationMinValue = 0.35F, transparencyAnimationSpeedCoef = 0.9F;
  Template<RewardItem> rewardItemTemplate;
  Ref<Label> title, roomName, userActionText;
  Ref<Image> image;
  Ref<Skeleton> skeletonImage;
  Ref<SceneObject> chestRewardsGrid;

  std::shared_ptr<RoomData> roomData;
  std::vector<Ref<RewardItem>> rewardItems;
};

}  // namespace ludo
