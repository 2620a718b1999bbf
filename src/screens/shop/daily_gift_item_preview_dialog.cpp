/*
 * Runs the dialog in which the daily gift is claimed, plainly or doubled by watching an ad. The
 * claim button leads straight to OnClaim. The ad button leads through the ads manager to
 * OnAdRewardRecived, which swaps the dialog to its doubling view and sets off a timed show, at
 * whose end the claim follows. Animation events reach the dialog through
 * DailyGiftAnimationListener, whose callbacks are set just when an animation is played.
 */
#include "screens/shop/daily_gift_item_preview_dialog.h"

#include "platform/animation/animation_events.h"
#include "services/ads/ads_manager.h"
#include "services/analytics/analytic_events.h"
#include "services/util/util.h"

namespace ludo {

// Either callback may be null, as each of the dialog's animations uses only one of the two.
void DailyGiftAnimationListener::Init(Callback<void()> onRewardValueChange, Callback<void()> onPlayFX) {
  rewardValueToChange = std::move(onRewardValueChange);
  playFX = std::move(onPlayFX);
}

void DailyGiftAnimationListener::OnCreate() {
  AnimationEvents& events = Object().GetOrAdd<AnimationEvents>();
  // The events are bound to the listener's own methods and not to the callbacks, so Init can set
  // those later without binding again.
  events.On("RewardValueChange", {this, &DailyGiftAnimationListener::RewardValueChange});
  events.On("PlayFX", {this, &DailyGiftAnimationListener::PlayFX});
}

DailyGiftItemPreviewDialog::DailyGiftPreviewParameters DailyGiftItemPreviewDialog::ConstructParameters(std::shared_ptr<DailyGiftData> data,
                                                                                                       ClaimCallback onClaim) {
  DailyGiftPreviewParameters parameters;
  parameters.Data = std::move(data);
  parameters.OnClaim = std::move(onClaim);
  return parameters;
}

void DailyGiftItemPreviewDialog::OnStart() {
  claim->onClick.Add({this, [this] { OnClaim(false); }});
  adButton->onClick.Add({this, &DailyGiftItemPreviewDialog::OnDoubleReward});
}

void DailyGiftItemPreviewDialog::SetParameters(const ADialogParameters& parameters) {
  const auto& given = parameters.As<DailyGiftPreviewParameters>();
  dailyGiftData = given.Data;
  onClaim = given.OnClaim;
  Util::ShowPicture(*smallRewardIcon, dailyGiftData->iconUrl, dailyGiftData->isIconEmbedded);
  rewardAmount->SetText(Util::NumberToFormattedTextWithSpace(dailyGiftData->rewardAmount));
  doubledRewardAmount->SetText(Util::NumberToFormattedTextWithSpace(2 * dailyGiftData->rewardAmount));
  // The dialog may have been left in its doubling view, so the effect and the view are both put
  // back.
  doubledRewardExplosionFX->SetActive(false);
  SetDoubling(false);
}

// While doubling, both buttons are gone and a tap outside doesn't hide the dialog, so the player
// can't break off the show before the claim.
void DailyGiftItemPreviewDialog::SetDoubling(bool isDoubling) {
  hideOnOutsideTap = !isDoubling;
  rewardContainer->SetActive(!isDoubling);
  claim->Object().SetActive(!isDoubling);
  adButton->Object().SetActive(!isDoubling);
  rewardDoubledContainer->SetActive(isDoubling);
}

void DailyGiftItemPreviewDialog::OnClaim(bool doubled) {
  Hide();
  // The claim is started without waiting for its end, so the dialog is already hidden while it
  // runs.
  if (onClaim) onClaim(dailyGiftData, doubled).RunWithoutAwait();
}

void DailyGiftItemPreviewDialog::OnDoubleReward() {
  if (!Util::IsInternetReachable()) return OnClaim(false);  // tells the player that there is no network, before they watch an ad
  AnalyticEvents::SendEvent(AnalyticEvents::GpMainshopRvClick);
  // Only the third callback, for an earned reward, leads to the doubling. The other two just
  // report events, so after an ad closed early the player can still claim the plain gift.
  AdsManager::Instance()->ShowRewarded(&OnAdDisplay, &OnAdDissmis, {this, &DailyGiftItemPreviewDialog::OnAdRewardRecived});
}

void DailyGiftItemPreviewDialog::OnAdDisplay() { AnalyticEvents::SendEvent(AnalyticEvents::MonAdStarted); }

void DailyGiftItemPreviewDialog::OnAdDissmis() { AnalyticEvents::SendEvent(AnalyticEvents::MonAdClosed); }

void DailyGiftItemPreviewDialog::OnAdRewardRecived() {
  AnalyticEvents::SendEvent(AnalyticEvents::MonAdCompleted);
  SetDoubling(true);
  // Starts with the plain amount, for example 500, which RewardMultiplication turns into 1000
  // during the bounce.
  doubledRewardShow->SetText(Util::NumberToFormattedTextWithSpace(dailyGiftData->rewardAmount));
  // All four delays count from this moment, so the order of the show comes from their values and
  // not from the order of these lines.
  CallLater(doubledContainerShowTime, {this, &DailyGiftItemPreviewDialog::OnDoubleClaim});
  CallLater(itemBounceDelay, {this, &DailyGiftItemPreviewDialog::ItemdBounce});
  CallLater(smallIconBounceDelay, {this, &DailyGiftItemPreviewDialog::SmallIconBounce});
  CallLater(rewardBounceDelay, {this, &DailyGiftItemPreviewDialog::DoubleRewardBounce});
}

void DailyGiftItemPreviewDialog::ItemdBounce() {
  itemAnimator->Play(AccentBounceAnimationName);
  itemAnimationListener->Init(nullptr, {this, &DailyGiftItemPreviewDialog::PlayFXOnItem});
}

// Plays the bounce of the amount. The new number is not set here but by the animation's event, so
// that it changes at the right point of the movement.
void DailyGiftItemPreviewDialog::DoubleRewardBounce() {
  doubledRewardAnimator->Play(AccentBounceAnimationName);
  doubledRewardAnimationListener->Init({this, &DailyGiftItemPreviewDialog::RewardMultiplication}, nullptr);
}

void DailyGiftItemPreviewDialog::RewardMultiplication() {
  doubledRewardShow->SetText(Util::NumberToFormattedTextWithSpace(2 * dailyGiftData->rewardAmount));
}

}  // namespace ludo
