/*
 * Builds the objects of the loading scene and wires them together. The controller's `Build` adds
 * the title picture, has `LoadingBar::Build` make the bar, and stores that bar in the controller,
 * where `LoadNextScene` later waits for it to finish.
 */
#include "core/localisation/localize.h"
#include "core/theme/theme.h"
#include "platform/ui/canvas.h"
#include "screens/loading/loading_controller.h"
#include "screens/loading/title_picture.h"

namespace ludo {

LoadingBar& LoadingBar::Build(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "LoadingBar");
  object.Rect().Place({0.5F, 0}, {760, 190}, {0, 50});
  theme::Heading(object, "Loading", Localize::GetText("!!LOADING"), 44).Object().Rect().Place({0.5F, 1}, {760, 70}, {0, 0});
  Slider& progress = theme::Progress(object, "Progress", Tone::Gold, {760, 64});
  progress.Object().Rect().Place({0.5F, 0}, {760, 64}, {0, 56});
  Label& percent = theme::Heading(object, "Percent", "0%", 34);
  percent.Object().Rect().Place({0.5F, 0}, {200, 52});
  return object.Add<LoadingBar>([&](LoadingBar& bar) {
    bar.loadingProgress = progress;
    bar.loadingProgressText = percent;
  });
}

LoadingController& LoadingController::Build(SceneObject& parent) {
  BuildTitlePicture(parent);
  // The bar comes after the picture so that it is drawn over it. Only the bar is kept within the
  // safe area; the picture is a direct child of the canvas.
  LoadingBar& loadingBar = LoadingBar::Build(theme::SafeFill(parent, "SafeArea"));
  return parent.AddChild("LoadingController").Add<LoadingController>([&](LoadingController& controller) {
    controller.canvas = Canvas::Of(parent);
    controller.mainCamera = Scenes::Root().GetInChildren<Camera>();
    controller.vfxParent = parent;
    controller.bar = loadingBar;
  });
}

}  // namespace ludo
