/*
 * Runs the two players of a match as child processes and watches them through a table that they
 * share, mapped from a temporary folder. The constructor starts both; a test then waits for
 * conditions on their seats and may kill and restart one. The end is reached when both processes
 * exit with 0.
 */
#pragma once

#include <gtest/gtest.h>

#include <chrono>
#include <csignal>
#include <functional>
#include <thread>

#include "shared_table.h"
#include "support/processes.h"

namespace ludo {

// Two games, each in a process of its own, that meet on a server and play a match there.
class RemoteMatch {
 public:
  using Seat = SharedTable::Seat;

  explicit RemoteMatch(std::string server) : server(std::move(server)) {
    for (int seat : {0, 1}) {
      // Set before the process starts, since it takes its clock from here.
      table->seats[seat].utc = std::chrono::system_clock::now().time_since_epoch() / std::chrono::microseconds(1);
      Start(seat);
    }
  }
  ~RemoteMatch() {
    if (testing::Test::HasFailure())
      for (auto& player : players) std::printf("--- a player said:\n%s", player->Output().c_str());
  }

  void Start(int seat) {
    players[seat].emplace("test-player", std::vector<std::string>{server, folder.path, std::to_string(seat)},
                          folder.path / std::to_string(seat));
  }
  void Kill(int seat) {
    players[seat]->End(SIGKILL);
    // A killed process can't clear its seat, and a later wait would pass on the old figures.
    table->seats[seat].steps = table->seats[seat].heard = 0;
    table->seats[seat].room = 0;
  }

  // Until it holds for both. False as soon as a player fails, or after minutes.
  bool WaitUntil(const std::function<bool(const Seat&)>& holds) {
    return Wait([&] { return holds(table->seats[0]) && holds(table->seats[1]); });
  }

  void ExpectAFirstAndASecond() {
    ASSERT_TRUE(Wait([&] { return players[0]->ExitCode() == 0 && players[1]->ExitCode() == 0; }));
    EXPECT_EQ(table->seats[0].place + table->seats[1].place, 3);
    EXPECT_EQ(table->seats[0].room, table->seats[1].room);
    for (const Seat& seat : table->seats) {
      EXPECT_EQ(seat.problems, 0);
      EXPECT_GT(seat.heard, 0);
    }
  }

  // Stands before table, which is mapped from its path.
  TemporaryFolder folder;
  const std::shared_ptr<SharedTable> table = SharedTable::Map(folder.path);

 private:
  bool Wait(const std::function<bool()>& holds) {
    using namespace std::chrono;
    // A process that still runs, or has ended with 0, doesn't stop the wait; another exit code
    // does.
    for (const auto end = steady_clock::now() + 240s; !holds(); std::this_thread::sleep_for(5ms))
      if (steady_clock::now() > end || players[0]->ExitCode().value_or(0) || players[1]->ExitCode().value_or(0)) return false;
    return true;
  }

  std::string server;
  std::optional<ChildProcess> players[2];
};

}  // namespace ludo
