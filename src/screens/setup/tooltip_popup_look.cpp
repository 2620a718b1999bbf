/*
 * Builds the tooltip's dialog and the row that it repeats for each game mode. The rows are put
 * straight into the dialog's panel, whose column layout stacks them and whose height follows from
 * them. Both Build methods set the component's private fields in the callback given to Add.
 */
#include "core/localisation/localize_text.h"
#include "screens/setup/setup_look.h"
#include "screens/setup/tooltip_popup.h"

namespace ludo {

GameModeInfoItem& GameModeInfoItem::Build(SceneObject& parent) {
  SceneObject& row = theme::Box(parent, "ModeInfo", {860, 280});
  return row.Add<GameModeInfoItem>([&](GameModeInfoItem& item) {
    theme::Backing(row, "ui/panel_inset");
    item.picture = theme::Picture(row, "Picture", "modes/classic");
    item.picture->Object().Rect().Place({0, 0.5F}, {170, 170}, {30, 0});
    VerticalLayoutGroup& texts = theme::Column(row, "Texts", {}, 2);
    // The left margin of 230 clears the picture, which ends at 30 + 170 = 200, and leaves a gap of
    // 30.
    texts.Object().Rect().Stretch({230, 24, 10, 18});
    texts.SetControlledSizes(Sides::Both);
    texts.SetExpanded(Sides::Width);
    item.title = theme::Heading(texts.Object(), "Name", "", 48);
    item.title->color = theme::Gold;
    item.title->SetAnchor(TextAnchor::MiddleLeft);
    item.description = theme::Text(texts.Object(), "Description", "", 34);
    item.description->SetAnchor(TextAnchor::UpperLeft);
  });
}

TooltipPopup& TooltipPopup::Build(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "TooltipPopup");
  theme::DialogFrame frame = theme::Dialog(object, {970, 600});
  Localized(frame.title, "!!GAME_MODES");
  // Made before the loop below, so that the close button too is kept out of the column of rows.
  Button& close = theme::CloseButton(frame.panel);
  // The panel is made as high as its rows. The children that it already has are its frame, and don't count.
  for (SceneObject* part : frame.panel.Children()) theme::KeepOutOfLayout(*part);
  VerticalLayoutGroup& rows = frame.panel.Add<VerticalLayoutGroup>();
  // The 110 keeps the first row below the dialog's title, which takes no part in the layout.
  rows.SetPadding({0, 0, 110, 62});
  rows.SetSpacing(20);
  rows.SetChildAlignment(TextAnchor::UpperCenter);
  theme::FitHeight(frame.panel);
  return object.Add<TooltipPopup>([&](TooltipPopup& popup) {
    popup.popupContainer = frame.container;
    popup.unhideableTransforms = {frame.panel, close.Object()};
    // Has to be set here, because OnCreate adds its handler to this button.
    popup.closeButton = close;
    popup.infoParent = frame.panel;
  });
}

}  // namespace ludo
