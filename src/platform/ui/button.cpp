#include "platform/ui/button.h"

namespace ludo {

void Button::Click() {
  if (IsInteractable() && IsActive()) onClick.RaiseGuarded([this] { return Object().Name(); });
}

}  // namespace ludo
