#pragma once

#include <vector>

#include "platform/base/callback.h"
#include "platform/ui/selectable.h"

namespace ludo {

class Toggle;

// Makes toggles exclusive. Joining: `Toggle::SetGroup`. The one that is on can't be tapped off, and when it is destroyed no other one is
// switched on in its place. Toggles that wait for their destruction no longer count.
class ToggleGroup : public Component {
 public:
  // The one that is on; none when none is.
  Toggle* ActiveToggle() const;
  // Lets a tap switch the toggle off that is on.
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
  // Without any event, also for others of its group that go off.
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
