#pragma once

#include <chrono>
#include <functional>
#include <string>
#include <vector>

namespace ludo {

// A measurement that the tool can make. Add one in tools/bench/benches:
//   static const Bench idle("idle", "a virtual minute of an empty scene", [](int count) { ...; Bench::Print("idle_minute_ms", value); });
// `count` is the number from the command line, or 0. The limits for the figures are in docs/testing.md; nothing here checks them.
struct Bench {
  std::string name, about;
  std::function<void(int count)> run;

  Bench(std::string name, std::string about, std::function<void(int count)> run);
  static std::vector<const Bench*>& All();

  // The command line's arguments after the count.
  inline static std::vector<std::string> arguments;

  // Writes one "figure: value" line. The tool ends with status 1 when a figure named "..._failed" isn't 0.
  static void Print(const std::string& figure, double value);
  inline static bool hasFailed = false;
  // How many processes may run at once: `LUDO_JOBS` of the environment, else one for each core.
  static int Jobs();
  static double Median(std::vector<double> values);
  // How many milliseconds `action` takes.
  template <class F>
  static double Milliseconds(F&& action) {
    auto start = std::chrono::steady_clock::now();
    action();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
  }
};

}  // namespace ludo
