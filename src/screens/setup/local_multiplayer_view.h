#pragma once

#include "core/ui/view.h"

namespace ludo {

// UNBUILT race
class LocalMultiplayerView : public AView {
 public:
  static LocalMultiplayerView& Build(SceneObject& parent);
};

}  // namespace ludo
