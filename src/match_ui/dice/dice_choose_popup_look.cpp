/*
 * Builds the popup of dice values and the cells it is filled with. The popup itself starts with an
 * empty grid, and BuildCell is handed over as the template from which Show makes one cell for each
 * value. The panel's width here is provisional, because Show fits it to the number of values.
 */
#include "core/theme/theme.h"
#include "match_ui/dice/dice_choose_popup.h"
#include "platform/animation/animator.h"

namespace ludo {
namespace {

// Shared by the cells and the grid, whose cell size also sets the panel's width in Show.
constexpr float CellSize = 124;

DiceChooseItem& BuildCell(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "Choice", {CellSize, CellSize});
  SceneObject& body = theme::Box(object, "Body", {CellSize, CellSize});
  SceneObject& hint = theme::Box(body, "Hint", {CellSize, CellSize});
  // At 300 the light reaches 88 beyond each side of the cell, so it shows around the card that is
  // drawn over it.
  Image& light = theme::Picture(hint, "Light", "fx/glow_tint", {300, 300});
  light.look.blend = Blend::Additive;
  light.color = theme::Gold;
  Image& face = theme::Backing(body, "ui/card_tint");
  Label& glow = theme::Heading(body, "Glow", "", 76);
  // The glow is the same number with a thick white outline, drawn beneath the plain one. Both need
  // the same text, size and rectangle to cover each other.
  glow.SetOutline(13, colors::White);
  Label& number = theme::Heading(body, "Number", "", 76);
  for (Label* label : {&glow, &number}) label->Object().Rect().Stretch({0, 0, 0, 8});
  SceneObject& mark = theme::Box(hint, "Mark", {56, 56});
  // The mark's middle is 62 + 24 = 86 above the middle of the cell, so it stands clear of the
  // card.
  mark.Rect().SetAnchoredPosition({0, CellSize / 2 + 24});
  Image& arrow = theme::Picture(mark, "Arrow", "ui/pointer_arrow", {64, 51});
  arrow.Object().SetLocalRotation(-90);
  theme::Animate(mark, "match/choose");
  return object.Add<DiceChooseItem>([&](DiceChooseItem& item) {
    item.numberButton = object.Add<Button>();
    item.numberText = number;
    item.numberTextGlow = glow;
    // The light and the mark are both children of the hint, so one switch shows or hides them
    // together.
    item.chooseCTA = hint;
    item.playerDistinctiveColorItems = {face};
  });
}

}  // namespace

// The popup stands on the token: at the bottom the arrow, which points at the token, and above it the frame with the values.
DiceChoosePopup& DiceChoosePopup::Build(SceneObject& parent) {
  SceneObject& object = theme::Fill(parent, "DiceChoosePopup");
  SceneObject& container = theme::Box(object, "Container", {400, 220});
  // The pivot at the middle of the lower edge keeps that point in place when the container is
  // scaled or resized.
  container.Rect().SetPivot({0.5F, 0});
  Image& arrow = theme::Picture(container, "Arrow", "ui/speech_tint_arrow");
  SceneObject& panel = theme::Box(container, "Panel", {400, 176});
  panel.Rect().Place({0.5F, 0}, {400, 176}, {0, 30});
  arrow.Object().Rect().Place({0.5F, 0}, arrow.Sprite()->size);
  Image& background = theme::Backing(panel, "board/dice_frame_red");
  SceneObject& grid = theme::Box(panel, "Values");
  grid.Rect().Stretch({0, 0, 0, 6});
  grid.Add<GridLayoutGroup>([](GridLayoutGroup& group) {
    group.SetCellSize({CellSize, CellSize});
    group.SetSpacing({14, 0});
    // The width computed in Show counts on a single row.
    group.SetRows(1);
    group.SetChildAlignment(TextAnchor::MiddleCenter);
  });
  return object.Add<DiceChoosePopup>([&](DiceChoosePopup& popup) {
    popup.popupContainer = container;
    popup.unhideableTransforms = {panel};
    popup.scalablePanel = panel;
    popup.background = background;
    popup.diceNumbersPanel = panel;
    popup.diceNumbersGrid = grid.Get<GridLayoutGroup>();
    popup.diceNumbersTemplate = {BuildCell};
    popup.playerDistinctiveColorItems = {arrow};
    // Replaces the default margin of 0.12: each side gets 0.3 * 124 = 37.2.
    popup.diceContainerSizeBorderCoef = 0.3F;
  });
}

}  // namespace ludo
