/*
 * Runs each household in a process of its own, with seeds that count up from the first one. The
 * child writes its trace to a log and prints its own findings, then tells the parent by its exit
 * code whether there were faults. The parent limits how many run at once, counts the failures, and
 * cleans up after a child that crashed.
 */
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <system_error>

#include "bench.h"
#include "support/monkey/life.h"

namespace ludo {
namespace {

namespace fs = std::filesystem;

constexpr int HadFaults = 3;  // the exit code of a life with faults; 0 is one without, and anything else a crash

// Runs one life in a process of its own, which logs what happens.
[[noreturn]] void Live(uint64_t seed, int days, const fs::path& folder) {
  if (!std::freopen((folder / (std::to_string(seed) + ".log")).c_str(), "w", stderr)) _exit(1);
  // Buffering by line keeps the trace complete up to the last full line if the life crashes.
  std::setvbuf(stderr, nullptr, _IOLBF, 0);
  bool hadFaults = false;
  {
    // The inner block destroys the Life before std::exit, which doesn't run the destructors of
    // local variables.
    Life life({.seed = seed, .days = days, .trace = stderr, .pictures = folder});
    life.Live();
    // Only faults that lasted longer than a day are printed, but a shorter one still makes the
    // life fail.
    for (const auto& [kind, fault] : life.faults)
      if (fault.days > 1)
        std::printf("seed %d, %d days from %d to %d: %s\n", static_cast<int>(seed), fault.days, fault.firstDay + 1, fault.lastDay + 1,
                    kind.c_str());
    for (const auto& [words, times] : life.Problems())
      std::printf("seed %d was told %d times: %s\n", static_cast<int>(seed), times, words.c_str());
    hadFaults = !life.faults.empty();
  }
  std::fflush(stdout);
  std::exit(hadFaults ? HadFaults : 0);
}

void LiveAll(int count) {
  const std::vector<std::string>& words = Bench::arguments;
  const int days = words.empty() ? 365 : std::stoi(words[0]);
  const uint64_t first = words.size() > 1 ? std::stoull(words[1]) : 1;
  const fs::path folder = fs::temp_directory_path() / "ludo-life";
  fs::create_directories(folder);
  int running = 0, failed = 0;
  const auto await = [&] {
    int status = 0;
    const pid_t child = wait(&status);
    running--;
    failed += status != 0;
    // A life with faults has described them itself; only other endings are reported here.
    if (status == 0 || (WIFEXITED(status) && WEXITSTATUS(status) == HadFaults)) return;
    std::printf("a life ends with %s %d\n", WIFSIGNALED(status) ? "signal" : "status",
                WIFSIGNALED(status) ? WTERMSIG(status) : WEXITSTATUS(status));
    GameStage::RemoveFoldersOf(child);
  };
  for (uint64_t seed = first; seed < first + static_cast<uint64_t>(std::max(1, count)); seed++) {
    if (running == Bench::Jobs()) await();
    // Text still in the buffer would be copied into the child and printed twice.
    std::fflush(stdout);
    const pid_t child = fork();
    if (child < 0) throw std::system_error(errno, std::generic_category(), "fork");
    if (child == 0) Live(seed, days, folder);
    running++;
  }
  while (running > 0) await();
  Bench::Print("life_failed", failed);
  if (failed > 0) std::printf("Traces and pictures are in %s\n", folder.c_str());
}

const Bench life("life", "COUNT households through DAYS of a calendar, from SEED on", LiveAll);

}  // namespace
}  // namespace ludo
