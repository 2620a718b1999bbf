#pragma once

#include <condition_variable>
#include <cstdint>
#include <deque>
#include <functional>
#include <list>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <unordered_map>
#include <vector>

#include "platform/realtime/address_groups.h"

namespace ludo {

// A thread for what may take its time, so that the thread of the sockets never waits. Clients take turns there by what their work has cost:
// first the widest groups, in the chosen one its parts, and so on down to the client. Whoever has had least of the thread's time comes
// next, so that a slow or greedy one holds up only itself. Among clients every other turn is that of whoever waits longest, so that
// thousands who have had less hold up nobody for long. What is still queued at the end is not done.
class WorkQueue {
 public:
  using JobId = uint64_t;  // of which only one waits here at a time

  WorkQueue();
  ~WorkQueue() { Stop(); }
  // Ends it early, for those whose work adds to each other's queues. What is added from then on is never done.
  void Stop();

  // `bytes` is what the work holds meanwhile. When that is too much for all together, those who have most waiting lose their latest jobs:
  // the result names them, and this one can be among them.
  [[nodiscard]] std::vector<JobId> Add(const ClientGroups& client, JobId id, size_t bytes, std::function<void()> work);
  // Nobody waits for this job any more. One that has begun is done to its end.
  void Drop(JobId id);
  // Before all others, in their order; for what is quick. False when too much of it is waiting already.
  [[nodiscard]] bool AddUrgent(std::function<void()> work);

 private:
  struct Job {
    JobId id;
    size_t bytes;
    std::function<void()> work;
  };
  // Stands behind whoever has had less of the thread's time, counting what the next job will probably take.
  struct Turn {
    int64_t nanos = 0;
    uint64_t arrival = 0;
    auto operator<=>(const Turn&) const = default;
  };
  // A client, or all who have something in common.
  struct Group {
    Group* around = nullptr;              // none for all together
    std::map<std::string, Group> parts;   // also those who have had more than others and left
    std::map<Turn, Group*> turns;         // of the parts in which somebody waits
    std::map<uint64_t, Group*> arrivals;  // the same, by when they came
    bool isForOldest = false;             // the next turn among clients
    std::deque<Job> jobs;                 // of a client
    size_t waiting = 0, bytes = 0;        // jobs here and in all parts, and what they hold
    int64_t spent = 0;                    // nanoseconds, from where the least of all parts around it stood when it came
    int64_t least = 0;                    // of the parts
    Turn turn;
  };

  void Work();
  void DoUrgent(std::unique_lock<std::mutex>& lock);
  void DoNext(std::unique_lock<std::mutex>& lock);
  static int64_t StartIn(const Group& around, bool isClient);
  void AwaitTurn(Group& group);
  static void LeaveTurn(Group& group);
  void Charge(Group& group, int64_t nanos);
  JobId TakeFromHeaviest();
  Job Take(Group& client, std::deque<Job>::iterator job);
  size_t Forget(Group& group);

  std::mutex mutex;
  std::condition_variable changed;
  std::deque<std::function<void()>> urgent;
  Group all;
  std::unordered_map<JobId, Group*> clients;  // by their waiting jobs
  size_t added = 0, forgetAt = 1000;
  uint64_t arrivals = 0;
  bool isEnding = false;
  std::thread thread;
};

}  // namespace ludo
