/*
 * Builds the message dialog from the common frame and connects the component to the parts that it
 * fills and switches.
 */
#include "core/ui/info_dialog.h"
#include "core/ui/message_frame.h"

namespace ludo {

InfoDialog& InfoDialog::Build(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "InfoDialog");
  MessageFrame frame = MessageFrame::Build(object);
  return object.Add<InfoDialog>([&](InfoDialog& dialog) {
    dialog.container = frame.container;
    dialog.rectTransforms = {frame.panel};
    dialog.title = frame.title;
    // SetParameters switches this parent of the title, so an empty title takes its ribbon away
    // too.
    dialog.titleRibbon = *frame.title.Object().Parent();
    dialog.description = frame.description;
    dialog.buttonsGrid = frame.buttons;
    dialog.okButton = frame.AddButton("Ok", Tone::Green);
    dialog.okBtnText = theme::Caption(*dialog.okButton);
    dialog.cancelButton = frame.AddButton("Cancel", Tone::Blue);
    dialog.cancelBtnText = theme::Caption(*dialog.cancelButton);
  });
}

}  // namespace ludo
