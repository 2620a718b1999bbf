/*
 * Sends each line to standard error and to the registered listeners. All state sits in one object
 * that is created on first use, and the public methods lock its mutex, so lines from different
 * threads don't mix.
 */
#include "platform/base/log.h"

#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <map>
#include <mutex>

namespace ludo {
namespace {

struct Sinks {
  // Recursive, because listeners run while it is held and may themselves log, or add and remove
  // listeners.
  std::recursive_mutex mutex;
  std::map<int, std::function<void(LogLevel, const std::string&)>> listeners;
  int next = 1;
  bool verbose = std::getenv("LUDO_LOG") != nullptr, showsTime = false;
};

Sinks& TheSinks() {
  static Sinks sinks;
  return sinks;
}

std::string TimeNow() {
  const std::time_t now = std::time(nullptr);
  std::tm utc{};
  char text[32];
  return {text, std::strftime(text, sizeof text, "%Y-%m-%d %H:%M:%SZ ", gmtime_r(&now, &utc))};
}

}  // namespace

void Log::ShowTime() {
  const std::scoped_lock lock(TheSinks().mutex);
  TheSinks().showsTime = true;
}

void Log::Write(LogLevel level, std::string_view text) {
  Sinks& sinks = TheSinks();
  std::scoped_lock lock(sinks.mutex);
  const std::string time = sinks.showsTime ? TimeNow() : "", line = time + std::string(text);
  if (level != LogLevel::Info || sinks.verbose) {
    const char* mark = level == LogLevel::Error ? "error: " : level == LogLevel::Warning ? "warning: " : "";
    // The mark goes between time and text, so the time that `line` already begins with is skipped.
    std::fprintf(stderr, "%s%s%s\n", time.c_str(), mark, line.c_str() + time.size());
  }
  // Iterating over a copy lets a listener remove itself during the call. One that is removed in
  // this round still gets the current line.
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
