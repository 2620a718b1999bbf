/*
 * Keeps callbacks under names and runs them when an event is raised or a value is set. An event
 * can have several listeners, a value has one setter. Callbacks run inside `Guarded`, with a label
 * that tells which name was being served.
 */
#include "platform/animation/animation_events.h"

#include <algorithm>

#include "platform/base/guard.h"

namespace ludo {

void AnimationEvents::On(std::string_view event, Callback<void()> call) {
  auto found = std::find_if(events.begin(), events.end(), [&](auto& one) { return one.first == event; });
  if (found == events.end()) found = events.insert(events.end(), {std::string(event), {}});
  found->second.AddOnce(std::move(call));
}

// A second call for the same name replaces the setter.
void AnimationEvents::OnValue(std::string_view value, Callback<void(float)> set) { values[std::string(value)] = std::move(set); }

void AnimationEvents::Raise(std::string_view event) {
  auto found = std::find_if(events.begin(), events.end(), [&](auto& one) { return one.first == event; });
  if (found == events.end()) return;
  Event<> listeners = found->second;  // a copy, because a listener may add further events
  Guarded([&] { return "Animation event " + std::string(event); }, [&] { listeners.Raise(); });
}

void AnimationEvents::SetValue(std::string_view value, float number) {
  auto found = values.find(value);
  if (found == values.end()) return;
  // A copy, because the setter may register another one under this name, which would replace the
  // callback while it runs.
  Callback<void(float)> set = found->second;
  Guarded([&] { return "Animated value " + std::string(value); }, [&] { set(number); });
}

std::vector<std::string> AnimationEvents::Names() const {
  std::vector<std::string> names;
  for (auto& [name, listeners] : events)
    if (!listeners.IsEmpty()) names.push_back(name);
  return names;
}

}  // namespace ludo
