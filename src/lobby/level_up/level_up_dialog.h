#pragma once

#include "core/ui/dialog.h"
#include "data/records/features.h"
#include "data/records/social_records.h"
#include "lobby/level_up/level_up_star_skeleton_controller.h"
#include "lobby/rewards/collected_reward_item.h"
#include "platform/animation/animation_curve.h"
#include "platform/animation/animator.h"
#include "platform/object/build.h"
#include "platform/ui/slider.h"

namespace ludo {

// Celebrates one new level: the star bursts into the new number, the feature that the level unlocks is shown, and the rewards of the level
// just completed fly out of the star. The dialog credits nothing itself: it stores the rewards in `GameData::UserClaimedRewards`, calls
// `onClaimedRewards` exactly once, and hides on a tap.
class LevelUpDialog : public ADialog {
 public:
  static constexpr float LevelFontSizeAfterUpdate = 100, TransparencyAnimationMinValue = 0.5F;
  static constexpr const char *FeatureScaleDownTrigger = "FeatureScaleDown", *ShowScaleAnimationState = "Show100",
                              *FeatureLevelBounceTrigger = "Bounce";

  struct LevelUpDialogParameters : ADialogParameters {
    Callback<void()> onClaimedRewards;
    std::shared_ptr<LevelUpData> levelUpData;  // of the level reached
  };
  static LevelUpDialogParameters ConstructParameters(Callback<void()> onClaimedRewards, std::shared_ptr<LevelUpData> levelUpData);

  static LevelUpDialog& Build(SceneObject& parent);

  void OnCreate() override;
  void SetParameters(const ADialogParameters& parameters) override;
  void Show(Callback<void()> onHide) override;
  void Hide() override;

  // Called when the star has burst.
  void ShowCurrentLevel();
  void ShowTitle();
  // Moves the star up, to make room for the feature and the rewards.
  void LevelUpTransition();

 private:
  // --- the look ---
  void BuildStar(SceneObject& stage);
  void BuildFeatureProgress(SceneObject& parent);
  void BuildFeature(SceneObject& stage);
  void BuildRewards(SceneObject& stage);

  // --- the steps, in their order ---
  void ShowPrevLevel();
  Routine AnimLevelUpStar();
  void ShowFeature();
  void ShowFeaturePicture(bool isRace);
  void StartProgress();
  Routine WaitUntilProgressFill();
  void WaitUntilUnlockFeature();
  void UnlockFeature();
  void UnlockFeatureAnimationComplete();
  void ShowChest();
  void InitChestRewards();
  void AddUserClaimedRewards(const DataList<RewardData>& rewards);
  void AddRewardItemsIntoGrid(const DataList<RewardData>& rewards);
  void ClearRewardItemsInGrid();
  void ApplyChestRewards();
  void ApplyChestRewardsComplete();
  void ShowRewards();
  Routine AnimRewards();
  Routine WaitForUserClick(std::string textToShow, Callback<void()> onClick);
  void UserActionTextFadeOut();
  void UserActionTextFadeIn();
  void HandRewardsOver();

  void ShowLevel(int level, float fontSize);
  void After(float seconds, void (LevelUpDialog::*step)());

  // Seconds.
  float ShowStarDelay = 0.5F, LevelWaitTime = 1.5F, ShowTitleWaitTime = 0;
  float levelStarMoveDuration = 0.6F, progressShowDelay = 0.35F;  // `progressShowDelay` is counted from the start of the star's move
  float ProgressWaitTime = 1, ProgressFillTime = 1.5F, ProgressDisappearingWaitTime = 1;
  float featureUnlockBubbleEnableFadeDuration = 0.3F, featureUnlockBubbleDisableFadeDuration = 0.2F;
  float ApplyChestRewardsWaitTime = 0, ChestRewardsShowWaitTime = 0, rewardMovementWaitTime = 0.4F;
  float ProgressStartValue = 0.1F;

  AnimationCurve levelStarMoveCurve;
  Vec2 levelStarMoveStartPos{0, 120}, levelStarMoveEndPos{0, 610}, levelStarMoveEndPosAlone{0, 400};  // the last one: without a feature
  float levelStarMoveScaleUp = 1.7F, levelFontSize = 84;
  Vec2 rewardsPosition{0, -250}, rewardsPositionBelowFeature{0, -470};
  SpritePtr leaderboardIcon;
  Template<LevelUpCollectedRewardItem> rewardItemTemplate;

  Ref<SceneObject> blackBackground, levelContainer, levelUpTitle, starIdleBackFX, starIdleFrontFX;
  Ref<Label> levelText, levelTextOutline;
  Ref<LevelUpStarSkeletonController> levelUpStarSkeletonController;
  Ref<SceneObject> featureUnlockContainer, featureUnlockProgressContainer, feature, tooltipsLauncher;
  Ref<Image> featureUnlockBubble, featureUnlockTargetImage, featureUnlockImage;
  Ref<Slider> featureUnlockProgressSlider;
  Ref<Label> featureUnlockLevelText, newFeatureText, newFeatureUnlockedText;
  Ref<SceneObject> progressStartEffect, progressEffect, unlockLeaderboardSpark;
  Ref<SceneObject> rewardContainer, receivedChestText, chestRewardsGrid;
  Ref<Animator> animatorContorller, featureLevelAnimator, receivedChestAnimator;
  Ref<Label> userActionText;

  std::shared_ptr<LevelUpData> levelUpData;
  std::shared_ptr<FeatureData> featureData;  // the next feature to unlock; this level may not be enough for it
  DataList<ChestData> chests;
  DataList<RewardData> userClaimedRewards;  // one reward for each kind
  std::vector<Ref<LevelUpCollectedRewardItem>> chestRewardItems;
  Callback<void()> onClaimedRewards;
  RoutineHandle userActionTextFadeRoutine;
};

}  // namespace ludo
