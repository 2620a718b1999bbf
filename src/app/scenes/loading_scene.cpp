/*
 * Builds two scenes that each have a camera and a canvas of their own. One shows just the title
 * picture while a checker may ask for consent, and the other shows the loading view.
 */
#include "app/scenes/loading_scene.h"

#include "core/ui/info_dialog.h"
#include "core/ui/problem_explanation_dialog.h"
#include "platform/scene/camera.h"
#include "platform/ui/canvas.h"
#include "screens/loading/loading_controller.h"
#include "screens/loading/title_picture.h"
#include "services/consent/gdpr_consent_checker.h"

namespace ludo {

void BuildConsentScene(SceneObject& root) {
  root.AddChild("Camera").Add<Camera>();
  BuildTitlePicture(Canvas::New(root).Object());
  root.AddChild("GDPRConsentChecker").Add<GDPRConsentChecker>([](GDPRConsentChecker& checker) { checker.asksAtStart = true; });
}

void BuildLoadingScene(SceneObject& root) {
  root.AddChild("Camera").Add<Camera>();
  SceneObject& canvas = Canvas::New(root).Object();
  LoadingController::Build(canvas);
  // The dialogs come after the loading view, so that they are drawn in front of it.
  ProblemExplanationDialog::Build(canvas);
  InfoDialog::Build(canvas);
}

}  // namespace ludo
