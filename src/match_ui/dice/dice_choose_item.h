#pragma once

#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"

namespace ludo {

// One value in the popup that asks which die to play.
class DiceChooseItem : public Component {
 public:
  Ref<Button> numberButton;
  Ref<Label> numberText, numberTextGlow;
  Ref<SceneObject> chooseCTA;  // marks the value that the hint recommends
  std::vector<Ref<Image>> playerDistinctiveColorItems;

  int DiceNumber = 0;

  void Init(int diceNumber, Color playerDistinctiveColor, Callback<void(DiceChooseItem&)> onItemClick);
  void SetActiveChooseCTA(bool active) { chooseCTA->SetActive(active); }

 private:
  void SetTutorialView();
};

}  // namespace ludo
