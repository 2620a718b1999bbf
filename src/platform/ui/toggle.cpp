/*
 * Switches toggles and lets one that goes on switch off the others of its group. Taps and setters
 * all end in `Change`, which updates the marks, then the group, and raises the event last.
 */
#include "platform/ui/toggle.h"

namespace ludo {

Toggle* ToggleGroup::ActiveToggle() const {
  for (const Ref<Toggle>& toggle : toggles)
    if (toggle && toggle->IsOn() && !toggle->Object().IsDying()) return toggle.Get();
  return nullptr;
}

void Toggle::OnCreate() {
  ShowMarks();
  if (Outfit()) Outfit()(*this);
}

void Toggle::SetGroup(ToggleGroup* newGroup) {
  if (group == newGroup) return;
  if (group) std::erase(group->toggles, Ref<Toggle>(this));
  group = newGroup;
  if (!group) return;
  std::erase_if(group->toggles, [](const Ref<Toggle>& toggle) { return !toggle; });
  group->toggles.push_back(this);
  if (!isOn) return;
  for (const Ref<Toggle>& other : std::vector(group->toggles))
    if (other && other != this) other->Change(false, true);
}

void Toggle::Tapped(const PointerEvent&) {
  bool isHeldByGroup = isOn && group && !group->allowSwitchOff;
  if (!isHeldByGroup) SetOn(!isOn);
}

void Toggle::Change(bool on, bool tell) {
  if (isOn == on || IsDestroyed()) return;
  isOn = on;
  ShowMarks();
  // `isOn` is already true here, so a handler of another toggle finds this one on. The loop runs
  // over a copy, since such a handler can change the group.
  if (on && group)
    for (const Ref<Toggle>& other : std::vector(group->toggles))
      if (other && other != this && !other->Object().IsDying()) other->Change(false, tell);
  if (tell) onValueChanged.RaiseGuarded([this] { return Object().Name(); }, on);
}

void Toggle::ShowMarks() {
  if (onMark) onMark->SetActive(isOn);
  if (offMark) offMark->SetActive(!isOn);
}

}  // namespace ludo
