// bench NAME [COUNT]: measures the figures for which docs/testing.md sets limits, and prints one "figure: value" line for each. Use a
// release build.

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <string_view>
#include <thread>

#include "bench.h"

namespace ludo {

Bench::Bench(std::string name, std::string about, std::function<void(int)> run)
    : name(std::move(name)), about(std::move(about)), run(std::move(run)) {
  All().push_back(this);
}

// A static within the function exists as soon as the first Bench registers, whichever file's
// static objects are constructed first.
std::vector<const Bench*>& Bench::All() {
  static std::vector<const Bench*> all;
  return all;
}

void Bench::Print(const std::string& figure, double value) {
  std::printf("%s: %.4g\n", figure.c_str(), value);
  // Once set, it stays set, and main turns it into the exit code 1.
  hasFailed |= figure.ends_with("_failed") && value != 0;
}

// LUDO_JOBS wins over the number of cores. The result is at least 1, also for "0", for text that
// atoi reads as 0, and when hardware_concurrency can't tell and returns 0.
int Bench::Jobs() {
  const char* wanted = std::getenv("LUDO_JOBS");
  return std::max(wanted ? std::atoi(wanted) : static_cast<int>(std::thread::hardware_concurrency()), 1);
}

// Takes its list by value, because nth_element reorders it. Of an even number it returns the upper
// middle one: 4, 1, 3, 2 gives 3.
double Bench::Median(std::vector<double> values) {
  if (values.empty()) return 0;
  std::ranges::nth_element(values, values.begin() + static_cast<std::ptrdiff_t>(values.size() / 2));
  return values[values.size() / 2];
}

}  // namespace ludo

int main(int count, char** arguments) {
  using ludo::Bench;
  std::vector<const Bench*> all = Bench::All();
  if (count == 2 && std::string_view(arguments[1]) == "--list") {
    std::ranges::sort(all, {}, &Bench::name);
    for (const Bench* bench : all) std::printf("%-14s %s\n", bench->name.c_str(), bench->about.c_str());
    return 0;
  }
  for (const Bench* bench : all) {
    if (count < 2 || bench->name != arguments[1]) continue;
    if (count > 3) Bench::arguments.assign(arguments + 3, arguments + count);
    bench->run(count > 2 ? std::atoi(arguments[2]) : 0);
    return Bench::hasFailed ? 1 : 0;
  }
  std::fprintf(stderr, "usage: bench NAME [COUNT [SEED]]\n       bench --list\n");
  return 2;
}
