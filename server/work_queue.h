#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>

namespace ludo {

// A thread for what may take its time, so that the thread of the sockets never waits. What is still queued at its end is not done.
class WorkQueue {
 public:
  enum class Priority { Usual, Urgent };

  WorkQueue();
  ~WorkQueue();

  // False when too much is waiting already; `bytes` is what the work holds meanwhile.
  [[nodiscard]] bool Add(Priority priority, size_t bytes, std::function<void()> work);

 private:
  struct Job {
    size_t bytes;
    std::function<void()> work;
  };
  struct Line {
    std::deque<Job> jobs;
    size_t bytes = 0;
  };
  void Work();

  std::mutex mutex;
  std::condition_variable changed;
  Line usual, urgent;
  bool isEnding = false;
  std::thread thread;
};

}  // namespace ludo
