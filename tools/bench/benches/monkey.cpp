/*
 * Sends troops of simulated players through the game and sums up what they saw and what went
 * wrong. PlayMonkeys reads the arguments and hands over to MonkeyRun, which forks one child per
 * troop and remembers its seed by process id. A child leaves its findings in a small report file,
 * which the parent merges into its totals and deletes once that child has ended. Print comes last,
 * as it needs the totals and the processor time of children already waited for.
 */
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstring>
#include <fstream>
#include <thread>

#include "bench.h"
#include "support/monkey/troop.h"

namespace ludo {
namespace {

namespace fs = std::filesystem;

// Runs troops, each in a process of its own, so that a crash only fails one seed. Only a troop that fails leaves its trace and a picture.
class MonkeyRun {
 public:
  explicit MonkeyRun(std::string only) : only(std::move(only)) {}

  void Play(uint64_t firstSeed, uint64_t count) {
    const auto jobs = static_cast<size_t>(Bench::Jobs());
    isReplay = count == 1;
    fs::create_directories(folder);
    // Seeds are played in whole troops, starting at a multiple of the size. If a troop had 4
    // players, replaying seed 10 alone would run the troop that starts with 8.
    for (uint64_t seed = firstSeed / Troop::Size * Troop::Size; seed < firstSeed + count; seed += Troop::Size) {
      if (running.size() == jobs) AwaitOne();
      std::fflush(stdout);
      const pid_t child = fork();
      if (child < 0) throw std::system_error(errno, std::generic_category(), "fork");
      if (child == 0) PlayTroop(seed);
      running[child] = seed;
      players += Troop::Size;
    }
    while (!running.empty()) AwaitOne();
  }

  void Print() const {
    rusage used{};
    getrusage(RUSAGE_CHILDREN, &used);
    std::string seeds, unseen, rare;
    for (uint64_t seed : failed) seeds += " " + std::to_string(seed);
    for (const auto& [screen, troops] : screens) {
      if (troops == 0) unseen += " " + screen;
      // A screen is rare if fewer than a quarter of the troops saw it: of 100 troops, 24 are few
      // and 25 are not.
      if (troops > 0 && troops * static_cast<int>(Troop::Size) * 4 < players) rare += " " + screen + " " + std::to_string(troops);
    }
    Bench::Print("monkey_players", players);
    Bench::Print("monkey_seconds_a_player", static_cast<double>(used.ru_utime.tv_sec + used.ru_stime.tv_sec) / players);
    std::printf("  checked:");
    for (const auto& [kind, count] : tally) std::printf(" %s %d", kind.c_str(), count);
    std::printf("\n");
    Bench::Print("monkey_failed", static_cast<double>(failed.size()));
    if (!seeds.empty()) std::printf("  seeds:%s\n", seeds.c_str());
    // Each name was added with one space before it, so the spaces give the number of screens as
    // long as no name contains one.
    Bench::Print("monkey_screens_unseen", static_cast<double>(std::ranges::count(unseen, ' ')));
    if (!unseen.empty()) std::printf("  screens:%s\n", unseen.c_str());
    if (!rare.empty()) std::printf("  seen by few groups:%s\n", rare.c_str());
    if (isReplay || !failed.empty()) std::printf("Traces and pictures are in %s\n", folder.c_str());
  }

 private:
  fs::path FileOf(uint64_t seed, const char* ending) const { return folder / (std::to_string(seed) + ending); }

