#pragma once

#include <array>

#include "platform/base/callback.h"
#include "platform/object/component.h"
#include "platform/ui/pointer_targets.h"

namespace ludo {

enum class TriggerType : uint8_t { Press, Release, Select, DragBegin, Drag, DragEnd };

// Tells listeners what a finger does on its object, also if the object has a widget. The trigger keeps presses or drags from the objects
// above only if it has a listener for them.
class EventTrigger : public Component, public PressTarget, public DragTarget {
 public:
  Event<const PointerEvent&>& On(TriggerType type) { return listeners[static_cast<size_t>(type)]; }

  bool HandlesPress() const override;
  void OnPress(const PointerEvent& event) override { Tell(TriggerType::Press, event); }
  void OnRelease(const PointerEvent& event) override { Tell(TriggerType::Release, event); }
  bool HandlesDrag(Vec2 direction) const override;
  void OnDragBegin(const PointerEvent& event) override { Tell(TriggerType::DragBegin, event); }
  void OnDrag(const PointerEvent& event) override { Tell(TriggerType::Drag, event); }
  void OnDragEnd(const PointerEvent& event) override { Tell(TriggerType::DragEnd, event); }

 private:
  friend class Interface;
  void Tell(TriggerType type, const PointerEvent& event);
  bool IsHeard(TriggerType type) const { return !listeners[static_cast<size_t>(type)].IsEmpty(); }

  std::array<Event<const PointerEvent&>, 6> listeners;
};

}  // namespace ludo
