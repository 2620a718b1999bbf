#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <system_error>

#include "bench.h"
#include "support/monkey/life.h"

namespace ludo {
namespace {

namespace fs = std::filesystem;

// One life in a process of its own, whose figures come month by month.
[[noreturn]] void Live(const Life::Plan& plan, const fs::path& log) {
  if (!std::freopen(log.c_str(), "w", stderr)) _exit(1);
  std::setvbuf(stderr, nullptr, _IOLBF, 0);
  {
    Life life({.seed = plan.seed,
               .days = plan.days,
               .without = plan.without,
               .trace = stderr,
               .pictures = log.parent_path(),
               .underground = plan.underground,
               .wholeMatches = plan.wholeMatches});
    life.Live();
    std::printf("seed %d: %zu kinds of faults\n", static_cast<int>(plan.seed), life.faults.size());
    for (const auto& [kind, fault] : life.faults)
      std::printf("  %4d times from day %d to %d: %s\n", fault.times, fault.day, fault.lastDay, fault.what.substr(0, 300).c_str());
    for (const auto& [problem, times] : life.problems) std::printf("  read %d times: %s\n", times, problem.c_str());
    std::printf("  left to do: %s\n", life.LeftToDo().c_str());
    std::string unseen;
    for (const auto& [screen, isSeen] : life.screens.isSeen)
      if (!isSeen) unseen += " " + screen;
    std::printf("  never seen:%s\n  booked:", unseen.c_str());
    for (const auto& [kind, count] : life.tally) std::printf(" %s %d", kind.c_str(), count);
    std::printf("\n");
  }
  std::fflush(stdout);
  std::exit(0);
}

const Bench life("life", "COUNT households through DAYS of a calendar, from SEED on; `--without server,seasons` spares them events",
                 [](int count) {
                   std::vector<std::string> words = Bench::arguments;
                   Life::Plan plan;
                   if (const auto flag = std::ranges::find(words, "--without"); flag != words.end() && flag + 1 != words.end()) {
                     plan.without = flag[1];
                     words.erase(flag, flag + 2);
                   }
                   if (const auto flag = std::ranges::find(words, "--whole"); flag != words.end() && flag + 1 != words.end()) {
                     plan.wholeMatches = std::stod(flag[1]);
                     words.erase(flag, flag + 2);
                   }
                   if (const auto flag = std::ranges::find(words, "--underground"); flag != words.end() && flag + 1 != words.end()) {
                     plan.underground = std::stod(flag[1]);
                     words.erase(flag, flag + 2);
                   }
                   if (!words.empty()) plan.days = std::stoi(words[0]);
                   const uint64_t first = words.size() > 1 ? std::stoull(words[1]) : 1;
                   const fs::path folder = fs::temp_directory_path() / "ludo-life";
                   fs::create_directories(folder);
                   int running = 0, failed = 0;
                   const auto await = [&] {
                     int status = 0;
                     const pid_t child = wait(&status);
                     running--;
                     if (status == 0) return;
                     failed++;
                     std::printf("a life ends with %s %d\n", WIFSIGNALED(status) ? "signal" : "status",
                                 WIFSIGNALED(status) ? WTERMSIG(status) : WEXITSTATUS(status));
                     GameStage::RemoveFoldersOf(child);
                   };
                   for (plan.seed = first; plan.seed < first + static_cast<uint64_t>(std::max(1, count)); plan.seed++) {
                     if (running == Bench::Jobs()) await();
                     std::fflush(stdout);
                     const pid_t child = fork();
                     if (child < 0) throw std::system_error(errno, std::generic_category(), "fork");
                     if (child == 0) Live(plan, folder / (std::to_string(plan.seed) + ".log"));
                     running++;
                   }
                   while (running > 0) await();
                   Bench::Print("life_crashed", failed);
                 });

}  // namespace
}  // namespace ludo
