/*
 * Logs each reported error and keeps it in a list of limited length.
 */
#include "platform/outside/error_monitor.h"

#include "platform/base/log.h"

namespace ludo {

std::shared_ptr<ErrorMonitor> ErrorMonitor::StandIn() { return std::make_shared<LocalErrorMonitor>(); }
std::shared_ptr<CrashLog> CrashLog::StandIn() { return std::make_shared<LocalCrashLog>(); }

void LocalErrorMonitor::Notify(const std::exception& error) {
  Log::Info(std::string("[ErrorMonitor] ") + error.what());
  // The oldest report makes room first, so the 101st still leaves 100.
  if (reports.size() == Remembered) reports.erase(reports.begin());
  // The report copies the user and metadata, so later changes to them don't alter it.
  reports.push_back({error.what(), user, metadata});
}

void LocalCrashLog::LogException(const std::exception& error) {
  Log::Info(std::string("[CrashLog] ") + error.what());
  if (exceptions.size() == LocalErrorMonitor::Remembered) exceptions.erase(exceptions.begin());
  exceptions.emplace_back(error.what());
}

}  // namespace ludo
