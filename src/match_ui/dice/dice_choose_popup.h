#pragma once

#include "core/ui/popup.h"
#include "match_ui/dice/dice_choose_item.h"
#include "platform/ui/layout_group.h"

namespace ludo {

// Stands beside a token, and asks by which of the rolled values the token shall move.
class DiceChoosePopup : public ADynamicPopup {
 public:
  struct DiceChoosePopupParameters : APopupParameters {
    using APopupParameters::APopupParameters;
    Color PlayerDistinctiveColor;
    SpritePtr DiceChooseBackground;
    std::vector<int> DiceNumbersToShow;
    Callback<void(int)> OnDiceChosen;
    bool HideOnOutsideTap = true;
    int DiceValueWithHint = -1;
  };
  // `diceValueHiglight` is the recommended value, -1 for none. `onDiceChosen` is called at most once, after the popup has closed.
  static DiceChoosePopupParameters ConstructParameters(Vec2 worldPosition, Color playerDistinctiveColor, SpritePtr diceChooseBackground,
                                                       std::vector<int> diceNumbersToShow, Callback<void(int)> onDiceChosen,
                                                       bool hideOnOutsideTap, int diceValueHiglight);
  // Builds the popup with its widgets.
  static DiceChoosePopup& Build(SceneObject& parent);

  float diceContainerSizeBorderCoef = 0.12F;  // margin on each side, in widths of a cell
  Ref<Image> background;
  Ref<SceneObject> diceNumbersPanel;  // as wide as the cells
  Ref<GridLayoutGroup> diceNumbersGrid;
  Template<DiceChooseItem> diceNumbersTemplate;
  std::vector<Ref<Image>> playerDistinctiveColorItems;

  void SetParameters(const APopupParameters& parameters) override;
  void Show(Callback<void()> onHide) override;
  void Hide() override;
  void DiceNumberClicked(DiceChooseItem& chosenDice);

 private:
  DiceChoosePopupParameters given;
  std::vector<Ref<DiceChooseItem>> diceNumberItems;
};

}  // namespace ludo
