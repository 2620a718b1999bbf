#pragma once

#include <optional>

#include "platform/object/component.h"
#include "services/analytics/analytics_parameter_data.h"
#include "services/analytics/user_main_properties.h"

namespace ludo {

// One back-end that analytics events go to. `AnalyticsService` makes those that the configuration switches on, and hands each event to all.
class AnalyticsBaseManager : public Component {
 public:
  static constexpr const char *RAM = "KavrinR_RealR_FreeR_DeviceR", *FPS = "FPS";

  // Start and stop collecting.
  virtual void Init() = 0;
  virtual void Disable() = 0;
  virtual void SetUserProperties(const UserMainProperties& properties) = 0;
  // Returns all parameters that go with the event. Each back-end overrides this function to send the event as well.
  virtual AnalyticsParameters SendEvent(std::string_view eventName, const AnalyticsParameters& parameters);

 protected:
  // Puts the parameters that describe the device before the event's own, once the player is known.
  virtual AnalyticsParameters InitBaseParamsAndMerge(const AnalyticsParameters& secondParrams) const;

  std::optional<UserMainProperties> userMainProperties;
};

}  // namespace ludo
