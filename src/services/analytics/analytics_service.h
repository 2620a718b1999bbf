#pragma once

#include "core/singletons/mono_singleton.h"
#include "platform/base/ordered_map.h"
#include "services/analytics/analytics_base_manager.h"
#include "services/analytics/user_main_properties.h"

namespace ludo {

// Hands events to the back-ends that are switched on. The game reports its events through `AnalyticEvents`.
class AnalyticsService : public AService<AnalyticsService> {
 public:
  // Takes over the service's switch and the player's properties. If the map doesn't name the service, the switch stays as it is.
  void Init(const OrderedMap<std::string, bool>& serviceStatuses, const UserMainProperties& userMainProperties);
  bool MobileAnalyticsEnabled() const { return isEnabled; }

  // Sends an event as it is, without what `AnalyticEvents` adds.
  static void SendEvent(std::string_view eventName, const AnalyticsParameters& parameters);

 private:
  std::vector<Ref<AnalyticsBaseManager>> analyticsManagers;  // those that are switched on
  Ref<AnalyticsBaseManager> mobile;
  bool isEnabled = false;
};

}  // namespace ludo
