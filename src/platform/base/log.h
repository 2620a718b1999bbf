#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace ludo {

enum class LogLevel { Info, Warning, Error };

// The program's log. Lines go to standard error (errors and warnings always, the rest only when the environment variable LUDO_LOG is set)
// and to listeners, such as tests and the debug screen. Callable from any thread.
class Log {
 public:
  static void Info(std::string_view text) { Write(LogLevel::Info, text); }
  static void Warning(std::string_view text) { Write(LogLevel::Warning, text); }
  static void Error(std::string_view text) { Write(LogLevel::Error, text); }
  static void Write(LogLevel level, std::string_view text);

  // From now on each line begins with the date and time in UTC. Programs that run for long use this.
  static void ShowTime();

  // Adds a listener and returns the number to remove it with. Listeners are called on the logging thread.
  static int Listen(std::function<void(LogLevel, const std::string&)> listener);
  static void StopListening(int number);
};

}  // namespace ludo
