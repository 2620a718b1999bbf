#pragma once

#include <span>

#include "data/records/features.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"
#include "screens/setup/multiplier_effects.h"

namespace ludo {

// One stake in the arc over the chest. All up to the selected one are lit, in its colours; only that one says its number.
class FeeMultiplierItem : public Component {
 public:
  static constexpr float Size = 124;
  static FeeMultiplierItem& Build(SceneObject& parent);
  // Gives each layer the colour at its place in the list, as far as there is a readable one.
  static void Paint(std::span<const Ref<Image>> layers, std::span<const std::string> colors);

  void Init(std::shared_ptr<FeeMultiplierData> multiplierData, size_t listIndex, bool active, bool unlocked);
  // Its place in the city's list, where stakes that aren't shown count too.
  size_t Index() const { return index; }
  const std::shared_ptr<FeeMultiplierData>& Data() const { return data; }
  Event<>& OnTap() { return button->onClick; }

  void SetEnable(bool active, bool firstShow);
  void SetLockedState(bool locked);
  void UpdateMultiplierItem(std::span<const std::string> colors, bool selected);

  // Ends what the last step set off.
  void Show();
  // A step to the stake at `stepIndex` shows on it and on those before.
  void PlayForwardAnimation(const PrizeProgressItemColorData& colorData, size_t stepIndex, bool unlocked);
  void PlayBackwardAnimation(const PrizeProgressItemColorData& colorData, size_t stepIndex, bool unlocked);

 private:
  Ref<Button> button;
  Ref<SceneObject> background, lockContainer;
  Ref<SceneObject> coefficientArea;  // inside the background
  std::vector<Ref<Image>> iconLayers;
  Ref<Label> socketText;  // seen until the stake is lit
  Ref<Label> coefficientText;
  Ref<Animator> textAnimator;
  Ref<PrizeProgressItemEffects> prizeProgressItemEffects;

  std::shared_ptr<FeeMultiplierData> data;
  size_t index = 0;
};

}  // namespace ludo
