/*
 * Translates the game's error reports into calls to two outside services. The error monitor gets
 * the user and the metadata before each error, while the crash log gets its user once, when the
 * shared cloud runtime is ready, and after that the bare errors. InitUser has to come before Init,
 * because the crash log's Init copies the user stored there.
 */
#include "services/error_reporting/error_notifiers.h"

#include "platform/outside/error_monitor.h"
#include "services/cloud/cloud_core_service.h"

namespace ludo {

void ErrorMonitorService::InitUser(const UserMainProperties& userProperties) {
  Outside<ErrorMonitor>::Get().SetUser({userProperties.Id, userProperties.Name});
  if (!userProperties.Level.empty()) AddMetadata("user", {{"level", userProperties.Level}});
}

void ErrorMonitorService::Notify(const std::exception& error, const std::optional<UserMainProperties>& userProperties,
                                 const Properties& userProps, const Properties& customProperties) {
  ErrorMonitor& monitor = Outside<ErrorMonitor>::Get();
  if (userProperties) {
    // The player may have got an id or another name since the start. A property that the caller leaves empty keeps its value.
    const auto& [id, level, name] = *userProperties;
    const ErrorMonitor::User known = monitor.GetUser();
    // Sets the user only if a given property differs. With id "7" and name "Ann" known, an empty
    // id and the name "Bo" give "7" and "Bo".
    if ((!id.empty() && id != known.id) || (!name.empty() && name != known.name))
      monitor.SetUser({id.empty() ? known.id : id, name.empty() ? known.name : name});
  }
  // Both sections must be filled before the error is sent, so that the report can carry them.
  AddMetadata("user", userProps);
  AddMetadata("customProperties", customProperties);
  monitor.Notify(error);
}

void ErrorMonitorService::AddMetadata(std::string_view section, const Properties& addingMetadata) {
  for (const auto& [key, value] : addingMetadata) Outside<ErrorMonitor>::Get().SetMetadata(section, key, value);
}

void CrashLogService::Init() {
  // Captures a copy of the user, because the runtime check may finish long after this call. No
  // failure callback is given, so if the check fails the user is set after a later one that
  // succeeds.
  CloudCoreService::Instance()->Init([user = userProperties] {
    Outside<CrashLog>::Get().SetUserId(user.Id);
    Outside<CrashLog>::Get().SetCustomKey("name", user.Name);
  });
}

void CrashLogService::Notify(const std::exception& error, const std::optional<UserMainProperties>&, const Properties&, const Properties&) {
  Outside<CrashLog>::Get().LogException(error);
}

}  // namespace ludo
