#pragma once

#include "platform/object/scene_object.h"

namespace ludo {

// Lets the device's back key press the button of its object, but only while a finger could reach the button. So each press of the key
// closes only what lies in front. While a dialog, the tutorial or a match that is loading covers the button, the key doesn't press it.
class BackKey : public Component {
 public:
  // Runs before the interface handles the keys. So it still sees that a text is being edited: the key then only ends the edit.
  static constexpr UpdateOrder updateOrder = UpdateOrder::Queue;

  void OnUpdate() override;
};

}  // namespace ludo
