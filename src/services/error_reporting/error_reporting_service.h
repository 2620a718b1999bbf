#pragma once

#include <exception>
#include <optional>

#include "core/singletons/mono_singleton.h"
#include "services/error_reporting/error_notifiers.h"

namespace ludo {

// Passes caught errors that matter on to the two outside services that collect them, as far as the configuration switches them on. Until
// it is initialised, reports go nowhere.
class ErrorReportingService : public AService<ErrorReportingService> {
 public:
  using Properties = IErrorNotifier::Properties;

  // Keeps both services silent, also when the configuration switches them on.
  bool disableAllServices = false;

  // Takes the switches of the services and starts those that are on. Called once in each run.
  void Init(const OrderedMap<std::string, bool>& serviceStatuses, const UserMainProperties& userMainProperties);
  bool AllServicesDisabled() const { return disableAllServices; }
  bool IsErrorMonitorEnabled() const { return errorMonitorEnabled && !disableAllServices; }
  bool IsCrashLogEnabled() const { return crashLogEnabled && !disableAllServices; }

  // Reports an error. `userProps` say more about the player, `customProperties` more about the circumstances.
  static void Notify(const std::exception& error, const std::optional<UserMainProperties>& userProperties = {},
                     const Properties& userProps = {}, const Properties& customProperties = {});
  // The usual way: reports the message as an error of the local player and writes it to the log.
  static void Notify(const std::string& message);

 private:
  bool errorMonitorEnabled = false, crashLogEnabled = false;
  std::vector<std::unique_ptr<IErrorNotifier>> errorNotifierServices;
};

}  // namespace ludo
