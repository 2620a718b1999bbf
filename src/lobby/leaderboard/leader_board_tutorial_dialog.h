/*
 * Declares the race's tutorial dialog, which takes no input: its parameter type adds no fields,
 * and `SetParameters` leaves the dialog unchanged.
 */
#pragma once

#include "core/ui/dialog.h"

namespace ludo {

// UNBUILT race
class LeaderBoardTutorialDialog : public ADialog {
 public:
  static LeaderBoardTutorialDialog& Build(SceneObject& parent);
  struct LeaderBoardTutorialDialogParameters : ADialogParameters {};
  static LeaderBoardTutorialDialogParameters ConstructParameters() { return {}; }
  void SetParameters(const ADialogParameters&) override {}
};

}  // namespace ludo
