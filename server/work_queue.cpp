#include "server/work_queue.h"

#include "platform/base/guard.h"

namespace ludo {

WorkQueue::WorkQueue() : thread([this] { Work(); }) {}

WorkQueue::~WorkQueue() {
  {
    const std::scoped_lock lock(mutex);
    isEnding = true;
  }
  changed.notify_one();
  thread.join();
}

bool WorkQueue::Add(Priority priority, size_t bytes, std::function<void()> work) {
  constexpr size_t MaxJobs = 10'000, MaxBytes = 32 << 20;
  const std::scoped_lock lock(mutex);
  Line& line = priority == Priority::Urgent ? urgent : usual;
  if (line.jobs.size() >= MaxJobs || line.bytes + bytes > MaxBytes) return false;
  line.jobs.push_back({bytes, std::move(work)});
  line.bytes += bytes;
  changed.notify_one();
  return true;
}

void WorkQueue::Work() {
  for (std::unique_lock lock(mutex);; lock.lock()) {
    changed.wait(lock, [this] { return isEnding || !urgent.jobs.empty() || !usual.jobs.empty(); });
    if (isEnding) return;
    Line& line = urgent.jobs.empty() ? usual : urgent;
    const Job job = std::move(line.jobs.front());
    line.jobs.pop_front();
    line.bytes -= job.bytes;
    lock.unlock();
    Guarded("Server", job.work);
  }
}

}  // namespace ludo
