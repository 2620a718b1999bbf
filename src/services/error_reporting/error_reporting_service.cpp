#include "services/error_reporting/error_reporting_service.h"

#include <stdexcept>

#include "platform/outside/error_monitor.h"
#include "services/cloud/cloud_core_service.h"

namespace ludo {

static void SetMetadata(std::string_view section, const ErrorReportingService::Properties& values) {
  for (auto& [key, value] : values) Outside<ErrorMonitor>::Get().SetMetadata(section, key, value);
}

void ErrorReportingService::Init(const OrderedMap<std::string, bool>& serviceStatuses, const UserMainProperties& userMainProperties) {
  user = userMainProperties;
  errorMonitorEnabled = serviceStatuses.Get("bugsnag_enabled");
  crashLogEnabled = serviceStatuses.Get("crashlytics_enabled");
  if (IsErrorMonitorEnabled()) {
    Outside<ErrorMonitor>::Get().SetUser({user.Id, user.Name});
    if (!user.Level.empty()) SetMetadata("user", {{"level", user.Level}});
  }
  if (IsCrashLogEnabled()) CloudCoreService::Instance()->Init({this, &ErrorReportingService::CloudIsReady});
}

void ErrorReportingService::CloudIsReady() {
  Outside<CrashLog>::Get().SetUserId(user.Id);
  Outside<CrashLog>::Get().SetCustomKey("name", user.Name);
}

void ErrorReportingService::Notify(const std::exception& error, const std::optional<UserMainProperties>& userProperties,
                                   const Properties& userProps, const Properties& customProperties) {
  const ErrorReportingService* service = InstanceIfAny();
  if (!service) return;
  if (service->IsErrorMonitorEnabled()) {
    ErrorMonitor& monitor = Outside<ErrorMonitor>::Get();
    if (userProperties) {
      // The player may have got an id or another name since the start. What the caller doesn't know stays.
      const auto& [id, level, name] = *userProperties;
      const ErrorMonitor::User known = monitor.GetUser();
      if ((!id.empty() && id != known.id) || (!name.empty() && name != known.name))
        monitor.SetUser({id.empty() ? known.id : id, name.empty() ? known.name : name});
    }
    SetMetadata("user", userProps);
    SetMetadata("customProperties", customProperties);
    monitor.Notify(error);
  }
  if (service->IsCrashLogEnabled()) Outside<CrashLog>::Get().LogException(error);
}

void ErrorReportingService::Notify(const std::string& message) {
  Notify(std::runtime_error(message), UserMainProperties::OfPlayer());
  Log::Error(message);
}

}  // namespace ludo
