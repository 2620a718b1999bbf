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
  // The one that is on; none when none is.
  Toggle* ActiveToggle() const;
  // Lets a tap switch off the toggle that is on.
  bool allowSwitchOff = false;

 private:
  friend class Toggle;
  std::vector<Ref<Toggle>> toggles;
};

// A switch. Code may switch it whether or not it can be tapped.
class Toggle : public Selectable {
 public:
  // Raised inside the setter, once for each real change. In a group, those that go off come first.
  Event<bool> onValueChanged;
  // Shown while it is on, and while it is off; both optional.
  Ref<SceneObject> onMark, offMark;

  bool IsOn() const { return isOn; }
  void SetOn(bool on) { Change(on, true); }
  // Raises no event, not even for others of its group that go off.
  void SetOnSilently(bool on) { Change(on, false); }

  ToggleGroup* Group() const { return group.Get(); }
  // Joins a group, or leaves it (none). Joining while on switches the others off.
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
