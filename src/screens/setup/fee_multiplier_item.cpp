/*
 * Shows one stake with its lock, colours and number, and passes effects on to its
 * PrizeProgressItemEffects. Init must come first, since it sets the index that decides whether the
 * stake joins in an effect.
 */
#include "screens/setup/fee_multiplier_item.h"

namespace ludo {

void FeeMultiplierItem::Paint(std::span<const Ref<Image>> layers, std::span<const std::string> colors) {
  // Stops at the end of the shorter list, so surplus layers and surplus colours are ignored.
  for (size_t i = 0; i < std::min(layers.size(), colors.size()); i++) layers[i]->color = Color::Parse(colors[i]).value_or(layers[i]->color);
}

void FeeMultiplierItem::Init(std::shared_ptr<FeeMultiplierData> multiplierData, size_t listIndex, bool active, bool unlocked) {
  data = std::move(multiplierData);
  index = listIndex;
  SetEnable(active, true);
  SetLockedState(!unlocked);
  coefficientText->SetText("x" + std::to_string(data->multiplierCoef));
  socketText->SetText(coefficientText->Text());
  // Starts as not selected: the number stays hidden until a later call selects the stake.
  UpdateMultiplierItem(data->ColorsList, false);
  prizeProgressItemEffects->Init();
}

void FeeMultiplierItem::SetEnable(bool active, bool firstShow) {
  background->SetActive(active);
  // The text is animated when a stake is lit later, but not on its first appearance.
  if (active && !firstShow) textAnimator->Replay();
}

void FeeMultiplierItem::SetLockedState(bool locked) {
  lockContainer->SetActive(locked);
  socketText->Object().SetActive(!locked);
  coefficientArea->SetActive(!locked);
}

void FeeMultiplierItem::UpdateMultiplierItem(std::span<const std::string> colors, bool selected) {
  Paint(iconLayers, colors);
  coefficientText->Object().SetActive(selected);
}

void FeeMultiplierItem::Show() {
  textAnimator->SetEnabled(false);
  prizeProgressItemEffects->Show();
}

void FeeMultiplierItem::PlayForwardAnimation(const PrizeProgressItemColorData& colorData, size_t stepIndex, bool unlocked) {
  // A step to index 2 includes the stakes 0, 1 and 2, unless they are locked.
  prizeProgressItemEffects->PlayForwardAnimation(colorData, unlocked && index <= stepIndex);
}

void FeeMultiplierItem::PlayBackwardAnimation(const PrizeProgressItemColorData& colorData, size_t stepIndex, bool unlocked) {
  prizeProgressItemEffects->PlayBackwardAnimation(colorData, unlocked && index <= stepIndex);
}

}  // namespace ludo
