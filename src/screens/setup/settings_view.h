#pragma once

#include "core/ui/view.h"

namespace ludo {

// UNBUILT race
class SettingsView : public AView {
 public:
  static SettingsView& Build(SceneObject& parent);
};

}  // namespace ludo
