#pragma once

#include <string>

namespace ludo {

// Tells the operators what went wrong on somebody's device. For now that is the log.
class ErrorReportingService {
 public:
  static void Notify(const std::string& message);
};

}  // namespace ludo
