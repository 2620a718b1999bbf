/*
 * Builds a list of notifiers from the configuration and hands every report to each of them. The
 * list is fixed by Init, so clearing `disableAllServices` afterwards doesn't bring back a notifier
 * that was left out, while setting it silences reports at once.
 */
#include "services/error_reporting/error_reporting_service.h"

#include <stdexcept>

#include "platform/base/log.h"

namespace ludo {

void ErrorReportingService::Init(const OrderedMap<std::string, bool>& serviceStatuses, const UserMainProperties& userMainProperties) {
  errorMonitorEnabled = serviceStatuses.Get("bugsnag_enabled");
  crashLogEnabled = serviceStatuses.Get("crashlytics_enabled");
  // A repeated Init would otherwise report each error twice.
  errorNotifierServices.clear();
  if (IsErrorMonitorEnabled()) errorNotifierServices.push_back(std::make_unique<ErrorMonitorService>());
  if (IsCrashLogEnabled()) errorNotifierServices.push_back(std::make_unique<CrashLogService>());
  for (const auto& notifier : errorNotifierServices) {
    // The user goes first, because a notifier's Init may already use it.
    notifier->InitUser(userMainProperties);
    notifier->Init();
  }
}

void ErrorReportingService::Notify(const std::exception& error, const std::optional<UserMainProperties>& userProperties,
                                   const Properties& userProps, const Properties& customProperties) {
  const ErrorReportingService* service = InstanceIfAny();
  // Without an instance the report is dropped, so callers needn't check whether the service
  // exists.
  if (!service || service->AllServicesDisabled()) return;
  for (const auto& notifier : service->errorNotifierServices) notifier->Notify(error, userProperties, userProps, customProperties);
}

void ErrorReportingService::Notify(const std::string& message) {
  Notify(std::runtime_error(message), UserMainProperties::OfPlayer());
  Log::Error(message);
}

}  // namespace ludo
