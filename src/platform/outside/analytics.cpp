/*
 * Writes events to the log and a list in memory while collecting is on.
 */
#include "platform/outside/analytics.h"

#include "platform/base/log.h"

namespace ludo {

std::shared_ptr<Analytics> Analytics::StandIn() { return std::make_shared<LocalAnalytics>(); }

std::string LocalAnalytics::Event::operator[](std::string_view parameter) const {
  for (auto& [name, value] : parameters)
    if (name == parameter) return value;
  return {};
}

void LocalAnalytics::LogEvent(const std::string& name, const Parameters& parameters) {
  if (!isCollecting) return;
  std::string line = "[Analytics] " + name;
  for (auto& [key, value] : parameters) line += " " + key + "=" + value;
  Log::Info(line);
  // Drops the oldest 500 of 1000 at once, so the costly shift of the rest comes only once in 500
  // events.
  if (events.size() == Remembered) events.erase(events.begin(), events.begin() + Remembered / 2);
  events.push_back({name, parameters});
}

}  // namespace ludo
