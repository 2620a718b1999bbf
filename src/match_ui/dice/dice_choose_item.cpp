/*
 * Fills one choice with its value and the player's colour, and reports a press together with the
 * item itself, from which the receiver reads DiceNumber.
 */
#include "match_ui/dice/dice_choose_item.h"

#include "tutorial/actionable_object.h"
#include "tutorial/tutorial_manager.h"

namespace ludo {

void DiceChooseItem::Init(int diceNumber, Color playerDistinctiveColor, Callback<void(DiceChooseItem&)> onItemClick) {
  DiceNumber = diceNumber;
  numberText->SetText(std::to_string(diceNumber));
  numberTextGlow->SetText(std::to_string(diceNumber));
  for (auto& image : playerDistinctiveColorItems) image->color = playerDistinctiveColor.WithAlpha(image->color.a);
  // The callback is captured by value, because the parameter is gone by the time of a press.
  numberButton->onClick.Add({this, [this, onItemClick] { onItemClick(*this); }});
  SetTutorialView();
}

void DiceChooseItem::SetTutorialView() {
  // The key is made from DiceNumber, so Init sets that first. The value 5 gives "Dice_5".
  if (TutorialManager::Instance()->IsTutorialActive())
    numberButton->Object().GetOrAdd<UIActionableObject>().SetKey("Dice_" + std::to_string(DiceNumber));
}

}  // namespace ludo
