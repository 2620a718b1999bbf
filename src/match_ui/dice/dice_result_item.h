#pragma once

#include "engine/generator/dice_result.h"
#include "platform/object/build.h"
#include "platform/ui/image.h"

namespace ludo {

// The little die on a player panel that stands for a rolled value still to be played. It is golden if the value comes from a golden die.
class DiceResultItem : public Component {
 public:
  static constexpr float Size = 58;

  Ref<Image> diceImage;
  std::vector<Ref<SceneObject>> diceSides;  // for the values 1 to 6

  void Init(const ludo::DiceResult& result);
  const ludo::DiceResult& DiceResult() const { return diceResult; }

 private:
  ludo::DiceResult diceResult;
};

}  // namespace ludo
