#pragma once

#include "platform/base/callback.h"
#include "platform/ui/selectable.h"

namespace ludo {

// A widget to tap. What the player sees of it are the pictures and texts of its object.
class Button final : public Selectable {
 public:
  // Raised when a tap ends on the button.
  Event<> onClick;
  // Raised after `onClick`, for reactions of the button itself, such as its sound. They stay when a screen replaces the listeners of
  // `onClick`.
  Event<> onClicked;

  // Does what a tap does. Nothing happens while the button can't be used or isn't shown.
  void Click();

  void OnCreate() override;

 protected:
  void Tapped(const PointerEvent&) override { Click(); }
};

}  // namespace ludo
