/*
 * Builds the popup's panel and, through a template, the lines within it. The panel is a column
 * that takes its height from its lines, so pieces that are not lines must be kept out of the
 * layout. It starts at scale 0, and `Show` lets it grow about its pivot.
 */
#include "core/theme/theme.h"
#include "match_ui/hints/in_game_hint_popup.h"

namespace ludo {

GoalItem& GoalItem::Build(SceneObject& parent) {
  SceneObject& row = theme::Box(parent, "Hint", {600, 132});
  Image& icon = theme::Icon(row, "Icon", "ui/star_full", 104);
  icon.Object().Rect().Place({0, 0.5F}, {104, 104}, {0, 0});
  Label& text = theme::Shrinking(theme::Text(row, "Text", "", 38));
  text.SetAnchor(TextAnchor::MiddleLeft);
  // The text starts at 130, which leaves 26 units beside the picture of 104.
  text.Object().Rect().Stretch({130, 0, 8, 8});
  Image& divider = theme::Paint(theme::Box(row, "Divider"), theme::InkSoft.WithAlpha(0.3F));
  divider.takesTaps = false;
  divider.Object().Rect().SetAnchors({0, 0}, {1, 0});
  divider.Object().Rect().SetSizeDelta({0, 4});
  // This lies below the row's lower edge, in the gap of 14 units that the popup's column leaves
  // between two lines.
  divider.Object().Rect().SetAnchoredPosition({0, -9});
  return row.Add<GoalItem>([&](GoalItem& item) {
    item.icon = icon;
    item.text = text;
    item.divider = divider.Object();
  });
}

// The popup hangs below the button that opens it, and grows out of this button. The button stands a little to the right of the screen's
// middle.
InGameHintPopUp& InGameHintPopUp::Build(SceneObject& parent) {
  SceneObject& object = theme::Fill(parent, "InGameHintPopUp");
  SceneObject& container = theme::Box(object, "Container", {0, 0});
  constexpr float buttonAt = 0.72F;  // where the button stands, as a part of the popup's width
  SceneObject& panel = theme::Box(container, "Panel", {690, 300});
  // Scaling keeps this point of the upper edge in place. Of the 690 units of width, about 497 lie
  // to its left and 193 to its right. The arrow is anchored at the same share of the width, so
  // both must use `buttonAt`.
  panel.Rect().SetPivot({buttonAt, 1});
  panel.Rect().SetAnchoredPosition({0, -44});
  panel.SetLocalScale(0);
  theme::KeepOutOfLayout(theme::Shadow(panel, {28, 28, 16, 40}).Object());
  theme::KeepOutOfLayout(theme::Backing(panel, "ui/tooltip").Object());
  panel.Add<VerticalLayoutGroup>([](VerticalLayoutGroup& column) {
    column.SetPadding({44, 44, 36, 44});
    column.SetSpacing(14);
    column.SetChildAlignment(TextAnchor::UpperCenter);
  });
  theme::FitHeight(panel);
  Image& arrow = theme::Picture(panel, "Arrow", "ui/tooltip_arrow");
  theme::KeepOutOfLayout(arrow.Object());
  arrow.Object().Rect().SetAnchors({buttonAt, 1}, {buttonAt, 1});
  arrow.Object().Rect().SetPivot({0.5F, 1});
  arrow.Object().Rect().SetAnchoredPosition({0, -9});
  // The negative scale turns the arrow upside down about its pivot at the upper edge, so it points
  // upwards out of the panel, with 9 units overlapping it.
  arrow.Object().SetLocalScale({1, -1});
  return object.Add<InGameHintPopUp>([&](InGameHintPopUp& popup) {
    popup.popupContainer = container;
    popup.unhideableTransforms = {panel};
    popup.hintPanel = panel;
    popup.hintContinerParent = panel;
    popup.goalItemTemplate = {&GoalItem::Build};
  });
}

}  // namespace ludo
