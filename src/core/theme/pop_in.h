#pragma once

#include "platform/object/scene_object.h"

namespace ludo {

// Lets its object spring up whenever it is shown.
class PopIn : public Component {
 public:
  void OnEnable() override;
};

}  // namespace ludo
