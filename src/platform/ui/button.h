#pragma once

#include "platform/base/callback.h"
#include "platform/ui/selectable.h"

namespace ludo {

// A widget to tap. Its pictures and texts are those of its object.
class Button final : public Selectable {
 public:
  // Raised when a tap ends on it.
  Event<> onClick;
  // Raised after that, for reactions of the button itself, such as its sound. Screens that replace the listeners of `onClick` leave these
  // alone.
  Event<> onClicked;

  // Does what a tap does: nothing while it can't be used or isn't shown.
  void Click();

  void OnCreate() override;

 protected:
  void Tapped(const PointerEvent&) override { Click(); }
};

}  // namespace ludo
