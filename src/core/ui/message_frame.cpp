/*
 * Builds the column that the common dialogs share and returns references to its parts. A dialog
 * calls Build first, then AddButton for its buttons, and connects its component to the results.
 */
#include "core/ui/message_frame.h"

#include "core/localisation/localize_horizontal_layout.h"

namespace ludo {

static constexpr float width = 920, buttonHeight = 128;

MessageFrame MessageFrame::Build(SceneObject& dialog, float pictureHeight) {
  theme::DialogFrame frame = theme::Dialog(dialog, {width, 600});
  SceneObject& panel = frame.panel;
  // Must run before the picture, text and row are added: it takes out of the column only what
  // theme::Dialog has put into the panel.
  for (SceneObject* decoration : panel.Children()) theme::KeepOutOfLayout(*decoration);
  panel.Add<VerticalLayoutGroup>([](VerticalLayoutGroup& column) {
    column.SetPadding({64, 64, 120, 72});
    column.SetSpacing(44);
    column.SetChildAlignment(TextAnchor::MiddleCenter);
    column.SetControlledSizes(Sides::Both);
    column.SetExpanded(Sides::Width);
  });
  theme::FitHeight(panel);

  SceneObject* picture = nullptr;
  if (pictureHeight > 0) {
    picture = &theme::Box(panel, "Picture");
    theme::KeepSize(*picture, {-1, pictureHeight});
  }
  Label& description = theme::Text(panel, "Description", "", 46);
  // The width less the column's side paddings of 64: 920 - 128 = 792. Two buttons of 380 take 760
  // of it.
  HorizontalLayoutGroup& row = theme::Row(panel, "Buttons", {width - 128, buttonHeight});
  theme::KeepSize(row.Object(), {-1, buttonHeight});
  row.Object().Add<LocalizeHorizontalLayout>();
  return {frame.container, panel, frame.title, picture, description, row.Object()};
}

Button& MessageFrame::AddButton(std::string name, Tone tone) {
  return theme::TextButton(buttons, std::move(name), tone, "", {380, buttonHeight});
}

}  // namespace ludo
