#include "services/analytics/analytic_events.h"

#include "platform/base/log.h"

namespace ludo {

namespace {

void Write(const char* receiver, std::string_view name, const AnalyticEvents::Parameters& parameters) {
  std::string line = std::string(receiver) + ": " + std::string(name);
  for (const auto& [key, value] : parameters) line += " " + key + "=" + value.AsText().value_or("");
  Log::Info(line);
}

}  // namespace

void AnalyticEvents::SendEvent(std::string_view eventName, const Parameters& parameters) { Write("analytics", eventName, parameters); }

void AnalyticEvents::SendMMPEvent(std::string_view eventName, const Parameters& parameters) { Write("attribution", eventName, parameters); }

void AnalyticEvents::SendSpendEvent(const std::string& type, const std::string& name, int delta, int count, const std::string& source,
                                    const std::string& matchId, const std::string& connectionType) {
  SendEvent(Spend, {{"class", type},
                    {"type", name},
                    {"delta", delta},
                    {"count", count},
                    {"source", source},
                    {"match_id", matchId},
                    {"connection_type", connectionType}});
}

}  // namespace ludo
