/*
 * Plays the level-up celebration as a chain of timed steps, each of which starts the next.
 * `SetParameters` has to come before `Show`, because the steps read the level, the feature and the
 * chests it stores. The chain waits twice for a call from outside: `ShowCurrentLevel` after the
 * star's burst, and the animation event that ends the feature's opening. A level without a feature
 * goes from the star's move straight to the chests, and one without chests goes straight to the
 * final tap.
 */
#include "lobby/level_up/level_up_dialog.h"

#include "core/localisation/localization_service.h"
#include "data/data_manager.h"
#include "data/enums/rewards.h"
#include "data/game_data.h"
#include "data/records/building.h"
#include "lobby/level_up/level_up_animation_listener.h"
#include "platform/animation/tween.h"
#include "platform/device/input.h"
#include "platform/loop/time.h"
#include "platform/ui/rect_transform.h"
#include "services/analytics/analytic_events.h"
#include "services/sound/sound_manager.h"
#include "services/util/util.h"

namespace ludo {

LevelUpDialog::LevelUpDialogParameters LevelUpDialog::ConstructParameters(Callback<void()> onClaimedRewards,
                                                                          std::shared_ptr<LevelUpData> levelUpData) {
  LevelUpDialogParameters parameters;
  parameters.onClaimedRewards = std::move(onClaimedRewards);
  parameters.levelUpData = std::move(levelUpData);
  return parameters;
}

void LevelUpDialog::OnCreate() {
  ADialog::OnCreate();
  // This callback is what leads from the opened feature to the rewards. Without it the chain would
  // stop after `UnlockFeature`.
  feature->Get<LevelUpAnimationListener>()->Init({this, &LevelUpDialog::UnlockFeatureAnimationComplete});
}

// Both lookups use the level before the one reached, since the chests belong to the level just
// completed. `levelUpData` must not be null. If that level has no record, the chest list is empty
// and `ShowChest` takes its short path.
void LevelUpDialog::SetParameters(const ADialogParameters& parameters) {
  const auto& given = parameters.As<LevelUpDialogParameters>();
  DataManager& data = *DataManager::Instance();
  onClaimedRewards = given.onClaimedRewards;
  levelUpData = given.levelUpData;
  featureData = data.GetUpComingFeatureData(levelUpData->PrevLevel());
  const auto completed = data.GetLevelUpDataByLevel(levelUpData->PrevLevel());
  chests = completed ? completed->chests : DataList<ChestData>();
}

void LevelUpDialog::Show(Callback<void()> onHideCallback) {
  // Drops steps still waiting from an earlier showing, which would otherwise run in the middle of
  // this one.
  StopAllRoutines();
  ADialog::Show(std::move(onHideCallback));
  Util::SetActiveWithFade(*blackBackground, true, featureUnlockBubbleEnableFadeDuration);
  // Later steps switch these parts on as they are reached. Hiding `feature` also matters for the
  // layout, because `ShowChest` places the rewards lower when it finds it active.
  for (const auto& part : {levelContainer, levelUpTitle, starIdleBackFX, starIdleFrontFX, featureUnlockContainer,
                           featureUnlockProgressContainer, feature, tooltipsLauncher, progressEffect, progressStartEffect,
                           unlockLeaderboardSpark, rewardContainer, receivedChestText, chestRewardsGrid})
    part->SetActive(false);
  featureUnlockBubble->Object().SetActive(false);
  featureUnlockProgressSlider->Object().SetActive(false);
  userActionText->Object().SetActive(false);
  // Switched on, unlike the parts above, because `UnlockFeature` hides it at the end of a showing
  // and no later step shows it again.
  featureUnlockTargetImage->Object().SetActive(true);
  levelUpStarSkeletonController->Init();
  SoundManager::Instance()->Play(SoundManager::StarLevelingUpSoundID, false);
  // `AddUserClaimedRewards` adds to what the list holds, so rewards left from the last level would
  // be counted again.
  userClaimedRewards.clear();
  ClearRewardItemsInGrid();
  After(ShowStarDelay, &LevelUpDialog::ShowPrevLevel);
  AnalyticEvents::SendEvent(AnalyticEvents::LevelupAnimView);
}

void LevelUpDialog::Hide() {
  ADialog::Hide();
  AnalyticEvents::SendEvent(AnalyticEvents::LevelupChestRewardContinue);
}

// Each delay is a routine of the dialog, so `StopAllRoutines` in `Show` also cancels steps that
// have not begun.
void LevelUpDialog::After(float seconds, void (LevelUpDialog::*step)()) { StartRoutine(WaitForSeconds(seconds, {this, step})); }

// --- the star ---

void LevelUpDialog::ShowLevel(int level, float fontSize) {
  for (const Ref<Label>& number : {levelText, levelTextOutline}) {
    number->SetText(std::to_string(level));
    number->SetFontSize(fontSize);
  }
}

void LevelUpDialog::ShowPrevLevel() {
  levelContainer->SetLocalScale(levelStarMoveScaleUp);
  levelContainer->SetLocalPosition(levelStarMoveStartPos);
  levelContainer->SetActive(true);
  ShowLevel(levelUpData->PrevLevel(), levelFontSize);
}

// Both delays count from here, so their order in the code does not matter: with the default values
// the title appears first, and the star moves 1.5 seconds after the number changes.
void LevelUpDialog::ShowCurrentLevel() {
  ShowLevel(levelUpData->level, LevelFontSizeAfterUpdate);
  After(LevelWaitTime, &LevelUpDialog::LevelUpTransition);
  After(ShowTitleWaitTime, &LevelUpDialog::ShowTitle);
}

void LevelUpDialog::ShowTitle() {
  for (const auto& part : {levelUpTitle, starIdleBackFX, starIdleFrontFX}) part->SetActive(true);
}

void LevelUpDialog::LevelUpTransition() { StartRoutine(AnimLevelUpStar()); }

Routine LevelUpDialog::AnimLevelUpStar() {
  // `featureData` is the next feature even when it is still out of reach. With an unlock level of
  // 5, reaching level 4 gives false and reaching level 5 gives true.
  const bool hasFeature = featureData && levelUpData->level >= featureData->unlockLevel;
  const Vec2 end = hasFeature ? levelStarMoveEndPos : levelStarMoveEndPosAlone;
  bool wentOn = false;
  for (float elapsed = 0; elapsed < levelStarMoveDuration;) {
    elapsed += Time::Delta();
    const float share = std::clamp(levelStarMoveCurve.Evaluate(elapsed / levelStarMoveDuration), 0.0F, 1.0F);
    const Vec2 position = levelContainer->LocalPosition(), scale = levelContainer->LocalScale();
    // The share is taken of the distance still left, not of the whole way, so it compounds: two
    // frames with a share of 0.5 cover 75% of the way. Only a share of 1 puts the star exactly on
    // `end`.
    levelContainer->SetLocalPosition(position + (end - position) * share);
    levelContainer->SetLocalScale(scale + (Vec2{1, 1} - scale) * share);
    // `wentOn` lets only the first frame past the delay start the next step, while the star is
    // still moving. The delay must not exceed `levelStarMoveDuration`, or the loop could end
    // before the next step starts.
    if (elapsed >= progressShowDelay && !std::exchange(wentOn, true)) {
      if (hasFeature)
        ShowFeature();
      else
        ShowChest();
    }
    co_yield NextFrame();
  }
}

// --- the feature ---

void LevelUpDialog::ShowFeature() {
  using Texts = LocalizationService;
  const auto& race = DataManager::Instance()->configData->leaderBoardUnlockData;
  // The race is recognised by its feature name. Without race data in the configuration, every
  // feature is treated as an ordinary one.
  const bool isRace = race && race->featureName == featureData->featureName;
  ShowFeaturePicture(isRace);
  for (const auto& part : {featureUnlockContainer, featureUnlockProgressContainer, tooltipsLauncher}) part->SetActive(true);
  Util::SetActiveWithFade(featureUnlockBubble->Object(), true, featureUnlockBubbleEnableFadeDuration);
  featureUnlockProgressSlider->SetValue(ProgressStartValue);
  Util::SetActiveWithFade(featureUnlockProgressSlider->Object(), true, featureUnlockBubbleEnableFadeDuration);
  featureUnlockLevelText->SetText(std::to_string(levelUpData->level));

  const bool isMultiplier = dynamic_cast<const FeeMultiplierBaseData*>(featureData.get()) != nullptr;
  // The race is tested first, so it keeps its own title even if its data were also a multiplier.
  // Only a mode has its display name put before the kind.
  const std::string kind = isRace ? Texts::QuickLeaderBoardTitle : isMultiplier ? Texts::Multiplier : Texts::Mode;
  newFeatureText->SetText(Texts::New + " " + kind);
  newFeatureUnlockedText->SetText(isRace || isMultiplier ? kind : featureData->displayName + " " + kind);
  After(ProgressWaitTime, &LevelUpDialog::StartProgress);
}

// The race has a spark and a built-in icon, while other features have the bubble's background and
// a picture loaded from their address.
void LevelUpDialog::ShowFeaturePicture(bool isRace) {
  unlockLeaderboardSpark->SetActive(isRace);
  featureUnlockBubble->SetEnabled(!isRace);
  for (const Ref<Image>& image : {featureUnlockTargetImage, featureUnlockImage}) {
    image->pictureRequests++;  // the picture of an earlier level that is still loading must not appear
    if (isRace)
      image->SetSprite(leaderboardIcon);
    else
      Util::ShowPicture(*image, featureData->featureImageUrl, false);
  }
}

void LevelUpDialog::StartProgress() { StartRoutine(WaitUntilProgressFill()); }

Routine LevelUpDialog::WaitUntilProgressFill() {
  progressEffect->SetActive(true);
  for (float elapsed = 0; elapsed < ProgressFillTime;) {
    // The bar stands at its start value until the real share passes it: with 0.1 and 1.5 seconds,
    // that is after 0.15 seconds. At 0.75 seconds it is half full.
    featureUnlockProgressSlider->SetValue(std::max(ProgressStartValue, elapsed / ProgressFillTime));
    elapsed += Time::Delta();
    // True only in the loop's last pass, so the effect, the sound and the bounce come once. The
    // value was set before the time was added, which is why the bar is set to 1 after the loop.
    if (elapsed >= ProgressFillTime) {
      progressStartEffect->SetActive(true);
      SoundManager::Instance()->Play(SoundManager::NewFeatureUnlockedSoundID, false);
      featureLevelAnimator->SetTrigger(FeatureLevelBounceTrigger);
    }
    co_yield NextFrame();
  }
  featureUnlockProgressSlider->SetValue(1);
  WaitUntilUnlockFeature();
}

void LevelUpDialog::WaitUntilUnlockFeature() { After(ProgressDisappearingWaitTime, &LevelUpDialog::UnlockFeature); }

// Schedules nothing itself. The chain goes on when the animation on `feature` reports its end to
// `UnlockFeatureAnimationComplete`.
void LevelUpDialog::UnlockFeature() {
  featureUnlockTargetImage->Object().SetActive(false);
  Util::SetActiveWithFade(featureUnlockBubble->Object(), false, featureUnlockBubbleDisableFadeDuration);
  Util::SetActiveWithFade(featureUnlockProgressSlider->Object(), false, featureUnlockBubbleDisableFadeDuration);
  feature->SetActive(true);
}

void LevelUpDialog::UnlockFeatureAnimationComplete() {
  // The feature shrinks only when rewards need the room. Without chests it keeps its size until
  // the closing tap.
  if (!chests.empty()) animatorContorller->SetTrigger(FeatureScaleDownTrigger);
  ShowChest();
}

// --- the rewards ---

void LevelUpDialog::ShowChest() {
  if (chests.empty()) return ApplyChestRewardsComplete();
  // The feature is active only if `UnlockFeature` ran, so the rewards start at -470 below it, or
  // at -250 without one.
  rewardContainer->SetLocalPosition(feature->IsActive() ? rewardsPositionBelowFeature : rewardsPosition);
  receivedChestText->SetActive(true);
  chestRewardsGrid->SetActive(true);
  InitChestRewards();
  After(ApplyChestRewardsWaitTime, &LevelUpDialog::ApplyChestRewards);
}

// Fills two lists from the same chests: the claimed list merges equal kinds, while the grid gets
// one item for each reward, even if kinds repeat.
void LevelUpDialog::InitChestRewards() {
  ClearRewardItemsInGrid();
  for (const auto& chest : chests)
    for (const DataList<RewardData>* rewards : {&chest->fixedRewards, &chest->additionalRewards}) {
      AddUserClaimedRewards(*rewards);
      AddRewardItemsIntoGrid(*rewards);
    }
}

void LevelUpDialog::AddUserClaimedRewards(const DataList<RewardData>& rewards) {
  for (const auto& reward : rewards) {
    // Type alone decides a match, except for collection rewards, which must also be the same item.
    // Two rewards of one ordinary type worth 100 and 50 become one entry of 150.
    auto entry = FindFirst(userClaimedRewards, [&](const RewardData& one) {
      return one.rewardType == reward->rewardType &&
             (one.rewardType != RewardType::Collection ||
              (one.collectionItem == reward->collectionItem && one.unknownItemId == reward->unknownItemId));
    });
    if (entry) {
      entry->rewardValue += reward->rewardValue;
    } else {
      // A record of its own is needed, because the sum is written into it. Sharing the chest's
      // record would change the level's data.
      userClaimedRewards.push_back(std::make_shared<RewardData>());
      userClaimedRewards.back()->Init(*reward);
    }
  }
}

void LevelUpDialog::AddRewardItemsIntoGrid(const DataList<RewardData>& rewards) {
  for (const auto& reward : rewards) {
    LevelUpCollectedRewardItem& item = rewardItemTemplate.Instantiate(*chestRewardsGrid);
    item.Init(reward);
    // Only the inner container is hidden. The item itself stays in the grid and keeps its cell,
    // which `AnimRewards` reads as the place to fly to.
    item.Container().SetActive(false);
    chestRewardItems.push_back(item);
  }
}

void LevelUpDialog::ClearRewardItemsInGrid() { Util::RemoveObjectsAndClearList(chestRewardItems); }

void LevelUpDialog::ApplyChestRewards() {
  rewardContainer->SetActive(true);
  receivedChestAnimator->Play(ShowScaleAnimationState);
  After(ChestRewardsShowWaitTime, &LevelUpDialog::ShowRewards);
}

void LevelUpDialog::ApplyChestRewardsComplete() {
  AnalyticEvents::SendEvent(AnalyticEvents::LevelupChestRewardView);
  // With nothing to fly out, the empty list is handed over before the tap, and the tap only hides
  // the dialog.
  HandRewardsOver();
  StartRoutine(WaitForUserClick(LocalizationService::TapToContinue, {this, &LevelUpDialog::Hide}));
}

void LevelUpDialog::ShowRewards() { StartRoutine(AnimRewards()); }

Routine LevelUpDialog::AnimRewards() {
  for (size_t i = 0; i < chestRewardItems.size(); i++) {
    LevelUpCollectedRewardItem& item = *chestRewardItems[i];
    SceneObject& flying = item.Container();
    // Has to be read before the container is moved to the star, since it is where the flight ends.
    const Vec2 cell = flying.Position();
    flying.SetActive(true);
    flying.SetPosition(levelContainer->Position());
    Tween(item).Append(tween::MoveWorld(flying, cell, 0.45, Ease::OutBack));
    levelUpStarSkeletonController->ThrowReward();
    item.InitEffects();
    // Slightly shorter by default than the 0.45 of the flight, so the next reward leaves while
    // this one is still landing.
    co_yield Seconds(rewardMovementWaitTime);
  }
  StartRoutine(WaitForUserClick(LocalizationService::TapToContinue, {this, [this] {
                                                                       HandRewardsOver();
                                                                       Hide();
                                                                     }}));
}

void LevelUpDialog::HandRewardsOver() {
  // Stored before the callback runs, so that the callback already finds the rewards of this level
  // there.
  GameData::UserClaimedRewards() = userClaimedRewards;
  onClaimedRewards();
}

Routine LevelUpDialog::WaitForUserClick(std::string textToShow, Callback<void()> onClick) {
  userActionText->SetText(textToShow);
  userActionText->color.a = 1;
  userActionText->Object().SetActive(true);
  UserActionTextFadeOut();
  // Waits a frame before the first test, so a release in the frame that starts this routine does
  // not count as the tap.
  do co_yield NextFrame();
  while (!Input::WasPointerReleased());
  // The two fades start each other without end, so the pulse has to be stopped here. The handle
  // refers to whichever of them was started last.
  StopRoutine(userActionTextFadeRoutine);
  userActionText->Object().SetActive(false);
  onClick();
}

void LevelUpDialog::UserActionTextFadeOut() {
  userActionTextFadeRoutine = StartRoutine(
      Util::LerpTransparencyCoroutine(userActionText, TransparencyAnimationMinValue, 1, {this, &LevelUpDialog::UserActionTextFadeIn}));
}

void LevelUpDialog::UserActionTextFadeIn() {
  userActionTextFadeRoutine =
      StartRoutine(Util::LerpTransparencyCoroutine(userActionText, 1, 1, {this, &LevelUpDialog::UserActionTextFadeOut}));
}

}  // namespace ludo
