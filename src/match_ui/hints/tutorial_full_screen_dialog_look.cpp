/*
 * Builds the dialog's darkened screen and, on it, a panel with a picture, a message and one
 * button. Texts start empty, and `SetParameters` fills them in.
 */
#include "core/theme/pop_in.h"
#include "core/theme/theme.h"
#include "match_ui/hints/tutorial_full_screen_dialog.h"

namespace ludo {

TutorialFullScreenDialog& TutorialFullScreenDialog::Build(SceneObject& parent) {
  SceneObject& object = theme::Fill(parent, "TutorialFullScreenDialog");
  SceneObject& container = theme::Fill(object, "Container");
  theme::Darken(container);
  SceneObject& panel = theme::Box(container, "Panel", {900, 820});
  panel.Add<PopIn>();
  theme::Shadow(panel);
  theme::Backing(panel, "ui/panel_framed");
  // The picture rises 180 units above the panel, so 300 of its 480 units lie within it.
  theme::Picture(panel, "Mark", "logo/mark", {480, 480}).Object().Rect().Place({0.5F, 1}, {480, 480}, {0, 180});
  Label& message = theme::Shrinking(theme::Text(panel, "Message", "", 50), 32);
  // The margins keep the message clear of the 300 units of the picture and of the button, which
  // ends 70 + 150 = 220 units above the lower edge.
  message.Object().Rect().Stretch({80, 80, 300, 240});
  Button& button = theme::TextButton(panel, "Button", Tone::Green, "", {480, 150});
  button.Object().Rect().Place({0.5F, 0}, {480, 150}, {0, 70});
  return object.Add<TutorialFullScreenDialog>([&](TutorialFullScreenDialog& dialog) {
    dialog.container = container;
    dialog.messageText = message;
    dialog.button = button;
    dialog.buttonTextComponent = theme::Caption(button);
  });
}

}  // namespace ludo
