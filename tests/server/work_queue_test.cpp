/*
 * Tests whose turn comes next in a queue that many clients share, and which jobs it gives up when
 * too much waits. Jobs are held back or add themselves again, so that the outcome doesn't depend
 * on the machine's speed.
 */
#include "server/work_queue.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <atomic>
#include <future>

namespace ludo {
namespace {

TEST(WorkQueueTest, WhoeverAsksForLittleComesNextHoweverManyAskForMuch) {
  constexpr WorkQueue::JobId crowd = 500;
  std::atomic<int> done = 0;
  // Each job takes as long as any other, however fast the machine is.
  WorkQueue queue([&] { return int64_t{20'000} * done; });
  // Each job adds its own successor, so the crowd's demand doesn't run out while the test
  // measures.
  const std::function<void(WorkQueue::JobId)> askOnAndOn = [&](WorkQueue::JobId id) {
    (void)queue.Add({std::to_string(id), "a network"}, id, 0, [&, id] {
      done++;
      askOnAndOn(id);
    });
  };
  // While nothing else goes on, as all that is urgent.
  (void)queue.AddUrgent([&] {
    for (WorkQueue::JobId id = 0; id < crowd; id++) askOnAndOn(id);
  });
  while (done < 3 * static_cast<int>(crowd)) std::this_thread::yield();

  for (const ClientGroups& client : {ClientGroups{"ann", "a network"}, {"ben", "another"}, {"ann", "a network"}}) {
    // `before` is taken when the job is added, and `done++` yields the old count. With 1500 then
    // and 1502 at its turn, the result is 2, the most that the test allows.
    std::promise<int> turn;
    (void)queue.AddUrgent([&] { (void)queue.Add(client, crowd, 0, [&, before = done.load()] { turn.set_value(done++ - before); }); });
    EXPECT_LE(turn.get_future().get(), 2) << client.front();
  }
  queue.Stop();
}

TEST(WorkQueueTest, WhereTooMuchWaitsTheLargestGroupLosesItsLatest) {
  WorkQueue queue;
  std::promise<void> start;
  std::shared_future<void> isStarted = start.get_future().share();
  const auto add = [&](const std::string& network, WorkQueue::JobId id) {
    return queue.Add({std::to_string(id), network}, id, 1 << 20, [isStarted] { isStarted.wait(); });
  };
  for (WorkQueue::JobId id = 0; id < 3; id++) EXPECT_TRUE(add("small", id).empty());
  std::vector<WorkQueue::JobId> lost;
  for (WorkQueue::JobId id = 3; id < 60; id++)
    for (const WorkQueue::JobId one : add("large", id)) lost.push_back(one);
  // All 60 jobs ask for the same amount, so losing at least 27 leaves at most 33.
  EXPECT_GE(lost.size(), 27U);
  EXPECT_GE(*std::ranges::min_element(lost), 3U);
  start.set_value();
}

TEST(WorkQueueTest, WhereAllHaveAsLittleAsOneCanHaveWhoeverComesLastHasToGo) {
  WorkQueue queue;
  std::promise<void> start;
  (void)queue.AddUrgent([&] { start.get_future().wait(); });
  std::vector<WorkQueue::JobId> lost;
  WorkQueue::JobId last = 0;
  while (lost.empty()) last++, lost = queue.Add({"a client", "network " + std::to_string(last)}, last, 0, [] {});
  // Only the newcomer itself is turned away, and nobody who came before it.
  EXPECT_EQ(lost, std::vector{last});
  start.set_value();
}

}  // namespace
}  // namespace ludo
