#include "platform/base/log.h"

#include <cstdio>
#include <cstdlib>
#include <map>
#include <mutex>

namespace ludo {
namespace {

struct Sinks {
  std::recursive_mutex mutex;
  std::map<int, std::function<void(LogLevel, const std::string&)>> listeners;
  int next = 1;
  bool verbose = std::getenv("LUDO_LOG") != nullptr;
};

Sinks& TheSinks() {
  static Sinks sinks;
  return sinks;
}

}  // namespace

void Log::Write(LogLevel level, std::string_view text) {
  Sinks& sinks = TheSinks();
  std::scoped_lock lock(sinks.mutex);
  std::string line(text);
  if (level != LogLevel::Info || sinks.verbose) {
    const char* mark = level == LogLevel::Error ? "error: " : level == LogLevel::Warning ? "warning: " : "";
    std::fprintf(stderr, "%s%s\n", mark, line.c_str());
  }
  auto listeners = sinks.listeners;
  for (auto& [number, listener] : listeners) listener(level, line);
}

int Log::Listen(std::function<void(LogLevel, const std::string&)> listener) {
  Sinks& sinks = TheSinks();
  std::scoped_lock lock(sinks.mutex);
  sinks.listeners[sinks.next] = std::move(listener);
  return sinks.next++;
}

void Log::StopListening(int number) {
  Sinks& sinks = TheSinks();
  std::scoped_lock lock(sinks.mutex);
  sinks.listeners.erase(number);
}

}  // namespace ludo
