#pragma once

#include <condition_variable>
#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <unordered_map>
#include <vector>

namespace ludo {

// A thread for what may take its time, so that the thread of the sockets never waits. Clients take turns there by what their work has cost:
// whoever has had least of the thread's time comes next, so that a slow or greedy one holds up only itself. What is still queued at the end
// is not done.
class WorkQueue {
 public:
  using JobId = uint64_t;

  WorkQueue();
  ~WorkQueue() { Stop(); }
  // Ends it early, for those whose work adds to each other's queues. What is added from then on is never done.
  void Stop();

  // `bytes` is what the work holds meanwhile. When that is too much for all together, those who have most waiting lose their latest jobs:
  // the result names them, and this one can be among them.
  [[nodiscard]] std::vector<JobId> Add(const std::string& client, JobId id, size_t bytes, std::function<void()> work);
  // Nobody waits for this job any more. One that has begun is done to its end.
  void Drop(const std::string& client, JobId id);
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
  struct Client {
    std::deque<Job> jobs;
    size_t bytes = 0;
    int64_t spent = 0;  // nanoseconds, from where the least of all stood when it came
    Turn turn;
  };

  void Work();
  void DoUrgent(std::unique_lock<std::mutex>& lock);
  void DoNext(std::unique_lock<std::mutex>& lock);
  void AwaitTurn(Client& client);
  JobId TakeFromHeaviest();
  void Remove(Client& client, std::deque<Job>::iterator job);

  std::mutex mutex;
  std::condition_variable changed;
  std::deque<std::function<void()>> urgent;
  std::unordered_map<std::string, Client> clients;  // also those who have spent more than others and left
  std::map<Turn, Client*> turns;                    // of all with waiting jobs, except the one whose turn it is
  const Client* served = nullptr;
  size_t jobCount = 0, totalBytes = 0, sweepFrom = 1000;
  int64_t least = 0;
  uint64_t arrivals = 0;
  bool isEnding = false;
  std::thread thread;
};

}  // namespace ludo