  [[noreturn]] void PlayTroop(uint64_t seed) const {
    constexpr rlim_t longestRun = 600;  // processor seconds; a longer run is taken for an endless loop
    const rlimit limit{longestRun, longestRun};
    setrlimit(RLIMIT_CPU, &limit);
    // A deadlocked process uses no processor time and would never reach the limit above, so this
    // one counts real time: 1800 seconds.
    alarm(3 * longestRun);  // ends a deadlock, too
    // The game's log and a sanitizer's report go into the trace, between the events that caused them.
    if (!std::freopen(FileOf(seed, ".log").c_str(), "w", stderr)) _exit(1);
    std::setvbuf(stderr, nullptr, _IOLBF, 0);
    {
      // The troop and the report live in an inner block, so that the file is closed and the troop
      // destroyed before std::exit, which skips local destructors.
      Troop troop({.seed = seed, .only = only, .trace = stderr, .pictures = folder});
      troop.Run();
      std::ofstream report(FileOf(seed, ".report"));
      for (const auto& [screen, isSeen] : troop.screens.isSeen) report << (isSeen ? "seen " : "unseen ") << screen << '\n';
      for (const auto& [kind, count] : troop.tally) report << "tally" << kind << ' ' << count << '\n';
      // The report is read line by line, so only the first line of a failure goes into it.
      if (troop.failure) report << troop.failure->seed << ' ' << troop.failure->what.substr(0, troop.failure->what.find('\n')) << '\n';
    }
    std::exit(0);  // which looks for leaks
  }

  void AwaitOne() {
    int status = 0;
    const pid_t child = wait(&status);
    // Takes the child out of the running ones and yields its seed in one step, which frees a place
    // for the next troop.
    const uint64_t seed = running.extract(child).mapped();
    std::optional<Troop::Failure> failure;
    std::ifstream report(FileOf(seed, ".report"));
    // The first word tells the kind of line, and the rest may contain spaces. A line that is
    // neither about a screen nor a tally begins with the seed of a failure.
    for (std::string word, rest; report >> word >> std::ws && std::getline(report, rest);) {
      if (word.ends_with("seen"))
        screens[rest] += word == "seen";
      else if (word.starts_with("tally"))
        tally[word.substr(std::strlen("tally"))] += std::stoi(rest);
      else
        failure = {std::stoull(word), rest};
    }
    fs::remove(FileOf(seed, ".report"));
    // An abnormal end replaces a failure from the report, and is booked under the first seed of
    // the troop.
    if (status != 0) {
      failure = {seed, WIFSIGNALED(status) ? strsignal(WTERMSIG(status)) : "ends with a report"};
      GameStage::RemoveFoldersOf(child);
    }
    if (failure) {
      failed.insert(failure->seed);
      std::printf("seed %s: %s\n", std::to_string(failure->seed).c_str(), failure->what.c_str());
    } else if (!isReplay) {
      fs::remove(FileOf(seed, ".log"));
    }
  }

  const std::string only;
  const fs::path folder = fs::temp_directory_path() / "ludo-monkey";
  bool isReplay = false;
  int players = 0;
  std::map<pid_t, uint64_t> running;
  std::set<uint64_t> failed;
  std::map<std::string, int> screens;  // how many troops have seen each screen
  std::map<std::string, int> tally;
};

void PlayMonkeys(int count) {
  std::vector<std::string> words = Bench::arguments;
  std::string only;
  if (const auto flag = std::ranges::find(words, "--only"); flag != words.end() && flag + 1 != words.end()) {
    only = flag[1];
    words.erase(flag, flag + 2);
  }
  try {
    // Called only for its exception: an unknown name ends the bench with a list of the known ones
    // before any process is forked.
    if (!only.empty()) Circumstance::Named(only);
  } catch (const std::invalid_argument& error) {
    std::fprintf(stderr, "%s. There are:\n", error.what());
    for (const Circumstance& one : Circumstance::All())
      std::fprintf(stderr, "  %-10s %s\n", std::string(one.name).c_str(), std::string(one.about).c_str());
    std::exit(2);
  }
  // A random seed is rounded down to the start of a troop, so the number printed is the one that
  // the run begins with.
  const uint64_t seed = words.empty() ? std::random_device()() / Troop::Size * Troop::Size : std::stoull(words[0]);
  std::printf("monkey_first_seed: %s\n", std::to_string(seed).c_str());
  MonkeyRun run(only);
  run.Play(seed, count > 0 ? static_cast<uint64_t>(count) : 1000);
  run.Print();
}

const Bench monkey("monkey",
                   "COUNT players from SEED on who do everything for half an hour; `--only asleep,killed` names what befalls them",
                   PlayMonkeys);

}  // namespace
}  // namespace ludo
