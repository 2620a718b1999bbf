/*
 * Mirrors a toggle's state onto two objects, following its change events.
 */
#include "core/ui/ui_switch.h"

#include "platform/ui/toggle.h"

namespace ludo {

void UISwitch::OnCreate() { Object().Get<Toggle>()->onValueChanged.Add({this, &UISwitch::OnValueChanged}); }

// Applies the state that the toggle starts with, which needs no change to take effect.
void UISwitch::OnStart() { OnValueChanged(Object().Get<Toggle>()->IsOn()); }

void UISwitch::OnValueChanged(bool isToggleOn) {
  isOn = isToggleOn;
  if (onObj) onObj->SetActive(isOn);
  if (offObj) offObj->SetActive(!isOn);
}

}  // namespace ludo
