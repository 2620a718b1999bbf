/*
 * Runs the opening of a chest as one routine. Show starts Present, which shows the closed chest,
 * waits for a tap, shows the rewards, waits for another tap, and then calls the claim callback and
 * hides the dialog. SetParameters must come before Show, because the routine reads the chest data
 * and the callback from the fields. While a tap is awaited, a hint pulses through a chain of
 * fades.
 */
#include "screens/shop/chest_dialog.h"

#include "core/localisation/localization_service.h"
#include "platform/device/input.h"
#include "services/util/util.h"

namespace ludo {

ChestDialog::ChestOpenDialogParameters ChestDialog::ConstructParameters(Callback<void()> onClaimedRewards,
                                                                        std::shared_ptr<ChestData> chest) {
  ChestOpenDialogParameters parameters;
  parameters.onClaimedRewards = std::move(onClaimedRewards);
  parameters.chestData = std::move(chest);
  return parameters;
}

void ChestDialog::SetParameters(const ADialogParameters& parameters) {
  const auto& given = parameters.As<ChestOpenDialogParameters>();
  onClaimedRewards = given.onClaimedRewards;
  chestData = given.chestData;
}

void ChestDialog::Show(Callback<void()> onHideCallback) {
  ADialog::Show(std::move(onHideCallback));
  Util::AlignBackgroundSprite(*background, background->Object().Rect());
  // Ends a sequence left from an earlier showing, so that two of them never change the same
  // pictures.
  StopAllRoutines();
  StartRoutine(Present());
}

void ChestDialog::Hide() {
  StopAllRoutines();
  ADialog::Hide();
}

Routine ChestDialog::Present() {
  ShowClosedChest();
  // Taps during this pause have no effect, as nothing looks for them until WaitForTap runs.
  co_yield Seconds(eachStepWaitTime);
  co_yield StartRoutine(WaitForTap(LocalizationService::TapToOpenText));
  ShowRewards();
  co_yield Seconds(eachStepWaitTime);
  openChestImage->Object().SetActive(false);
  co_yield StartRoutine(WaitForTap(LocalizationService::TapToContinue));
  // Must come before Hide, which stops all routines of the dialog, this one included.
  onClaimedRewards();
  Hide();
}

void ChestDialog::ShowClosedChest() {
  Util::RemoveObjectsAndClearList(chestRewardItems);
  chestRewardsGrid->SetActive(false);
  userActionText->Object().SetActive(false);
  chestContainer->SetActive(true);
  closedChestImage->Object().SetActive(true);
  openChestImage->Object().SetActive(false);
  Util::ShowPicture(*closedChestImage, chestData->chestClosedImageUrl, chestData->isChestClosedImageEmbedded);
  Util::ShowPicture(*openChestImage, chestData->chestOpenImageUrl, chestData->isChestOpenImageEmbedded);
}

void ChestDialog::ShowRewards() {
  closedChestImage->Object().SetActive(false);
  openChestImage->Object().SetActive(true);
  chestRewardsGrid->SetActive(true);
  // GetRewardsData takes a list of chests, so the single chest is wrapped in one.
  for (const auto& reward : ChestData::GetRewardsData({chestData}))
    chestRewardItems.emplace_back(rewardItemTemplate.Instantiate(*chestRewardsGrid))->Init(reward);
}

Routine ChestDialog::WaitForTap(std::string hint) {
  userActionText->SetText(hint);
  // The last wait may have stopped its fade halfway, so the hint is made opaque again.
  userActionText->color.a = 1;
  userActionText->Object().SetActive(true);
  Pulse(true);
  do {
    // Waiting a frame before the first check keeps a release that happens in the starting frame
    // from counting as this tap.
    co_yield NextFrame();
  } while (!Input::WasPointerReleased());
  // Pulse stores a new handle for each fade, so this is the one now running. The next fade starts
  // only from its end callback, so the chain ends here.
  StopRoutine(userActionTextFadeRoutine);
  userActionText->Object().SetActive(false);
}

void ChestDialog::Pulse(bool fadesOut) {
  userActionTextFadeRoutine =
      StartRoutine(Util::LerpTransparencyCoroutine(*userActionText, fadesOut ? transparencyAnimationMinValue : 1,
                                                   transparencyAnimationSpeedCoef, {this, [=, this] { Pulse(!fadesOut); }}));
}

}  // namespace ludo
