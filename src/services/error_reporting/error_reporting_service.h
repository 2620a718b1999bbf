#pragma once

#include <exception>
#include <memory>
#include <optional>
#include <vector>

#include "core/singletons/mono_singleton.h"
#include "core/util/user_main_properties.h"
#include "platform/base/ordered_map.h"
#include "services/error_reporting/error_notifier.h"

namespace ludo {

// Passes caught errors that matter on to the outside services that collect them. Until it is initialised, reports go nowhere.
class ErrorReportingService : public AService<ErrorReportingService> {
 public:
  // Keeps all of them silent, whatever the configuration says.
  bool disableAllServices = false;

  // Starts the services that the configuration names. Comes once in each run.
  void Init(const OrderedMap<std::string, bool>& serviceStatuses, const UserMainProperties& userMainProperties);
  bool IsErrorMonitorEnabled() const { return errorMonitorEnabled && !disableAllServices; }
  bool IsCrashLogEnabled() const { return crashLogEnabled && !disableAllServices; }

  // Reports an error.
  static void Notify(const std::exception& error, const std::optional<UserMainProperties>& userProperties = {},
                     const ErrorProperties& userProps = {}, const ErrorProperties& customProperties = {});
  // The usual way: reports the message as an error of the local player and writes it to the log.
  static void Report(const std::string& message);

 private:
  bool errorMonitorEnabled = false, crashLogEnabled = false;
  std::vector<std::unique_ptr<IErrorNotifier>> errorNotifierServices;
};

}  // namespace ludo
