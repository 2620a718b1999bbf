#pragma once

#include "platform/ui/interface.h"

namespace ludo {

// Tells the board when a finger belongs to the interface.
class UIHoverListener : public Component {
 public:
  // As it was when the frame began.
  static bool CheckIsUndeUI() { return Interface::IsPointerOver(); }
};

}  // namespace ludo
