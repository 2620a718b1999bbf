#include "services/analytics/analytics_service.h"

#include <cmath>

#include "platform/device/device.h"
#include "platform/loop/time.h"
#include "platform/outside/analytics.h"
#include "services/cloud/cloud_core_service.h"
#include "services/localisation/format_text.h"

namespace ludo {

void AnalyticsService::Init(const OrderedMap<std::string, bool>& serviceStatuses, const UserMainProperties& userMainProperties) {
  const bool wasEnabled = isEnabled;
  isEnabled = serviceStatuses.Get("firebase_analytics_enabled", wasEnabled);
  Analytics& analytics = Outside<Analytics>::Get();
  if (isEnabled) {
    analytics.SetUserId(userMainProperties.Id);
    analytics.SetUserProperty("level", userMainProperties.Level);
    if (!wasEnabled) CloudCoreService::Instance()->Init({this, &AnalyticsService::CloudIsReady});
  } else if (wasEnabled) {
    analytics.SetCollecting(false);
  }
}

void AnalyticsService::CloudIsReady() {
  // It may have been switched off while the gate was closed.
  if (isEnabled) Outside<Analytics>::Get().SetCollecting(true);
}

// Memory in megabytes (taken by the program, taken by the process, free, in all) and the frames per second.
static Analytics::Parameters DeviceParameters() {
  const auto megabytes = [](int64_t kilobytes) { return std::to_string(kilobytes / 1024); };
  const std::string process = megabytes(Device::ProcessMemoryKb());
  const double frame = Time::UnscaledDelta();
  return {{"KavrinR_RealR_FreeR_DeviceR",
           FormatText("{0}_{1}_{2}_{3}", {process, process, megabytes(Device::AvailableMemoryKb()), megabytes(Device::TotalMemoryKb())})},
          {"FPS", std::to_string(frame > 0 ? std::lrint(1 / frame) : 0)}};
}

void AnalyticsService::SendEvent(std::string_view eventName, const AnalyticsParameters& parameters) {
  const AnalyticsService* service = InstanceIfAny();
  if (!service || !service->isEnabled) return;
  Analytics::Parameters all = DeviceParameters();
  for (const auto& [name, value] : parameters) all.emplace_back(name, value);

  CloudCoreService* cloud = CloudCoreService::Instance();
  if (!cloud) return;
  if (cloud->InitState() == EInitState::Succeeded)
    Outside<Analytics>::Get().LogEvent(std::string(eventName), all);
  else
    cloud->OnInit.Add([name = std::string(eventName), all = std::move(all)] { Outside<Analytics>::Get().LogEvent(name, all); });
}

}  // namespace ludo
