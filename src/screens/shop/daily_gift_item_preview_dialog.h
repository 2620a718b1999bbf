#pragma once

#include "core/ui/dialog.h"
#include "data/records/rewards.h"
#include "platform/animation/animator.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"

namespace ludo {

// Passes on two events of its object's animation: the amount has to change, and an effect has to play.
class DailyGiftAnimationListener : public Component {
 public:
  void Init(Callback<void()> onRewardValueChange, Callback<void()> onPlayFX);
  void RewardValueChange() { rewardValueToChange(); }
  void PlayFX() { playFX(); }

  void OnCreate() override;

 private:
  Callback<void()> rewardValueToChange, playFX;
};

// Offers the daily gift as it is, or doubled for watching an ad. The dialog gives nothing itself: it closes and then tells the shop what
// the player has chosen.
class DailyGiftItemPreviewDialog : public ADialog {
 public:
  using ClaimCallback = Callback<Task<>(std::shared_ptr<DailyGiftData> gift, bool doubled)>;
  struct DailyGiftPreviewParameters : ADialogParameters {
    std::shared_ptr<DailyGiftData> Data;
    ClaimCallback OnClaim;
  };
  static constexpr const char* AccentBounceAnimationName = "SimpleBounce";

  static DailyGiftPreviewParameters ConstructParameters(std::shared_ptr<DailyGiftData> data, ClaimCallback onClaim);
  static DailyGiftItemPreviewDialog& Build(SceneObject& parent);

  void OnStart() override;
  void SetParameters(const ADialogParameters& parameters) override;
  void OnClaim(bool doubled);

 private:
  void BuildOffer(SceneObject& panel);
  void BuildDoubled(SceneObject& panel);
  // Shows the offer with its buttons, or the animation of the doubling, during which the dialog can't be closed.
  void SetDoubling(bool isDoubling);

  void OnDoubleReward();
  static void OnAdDisplay();
  static void OnAdDissmis();
  void OnAdRewardRecived();
  void ItemdBounce();
  void SmallIconBounce() { smallIconAnimator->Play(AccentBounceAnimationName); }
  void DoubleRewardBounce();
  void PlayFXOnItem() { doubledRewardExplosionFX->SetActive(true); }
  void RewardMultiplication();
  void OnDoubleClaim() { OnClaim(true); }

  // Seconds after the player has earned the ad's reward.
  float itemBounceDelay = 0.35F, smallIconBounceDelay = 0.7F, rewardBounceDelay = 0.95F, doubledContainerShowTime = 2.3F;
  Ref<Image> smallRewardIcon;
  Ref<Label> rewardAmount, doubledRewardAmount, doubledRewardShow;
  Ref<Button> claim, adButton;
  Ref<SceneObject> rewardContainer, rewardDoubledContainer, doubledRewardExplosionFX;
  Ref<Animator> itemAnimator, smallIconAnimator, doubledRewardAnimator;
  Ref<DailyGiftAnimationListener> itemAnimationListener, doubledRewardAnimationListener;

  std::shared_ptr<DailyGiftData> dailyGiftData;
  ClaimCallback onClaim;
};

}  // namespace ludo
