/*
 * Sends events and the player's identity to the outside analytics service. `Init` asks for the
 * cloud services and starts collecting once they are ready, unless `Disable` came in between. Each
 * event first gets its device parameters from the base class and is then logged at once or queued
 * on the cloud service's `OnInit`.
 */
#include "services/analytics/mobile_analytics_manager.h"

#include "platform/outside/analytics.h"
#include "services/cloud/cloud_core_service.h"

namespace ludo {

void MobileAnalyticsManager::Init() {
  isDisabled = false;
  CloudCoreService::Instance()->Init({this, &MobileAnalyticsManager::CloudIsReady});
}

void MobileAnalyticsManager::CloudIsReady() {
  // `Disable` may have been called before the outside services were ready.
  if (!isDisabled) Outside<Analytics>::Get().SetCollecting(true);
}

void MobileAnalyticsManager::Disable() {
  isDisabled = true;
  Outside<Analytics>::Get().SetCollecting(false);
}

void MobileAnalyticsManager::SetUserProperties(const UserMainProperties& properties) {
  // From here on the base class adds the device parameters, which it leaves out while no player is
  // set.
  userMainProperties = properties;
  Outside<Analytics>::Get().SetUserId(properties.Id);
  Outside<Analytics>::Get().SetUserProperty("level", properties.Level);
}

AnalyticsParameters MobileAnalyticsManager::SendEvent(std::string_view eventName, const AnalyticsParameters& parameters) {
  AnalyticsParameters all = AnalyticsBaseManager::SendEvent(eventName, parameters);
  LogToBackEnd(std::string(eventName), all);
  return all;
}

void MobileAnalyticsManager::LogToBackEnd(std::string eventName, const AnalyticsParameters& parameters) {
  CloudCoreService* cloud = CloudCoreService::Instance();
  if (!cloud) return;  // the app is quitting
  Analytics::Parameters converted;
  for (const auto& [name, value] : parameters) converted.emplace_back(name, value);
  // The closure owns its name and parameters, because it may run long after the caller's data is
  // gone.
  auto log = [name = std::move(eventName), converted = std::move(converted)] { Outside<Analytics>::Get().LogEvent(name, converted); };
  // A waiting event is bound to `cloud` and not to this back-end, since this function is static.
  if (cloud->InitState() == EInitState::Succeeded)
    log();
  else
    cloud->OnInit.Add({cloud, std::move(log)});
}

}  // namespace ludo
