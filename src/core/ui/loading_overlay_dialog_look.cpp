#include "core/theme/theme.h"
#include "core/ui/loading_overlay_dialog.h"

namespace ludo {

LoadingOverlayDialog& LoadingOverlayDialog::Build(SceneObject& parent) {
  SceneObject& object = theme::Fill(parent, "LoadingOverlayDialog");
  SceneObject& container = theme::Fill(object, "Container");
  theme::Backing(container, "ui/vignette");
  Image& circle = theme::Picture(container, "Circle", "ui/spinner_tint", {220, 220});
  circle.color = theme::Gold;
  return object.Add<LoadingOverlayDialog>([&](LoadingOverlayDialog& dialog) {
    dialog.container = container;
    dialog.rectTransforms = {container};
    dialog.loadingCircle = circle.Object();
  });
}

}  // namespace ludo
