#pragma once

#include "services/analytics/analytics_base_manager.h"

namespace ludo {

// The back-end for the outside analytics service. Events that are sent before that service is ready wait until it is.
class MobileAnalyticsManager : public AnalyticsBaseManager {
 public:
  void Init() override;
  void Disable() override;
  void SetUserProperties(const UserMainProperties& properties) override;
  AnalyticsParameters SendEvent(std::string_view eventName, const AnalyticsParameters& parameters) override;

 private:
  void CloudIsReady();
  static void LogToBackEnd(std::string eventName, const AnalyticsParameters& parameters);

  bool isDisabled = false;
};

}  // namespace ludo
