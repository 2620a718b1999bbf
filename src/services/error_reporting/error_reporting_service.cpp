#include "services/error_reporting/error_reporting_service.h"

#include <stdexcept>

namespace ludo {

void ErrorReportingService::Notify(const std::exception& error, const std::optional<UserMainProperties>& userProperties,
                                   const ErrorProperties& userProps, const ErrorProperties& customProperties) {
  ErrorReportingService* service = InstanceIfAny();
  if (!service) return;
  for (auto& notifier : service->errorNotifierServices) notifier->Notify(error, userProperties, userProps, customProperties);
}

void ErrorReportingService::Report(const std::string& message) {
  Notify(std::runtime_error(message), UserMainProperties::OfPlayer());
  Log::Error(message);
}

}  // namespace ludo
