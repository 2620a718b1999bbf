/*
 * Builds the loading dialog as a darkened container with a panel, which holds the title and a
 * turning circle. The component goes on the outer object, because the container is switched off
 * while the dialog is hidden.
 */
#include "core/theme/theme.h"
#include "core/ui/loading_dialog.h"

namespace ludo {

LoadingDialog& LoadingDialog::Build(SceneObject& parent) {
  SceneObject& object = theme::Fill(parent, "LoadingDialog");
  SceneObject& container = theme::Fill(object, "Container");
  theme::Darken(container);
  SceneObject& panel = theme::Box(container, "Panel", {760, 380});
  theme::Shadow(panel);
  Image& background = theme::Backing(panel, "ui/card_tint");
  Label& title = theme::Shrinking(theme::Heading(panel, "Title", "", 60), 36);
  title.Object().Rect().Stretch({56, 56, 216, 40});
  Image& circle = theme::Picture(theme::Hang(theme::Box(panel, "Turning"), {160, 160}, {0, 52}), "Circle", "ui/spinner_tint", {160, 160});
  circle.color = theme::Gold;
  // The animation does the turning, so this dialog needs no routine such as
  // LoadingOverlayDialog::Spin.
  theme::Animate(circle.Object(), "accounts/spinner");
  return object.Add<LoadingDialog>([&](LoadingDialog& dialog) {
    dialog.container = container;
    dialog.rectTransforms = {panel};
    dialog.background = background;
    dialog.title = title;
  });
}

}  // namespace ludo
