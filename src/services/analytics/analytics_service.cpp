/*
 * Keeps the list of active back-ends in step with the configuration's switch and passes each event
 * to every back-end in it. `Init` may be called repeatedly.
 */
#include "services/analytics/analytics_service.h"

#include "services/analytics/mobile_analytics_manager.h"

namespace ludo {

void AnalyticsService::Init(const OrderedMap<std::string, bool>& serviceStatuses, const UserMainProperties& userMainProperties) {
  const bool wasEnabled = isEnabled;
  isEnabled = serviceStatuses.Get("firebase_analytics_enabled", wasEnabled);
  if (isEnabled) {
    // The back-end is kept when it is switched off, so switching it on again reuses the same
    // object.
    if (!mobile) mobile = Object().AddChild("Mobile").Add<MobileAnalyticsManager>();
    mobile->SetUserProperties(userMainProperties);
    // It is already in the list; adding it again would send each event twice.
    if (wasEnabled) return;
    analyticsManagers.push_back(mobile);
    mobile->Init();
  } else if (wasEnabled) {
    std::erase(analyticsManagers, mobile);
    mobile->Disable();
  }
}

void AnalyticsService::SendEvent(std::string_view eventName, const AnalyticsParameters& parameters) {
  const AnalyticsService* service = InstanceIfAny();
  if (!service) return;
  for (const Ref<AnalyticsBaseManager>& manager : service->analyticsManagers)
    if (manager) manager->SendEvent(eventName, parameters);
}

}  // namespace ludo
