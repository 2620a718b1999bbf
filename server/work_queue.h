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

// Does long work on a thread of its own, so that the thread of the sockets never waits. The clients of a network are a group, and so are
// the networks of all newcomers. The next turn goes to the group that has had the least of the thread's time. Within that group it goes to
// the part that has had the least, and so on, down to one client. An example, with jobs of one millisecond:
// - A stranger in network A sends 5,000 requests from 100 devices. Then a player in network B sends one.
// - The player's job is the next, because network B has had less time than network A.
// - A player in network A sends one too. It comes after one more job of each of the stranger's devices at most.
// - If more than 10,000 jobs wait, network A loses one of its own.
// Among clients, every other turn goes to the one that has waited longest, so that a stream of new ones holds up no client for long. Jobs
// that still wait at the end are not done.
class WorkQueue {
 public:
  using JobId = uint64_t;  // unique among the waiting jobs

  // A job costs as many nanoseconds as pass on this clock.
  explicit WorkQueue(std::function<int64_t()> clock = RealNanos);
  ~WorkQueue() { Stop(); }
  // Ends the thread. If the jobs of several queues add jobs to each other, call this for all of these queues before any of them is
  // destroyed. Jobs that are added later are never done.
  void Stop();

  // `bytes` is the memory that the work holds until it is done. When too many jobs wait, or they hold too much memory together, the groups
  // that hold the most lose some. The result names the lost jobs, and the new one can be among them.
  [[nodiscard]] std::vector<JobId> Add(const ClientGroups& client, JobId id, size_t bytes, std::function<void()> work);
  // Removes a waiting job. A job that has begun is still finished.
  void Drop(JobId id);
  // Does quick work before all jobs. False when too much quick work is waiting already.
  [[nodiscard]] bool AddUrgent(std::function<void()> work);

 private:
  struct Job {
    ClientGroups client;
    JobId id;
    size_t bytes;
    std::function<void()> work;
  };
  // Orders the parts of a group by the time they have had, counting what the next job will probably take.
  struct Turn {
    int64_t nanos = 0;
    uint64_t arrival = 0;
    auto operator<=>(const Turn&) const = default;
  };
  // A client, or several groups: a network with its clients, or all newcomers with their networks.
  struct Group {
    Group* around = nullptr;              // null for the group of all clients
    std::map<std::string, Group> parts;   // also clients that have left, if they have had more time than others
    std::map<Turn, Group*> turns;         // the parts with waiting jobs, by their turns
    std::map<uint64_t, Group*> arrivals;  // the same parts, by when they began to wait
    bool isForOldest = false;             // the next turn goes to the client that has waited longest
    std::deque<Job> jobs;                 // only clients have jobs of their own
    size_t waiting = 0;                   // jobs here and in all parts
    int64_t spent = 0;                    // nanoseconds; a new group begins with the `least` of the group around it
    int64_t least = 0;                    // about what the least served part has spent
    Turn turn;
  };

  static int64_t RealNanos();
  void Work();
  void DoUrgent(std::unique_lock<std::mutex>& lock);
  void DoNext(std::unique_lock<std::mutex>& lock);
  static int64_t StartIn(const Group& around, bool isClient);
  void AwaitTurn(Group& group);
  static void LeaveTurn(Group& group);
  void Charge(Group& group, int64_t nanos);
  JobId TakeFromLargest(JobId latest);
  Job Take(Group& client, std::deque<Job>::iterator job);
  size_t Forget(Group& group);

  const std::function<int64_t()> clock;
  std::mutex mutex;
  std::condition_variable changed;
  std::deque<std::function<void()>> urgent;
  Group all;
  SharesByGroup shares;  // of the places and bytes of waiting jobs
  size_t waitingBytes = 0;
  std::unordered_map<JobId, Group*> clients;  // by their waiting jobs
  size_t added = 0, forgetAt = 1000;
  uint64_t arrivals = 0;
  bool isEnding = false;
  std::thread thread;
};

}  // namespace ludo
