#pragma once

#include <span>

#include "data/records/features.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"
#include "screens/setup/multiplier_effects.h"

namespace ludo {

// One stake in the arc over the chest. All stakes up to the selected one are lit in their colours. Only the selected one shows its number.
class FeeMultiplierItem : public Component {
 public:
  static constexpr float Size = 124;
  static FeeMultiplierItem& Build(SceneObject& parent);
  // Gives each layer the colour at the same index. Layers without a readable colour stay as they are.
  static void Paint(std::span<const Ref<Image>> layers, std::span<const std::string> colors);

  void Init(std::shared_ptr<FeeMultiplierData> multiplierData, size_t listIndex, bool active, bool unlocked);
  // The index in the city's list, which also counts the stakes that aren't shown.
  size_t Index() const { return index; }
  const std::shared_ptr<FeeMultiplierData>& Data() const { return data; }
  Event<>& OnTap() { return button->onClick; }

  void SetEnable(bool active, bool firstShow);
  void SetLockedState(bool locked);
  void UpdateMultiplierItem(std::span<const std::string> colors, bool selected);

  // Stops the effects of the last change of the stake.
  void Show();
  // These two play the effect of a change to the stake at `stepIndex`. Only that stake and those before it show the effect.
  void PlayForwardAnimation(const PrizeProgressItemColorData& colorData, size_t stepIndex, bool unlocked);
  void PlayBackwardAnimation(const PrizeProgressItemColorData& colorData, size_t stepIndex, bool unlocked);

 private:
  Ref<Button> button;
  Ref<SceneObject> background, lockContainer;
  Ref<SceneObject> coefficientArea;  // inside the background
  std::vector<Ref<Image>> iconLayers;
  Ref<Label> socketText;  // visible until the stake is lit
  Ref<Label> coefficientText;
  Ref<Animator> textAnimator;
  Ref<PrizeProgressItemEffects> prizeProgressItemEffects;

  std::shared_ptr<FeeMultiplierData> data;
  size_t index = 0;
};

}  // namespace ludo
