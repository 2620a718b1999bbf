#pragma once

#include "core/singletons/mono_singleton.h"
#include "core/util/user_main_properties.h"
#include "platform/base/ordered_map.h"
#include "services/analytics/analytics_parameter_data.h"

namespace ludo {

// Hands events to the outside analytics service, once it is switched on, together with what the device has to say. Events from before that
// service can work wait for it. The game reports its events through `AnalyticEvents`.
class AnalyticsService : public AService<AnalyticsService> {
 public:
  // Takes the switch and the player. A map that doesn't name the service leaves its switch as it is.
  void Init(const OrderedMap<std::string, bool>& serviceStatuses, const UserMainProperties& userMainProperties);
  bool MobileAnalyticsEnabled() const { return isEnabled; }

  // Sends an event as it is, without what `AnalyticEvents` adds.
  static void SendEvent(std::string_view eventName, const AnalyticsParameters& parameters);

 private:
  void CloudIsReady();

  bool isEnabled = false;
};

}  // namespace ludo
