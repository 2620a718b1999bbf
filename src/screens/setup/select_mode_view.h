#pragma once

#include "core/ui/view.h"

namespace ludo {

// UNBUILT race
class SelectModeView : public AView {
 public:
  static SelectModeView& Build(SceneObject& parent);
};

}  // namespace ludo
