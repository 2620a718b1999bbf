#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/callback.h"
#include "platform/object/component.h"

namespace ludo {

// Connects clips with code: the components beside the animator register callbacks here, under the names that the clips use for events and
// values. A name without a callback does nothing.
class AnimationEvents : public Component {
 public:
  // Calls `call` whenever a clip on this object raises the event. Adding the same callback again changes nothing.
  void On(std::string_view event, Callback<void()> call);
  // Hands a number that clips animate to `set`, in every frame in which it is animated.
  void OnValue(std::string_view value, Callback<void(float)> set);

  void Raise(std::string_view event);
  void SetValue(std::string_view value, float number);
  // The events that have a listener, in the order in which they were added.
  std::vector<std::string> Names() const;

 private:
  std::vector<std::pair<std::string, Event<>>> events;
  std::map<std::string, Callback<void(float)>, std::less<>> values;
};

}  // namespace ludo
