#pragma once

#include "platform/object/scene_object.h"

namespace ludo {

// Lets the device's back key press the button of its object, but only while a finger could. So the key closes what lies in front, one thing
// a press, and if taps can't reach the button (a dialog, the tutorial, a match that is loading), the key can't either.
class BackKey : public Component {
 public:
  // Before the interface has its keys: a press that ends an edit must do nothing else.
  static constexpr UpdateOrder updateOrder = UpdateOrder::Queue;

  void OnUpdate() override;
};

}  // namespace ludo
