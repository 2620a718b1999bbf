/*
 * Claims presses or drags only while a matching listener exists. One for any drag stage claims the
 * whole drag, whatever its direction; `Select` listeners claim neither.
 */
#include "platform/ui/event_trigger.h"

#include "platform/object/scene_object.h"

namespace ludo {

bool EventTrigger::HandlesPress() const { return IsHeard(TriggerType::Press) || IsHeard(TriggerType::Release); }

bool EventTrigger::HandlesDrag(Vec2) const {
  return IsHeard(TriggerType::DragBegin) || IsHeard(TriggerType::Drag) || IsHeard(TriggerType::DragEnd);
}

void EventTrigger::Tell(TriggerType type, const PointerEvent& event) {
  listeners[static_cast<size_t>(type)].RaiseGuarded([this] { return Object().Name(); }, event);
}

}  // namespace ludo
