#pragma once

#include "engine/state/match_enums.h"
#include "platform/object/build.h"
#include "platform/ui/image.h"

namespace ludo {

struct DiceResult;

// The little die on a player panel that stands for a rolled value still to be played. Those of a golden die are golden.
class DiceResultItem : public Component {
 public:
  Ref<Image> diceImage;
  std::vector<Ref<SceneObject>> diceSides;  // for the values 1 to 6

  void Init(const DiceResult& result);

  int Value() const { return value; }
  DiceType Type() const { return type; }

 private:
  int value = 0;
  DiceType type{};
};

}  // namespace ludo
