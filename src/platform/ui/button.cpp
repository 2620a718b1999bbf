/*
 * Checks the button's state once, so `onClicked` still follows when a listener of `onClick`
 * disables it.
 */
#include "platform/ui/button.h"

namespace ludo {

void Button::OnCreate() {
  if (Outfit()) Outfit()(*this);
}

void Button::Click() {
  if (!IsInteractable() || !IsActive()) return;
  const auto where = [this] { return Object().Name(); };
  onClick.RaiseGuarded(where);
  onClicked.RaiseGuarded(where);
}

}  // namespace ludo
