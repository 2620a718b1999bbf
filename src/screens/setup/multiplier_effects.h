#pragma once

#include <string>
#include <vector>

#include "platform/animation/animator.h"
#include "platform/animation/skeleton.h"
#include "platform/scene/particles.h"
#include "platform/ui/button.h"

// The effects that play when the player raises or lowers the stake on the online set-up: on the chest, on the badge with its name, and
// along the row of stakes. Their colours depend on the new stake. These classes know nothing of the game's data.
namespace ludo {

class FeeMultiplierItem;

struct MultiplierChestColorData {
  Color ButtonFlash, FastParticlesStart, FastParticlesEnd, MotionTrail, MotionTrailBack, LightningFlowStart, LightningFlowEnd;
};
struct MultiplierTypeColorData {
  Color ButtonFlash, StarsStart, StarsEnd, MotionTrail, MotionTrailBack;
};
struct PrizeProgressItemColorData {
  Color ButtonFlash, MotionTrail, LightningFlowStart, LightningFlowEnd;
};

// The flash and the sparks around the chest, from an effect file.
class MultiplierChestUpgradeEffect : public Component {
 public:
  void SetColors(const MultiplierChestColorData& colorData);
};
// The flash and the sparks around the badge that names the chest.
class MultiplierTypeUpgradeEffect : public Component {
 public:
  void SetColors(const MultiplierTypeColorData& colorData);
};
// The flash and the sparks around one stake of the row.
class PrizeProgressItemUpgradeEffect : public Component {
 public:
  void SetColors(const PrizeProgressItemColorData& colorData);
};

// The winner's chest, which is finer and larger the higher the stake.
class MultiplierChestEffects : public Component {
 public:
  static MultiplierChestEffects& Build(SceneObject& parent);

  void OnCreate() override;
  // Hides the effects of the last change of the stake.
  void Show();
  // A change to a locked stake only raises dust.
  void PlayForwardAnimation(size_t colorIndex, bool unlocked) { PlayStep(*upgradeEffect, forwardAnimatorParameter, colorIndex, unlocked); }
  void PlayBackwardAnimation(size_t colorIndex, bool unlocked) {
    PlayStep(*downgradeEffect, backwardAnimatorParameter, colorIndex, unlocked);
  }
  void SetSpineSkin(const std::string& feeMultiplierId);
  // Gives the chest the size for the stake at this position.
  void SetGrowth(size_t position);
  void PlaySpineAnimation(const std::string& animatorName);

 private:
  void PlayStep(MultiplierChestUpgradeEffect& effect, const std::string& animation, size_t colorIndex, bool unlocked);

  std::string idleAnimatorParameter = "idleClosed", bounceAnimatorParameter = "bounce", backwardAnimatorParameter = "backward",
              forwardAnimatorParameter = "forward";
  Ref<Button> chestButton;
  Ref<Skeleton> chest;
  Ref<SceneObject> stand;  // is scaled around the chest's foot
  Ref<MultiplierChestUpgradeEffect> upgradeEffect, downgradeEffect;
  Ref<SceneObject> dustyEffect;
  std::vector<MultiplierChestColorData> upgradeColorMap;
  std::vector<float> growthMap;
};

// The effects of the badge that names the chest. Sits on the badge.
class MultiplierTypeEffects : public Component {
 public:
  static MultiplierTypeEffects& Build(SceneObject& badge);

  void Show();
  void PlayForwardAnimation(size_t colorIndex, bool unlocked);
  void PlayBackwardAnimation(size_t colorIndex, bool unlocked);

 private:
  void PlayStep(MultiplierTypeUpgradeEffect& effect, size_t colorIndex, bool unlocked);

  Ref<Animator> animator;
  Ref<MultiplierTypeUpgradeEffect> upgradeEffect, downgradeEffect;
  std::vector<MultiplierTypeColorData> upgradeColorMap;
};

// The effects of one stake of the row. Each FeeMultiplierItem has one.
class PrizeProgressItemEffects : public Component {
 public:
  static PrizeProgressItemEffects& Build(SceneObject& parent);

  void Init() { Show(); }
  void Show();
  void PlayForwardAnimation(const PrizeProgressItemColorData& colorData, bool unlocked) { PlayStep(*upgradeEffect, colorData, unlocked); }
  void PlayBackwardAnimation(const PrizeProgressItemColorData& colorData, bool unlocked) {
    PlayStep(*downgradeEffect, colorData, unlocked);
  }

 private:
  void PlayStep(PrizeProgressItemUpgradeEffect& effect, const PrizeProgressItemColorData& colorData, bool unlocked);

  Ref<PrizeProgressItemUpgradeEffect> upgradeEffect, downgradeEffect;
};

// Plays the effect of a new stake along the whole row.
class PrizeProgressEffects : public Component {
 public:
  using Items = std::vector<Ref<FeeMultiplierItem>>;
  static PrizeProgressEffects& Build(SceneObject& row);

  static void Show(const Items& items);
  void PlayForwardAnimation(const Items& items, size_t colorIndex, bool unlocked) const;
  void PlayBackwardAnimation(const Items& items, size_t colorIndex, bool unlocked) const;

 private:
  std::vector<PrizeProgressItemColorData> upgradeColorMap;
};

}  // namespace ludo
