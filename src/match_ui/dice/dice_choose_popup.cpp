/*
 * Offers the rolled values as a row of cells and reports the chosen one. SetParameters stores a
 * copy of the request, and Show builds the cells from it, so it has to come first. A press goes
 * from the cell to DiceNumberClicked, which closes the popup and then calls the requester.
 */
#include "match_ui/dice/dice_choose_popup.h"

#include "platform/ui/rect_transform.h"
#include "services/util/util.h"

namespace ludo {

DiceChoosePopup::DiceChoosePopupParameters DiceChoosePopup::ConstructParameters(Vec2 worldPosition, Color playerDistinctiveColor,
                                                                                SpritePtr diceChooseBackground,
                                                                                std::vector<int> diceNumbersToShow,
                                                                                Callback<void(int)> onDiceChosen, bool hideOnOutsideTap,
                                                                                int diceValueHiglight) {
  DiceChoosePopupParameters parameters(worldPosition, true);
  parameters.PlayerDistinctiveColor = playerDistinctiveColor;
  parameters.DiceChooseBackground = std::move(diceChooseBackground);
  parameters.DiceNumbersToShow = std::move(diceNumbersToShow);
  parameters.OnDiceChosen = std::move(onDiceChosen);
  parameters.HideOnOutsideTap = hideOnOutsideTap;
  parameters.DiceValueWithHint = diceValueHiglight;
  return parameters;
}

void DiceChoosePopup::SetParameters(const APopupParameters& parameters) {
  given = parameters.As<DiceChoosePopupParameters>();
  hideOnOutsideTap = given.HideOnOutsideTap;
  for (auto& image : playerDistinctiveColorItems) image->color = given.PlayerDistinctiveColor;
  ADynamicPopup::SetParameters(parameters);
}

void DiceChoosePopup::Show(Callback<void()> onHideCallback) {
  // The popup can be shown again, so the cells of the last showing have to go first.
  Util::RemoveObjectsAndClearList(diceNumberItems);
  for (int number : given.DiceNumbersToShow) {
    DiceChooseItem& item = diceNumbersTemplate.Instantiate(diceNumbersGrid->Object());
    item.Init(number, given.PlayerDistinctiveColor, {this, &DiceChoosePopup::DiceNumberClicked});
    // Equal values get a cell each, and the hint would mark them both.
    item.SetActiveChooseCTA(number == given.DiceValueWithHint);
    diceNumberItems.push_back(item);
  }
  RectTransform& panel = diceNumbersPanel->Rect();
  const float cell = diceNumbersGrid->CellSize().x, count = static_cast<float>(given.DiceNumbersToShow.size());
  // There is one gap fewer than cells. With cells of 124, gaps of 14 and a margin of 0.3, two
  // values need 124 * 2.6 + 14 = 336.4. The height stays.
  panel.SetSize({cell * (count + 2 * diceContainerSizeBorderCoef) + diceNumbersGrid->Spacing().x * (count - 1), panel.Size().y});
  background->SetSprite(given.DiceChooseBackground);
  ADynamicPopup::Show(std::move(onHideCallback));
}

void DiceChoosePopup::Hide() {
  ADynamicPopup::Hide();
  // The callback belongs to one showing, and Show hands over a new one.
  onHide = nullptr;
}

void DiceChoosePopup::DiceNumberClicked(DiceChooseItem& chosenDice) {
  const int number = chosenDice.DiceNumber;
  Hide();
  // The member is emptied before the call, not after it. If the callback opens the popup again,
  // SetParameters stores a new callback, which must not be wiped.
  std::exchange(given.OnDiceChosen, nullptr)(number);
}

}  // namespace ludo
