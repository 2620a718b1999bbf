#pragma once

#include "core/ui/dialog.h"

namespace ludo {

// Covers the screen while something takes its time, and shows by a turning circle that the game is alive.
class LoadingOverlayDialog : public ADialog {
 public:
  struct LoadingOverlayDialogParameters : ADialogParameters {};
  static LoadingOverlayDialogParameters ConstructParameters() { return {}; }
  static LoadingOverlayDialog& Build(SceneObject& parent);

  Ref<SceneObject> loadingCircle;

  void SetParameters(const ADialogParameters& /*parameters*/) override {}
  void Show(Callback<void()> onHide) override;
  void Hide() override;

 private:
  Routine Spin();
  RoutineHandle spinning;
};

}  // namespace ludo
