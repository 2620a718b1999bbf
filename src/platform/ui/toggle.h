#pragma once

#include <vector>

#include "platform/base/callback.h"
#include "platform/ui/selectable.h"

namespace ludo {

class Toggle;

// Lets only one of its toggles be on. Toggles join by `Toggle::SetGroup`. The player can't tap the active toggle off. When the active
// toggle is destroyed, no other one is switched on. Toggles that wait for their destruction no longer count.
class ToggleGroup : public Component {
 public:
  // The toggle that is on, or none.
  Toggle* ActiveToggle() const;
  // Lets a tap switch off the toggle that is on.
  bool allowSwitchOff = false;

 private:
  friend class Toggle;
  std::vector<Ref<Toggle>> toggles;
};

// A switch. Code can switch it even while the player can't.
class Toggle : public Selectable {
 public:
  // Raised inside the setter, once for each real change. In a group, the toggles that go off raise theirs first.
  Event<bool> onValueChanged;
  // Shown while it is on, and while it is off; both optional.
  Ref<SceneObject> onMark, offMark;

  bool IsOn() const { return isOn; }
  void SetOn(bool on) { Change(on, true); }
  // Switches the toggle without any event, also for the toggles of its group that go off.
  void SetOnSilently(bool on) { Change(on, false); }

  ToggleGroup* Group() const { return group.Get(); }
  // Joins a group, or with none leaves the present one. A toggle that is on when it joins switches the others off.
  void SetGroup(ToggleGroup* newGroup);

  void OnCreate() override;

 protected:
  void Tapped(const PointerEvent&) override;

 private:
  void Change(bool on, bool tell);
  void ShowMarks();

  Ref<ToggleGroup> group;
  bool isOn = false;
};

}  // namespace ludo
