/*
 * Builds the waiting overlay: a darkened container with a plate, on which a circle turns around a
 * die. The component turns only the object it gets as loadingCircle.
 */
#include "core/theme/theme.h"
#include "core/ui/loading_overlay_dialog.h"

namespace ludo {

LoadingOverlayDialog& LoadingOverlayDialog::Build(SceneObject& parent) {
  SceneObject& object = theme::Fill(parent, "LoadingOverlayDialog");
  SceneObject& container = theme::Fill(object, "Container");
  theme::Darken(container);
  SceneObject& plate = theme::Box(container, "Plate", {330, 330});  // makes the circle stand out from any background
  theme::Shadow(plate);
  theme::Backing(plate, "ui/panel_dark").takesTaps = false;
  // A sibling of the circle, not its child, so that it stays still.
  theme::Picture(plate, "Die", "dice/white_6", {112, 112});
  Image& circle = theme::Picture(plate, "Circle", "ui/spinner_tint", {268, 268});
  circle.color = theme::Gold;
  return object.Add<LoadingOverlayDialog>([&](LoadingOverlayDialog& dialog) {
    dialog.container = container;
    // The whole container counts as inside, not just the plate.
    dialog.rectTransforms = {container};
    dialog.loadingCircle = circle.Object();
  });
}

}  // namespace ludo
