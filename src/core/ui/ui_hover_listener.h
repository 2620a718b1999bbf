#pragma once

#include "platform/ui/interface.h"

namespace ludo {

// Tells the board when a finger belongs to the interface.
class UIHoverListener : public Component {
 public:
  // Whether a finger was on the interface when this frame began.
  static bool CheckIsUndeUI() { return Interface::IsPointerOver(); }
};

}  // namespace ludo
