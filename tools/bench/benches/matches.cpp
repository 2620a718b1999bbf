/*
 * Spreads matches over forked processes and gathers their results through one pipe. Each child
 * plays every so-many-th match and writes a Result after each. The parent reads until the last
 * writer has gone, and only then waits for the children. Matches without a result, such as those
 * of a crashed child, count as failed because the parent subtracts the wins from the number asked
 * for.
 */
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <ctime>
#include <numeric>
#include <thread>

#include "bench.h"
#include "bot_match.h"
#include "platform/base/log.h"

namespace ludo {
namespace {

constexpr const char* Modes[] = {"Quick", "Classic", "Zumvek"};

struct Result {
  int number, winner;  // -1: the match has failed
  double seconds;
};

// Counts the errors that are logged while it exists.
struct ErrorLog {
  int count = 0;
  // The listener holds a pointer to this object, so an ErrorLog must stay where it was created
  // until it is destroyed.
  int listener = Log::Listen([this](LogLevel level, const std::string&) { count += level == LogLevel::Error; });
  ~ErrorLog() { Log::StopListening(listener); }
};

// The processor's time, which doesn't depend on how busy the machine is.
double ProcessorSeconds() {
  timespec time{};
  clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

// Six numbers in a row cover each mode at both tables: match 5 gives 5 / 2 % 3 = 2, the third
// mode, and is odd, so it has two players.
const char* ModeOf(int number) { return Modes[number / 2 % 3]; }
int PlayersOf(int number) { return number % 2 ? 2 : 4; }

void Play(int first, int count, int step, int report) {
  for (int number = first; number < count; number += step) {
    const double start = ProcessorSeconds();
    ErrorLog log;
    Result result{number, -1, 0};
    bool isOver = false;
    {
      // The match is destroyed before the errors are counted and the time is taken, so both
      // include its teardown.
      BotMatch match(ModeOf(number), PlayersOf(number), static_cast<uint64_t>(number) + 1);
      isOver = match.PlayToResult();
      result.winner = match.Winner();
    }
    if (!isOver || log.count > 0 || result.winner < 0) {
      std::fprintf(stderr, "match %d (%s, %d players) %s, with %d errors\n", number, ModeOf(number), PlayersOf(number),
                   !isOver             ? "hangs"
                   : result.winner < 0 ? "has no winner"
                                       : "ends",
                   log.count);
      result.winner = -1;
    }
    result.seconds = ProcessorSeconds() - start;
    // A pipe takes so small a write in one piece, so results of different processes can't mix.
    if (write(report, &result, sizeof result) != sizeof result) return;
  }
}

// Plays in several processes. If one crashes, only its remaining matches are lost.
void PlayMatches(int count) {
  if (count <= 0) count = 1000;
  int ends[2];
  if (pipe(ends) != 0) return;
  const int processes = std::min(Bench::Jobs(), count);
  for (int i = 0; i < processes; i++) {
    if (fork() != 0) continue;
    close(ends[0]);
    Play(i, count, processes, ends[1]);
    _exit(0);
  }
  // While the parent held a writing end itself, its read would never see the end of the pipe.
  close(ends[1]);

  std::vector<double> seconds;
  std::array<std::array<int, 4>, 2> wins{};  // by table and seat
  int won = 0;
  for (Result result{}; read(ends[0], &result, sizeof result) == sizeof result;) {
    seconds.push_back(result.seconds);
    if (result.winner < 0) continue;
    won++;
    // Row 0 is for tables of two, row 1 for tables of four.
    wins[PlayersOf(result.number) == 4][static_cast<size_t>(result.winner)]++;
  }
  while (wait(nullptr) > 0) {
  }
  Bench::Print("match_seconds",
               std::accumulate(seconds.begin(), seconds.end(), 0.0) / std::max<double>(1, static_cast<double>(seconds.size())));
  Bench::Print("matches_failed", count - won);
  for (int seat : {0, 2}) Bench::Print("wins_of_two_seat_" + std::to_string(seat), wins[0][static_cast<size_t>(seat)]);
  for (int seat : {0, 1, 2, 3}) Bench::Print("wins_of_four_seat_" + std::to_string(seat), wins[1][static_cast<size_t>(seat)]);
}

const Bench matches("matches", "whole matches that nobody touches: how long they take, and who wins", PlayMatches);

}  // namespace
}  // namespace ludo
