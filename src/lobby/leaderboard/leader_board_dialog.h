/*
 * Declares a dialog that needs no input: its parameters add no fields, and `SetParameters` ignores
 * what it is given.
 */
#pragma once

#include "core/ui/dialog.h"

namespace ludo {

// UNBUILT race
class LeaderBoardDialog : public ADialog {
 public:
  static LeaderBoardDialog& Build(SceneObject& parent);
  struct LeaderBoardDialogParameters : ADialogParameters {};
  static LeaderBoardDialogParameters ConstructParameters() { return {}; }
  void SetParameters(const ADialogParameters&) override {}
};

}  // namespace ludo
