#include "services/error_reporting/error_reporting_service.h"

#include "platform/base/log.h"

namespace ludo {

void ErrorReportingService::Notify(const std::string& message) { Log::Error(message); }

}  // namespace ludo
