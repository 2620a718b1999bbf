#include "server/work_queue.h"

#include <algorithm>
#include <chrono>

#include "platform/base/guard.h"

namespace ludo {

static constexpr size_t MaxJobs = 10'000, MaxQueuedWorkBytes = 32 << 20, NanosPerByte = 25;
// How much slower than everybody's share of the time the start of newcomers moves on, so that whoever asks for little comes first.
static constexpr size_t NewcomersLag = 8;

WorkQueue::WorkQueue() : thread([this] { Work(); }) {}

void WorkQueue::Stop() {
  {
    const std::scoped_lock lock(mutex);
    isEnding = true;
  }
  changed.notify_one();
  if (thread.joinable()) thread.join();
}

std::vector<WorkQueue::JobId> WorkQueue::Add(const std::string& name, JobId id, size_t bytes, std::function<void()> work) {
  const std::scoped_lock lock(mutex);
  Client& client = clients[name];
  client.jobs.push_back({id, bytes, std::move(work)});
  client.bytes += bytes;
  totalBytes += bytes;
  jobCount++;
  if (client.jobs.size() == 1 && &client != served) AwaitTurn(client);
  std::vector<JobId> dropped;
  while (jobCount > MaxJobs || totalBytes > MaxQueuedWorkBytes) dropped.push_back(TakeFromHeaviest());
  changed.notify_one();
  return dropped;
}

void WorkQueue::Drop(const std::string& name, JobId id) {
  const std::scoped_lock lock(mutex);
  const auto client = clients.find(name);
  if (client == clients.end()) return;
  const auto job = std::ranges::find(client->second.jobs, id, &Job::id);
  if (job != client->second.jobs.end()) Remove(client->second, job);
}

bool WorkQueue::AddUrgent(std::function<void()> work) {
  const std::scoped_lock lock(mutex);
  if (urgent.size() >= MaxJobs) return false;
  urgent.push_back(std::move(work));
  changed.notify_one();
  return true;
}

// Whoever comes back after a pause starts where the least of the others stand, and has saved up nothing.
void WorkQueue::AwaitTurn(Client& client) {
  client.spent = std::max(client.spent, least);
  client.turn = {client.spent + static_cast<int64_t>(client.jobs.front().bytes * NanosPerByte), ++arrivals};
  turns[client.turn] = &client;
}

WorkQueue::JobId WorkQueue::TakeFromHeaviest() {
  const auto weight = [](const auto& entry) { return entry.second.jobs.empty() ? 0 : entry.second.bytes + 1; };
  Client& heaviest = std::ranges::max_element(clients, {}, weight)->second;
  // Its heaviest job, or the latest of several: many can share a turn.
  const auto job =
      std::max_element(heaviest.jobs.rbegin(), heaviest.jobs.rend(), [](const Job& a, const Job& b) { return a.bytes < b.bytes; });
  const JobId id = job->id;
  Remove(heaviest, std::prev(job.base()));
  return id;
}

void WorkQueue::Remove(Client& client, std::deque<Job>::iterator job) {
  client.bytes -= job->bytes;
  totalBytes -= job->bytes;
  jobCount--;
  client.jobs.erase(job);
  if (client.jobs.empty()) turns.erase(client.turn);
}

void WorkQueue::Work() {
  std::unique_lock lock(mutex);
  while (true) {
    changed.wait(lock, [this] { return isEnding || !urgent.empty() || !turns.empty(); });
    if (isEnding) return;
    urgent.empty() ? DoNext(lock) : DoUrgent(lock);
  }
}

void WorkQueue::DoUrgent(std::unique_lock<std::mutex>& lock) {
  const std::function<void()> work = std::move(urgent.front());
  urgent.pop_front();
  lock.unlock();
  Guarded("Server", work);
  lock.lock();
}

void WorkQueue::DoNext(std::unique_lock<std::mutex>& lock) {
  Client& client = *turns.begin()->second;
  served = &client;
  least = std::max(least, client.spent);
  const std::function<void()> work = std::move(client.jobs.front().work);
  Remove(client, client.jobs.begin());
  turns.erase(client.turn);
  lock.unlock();

  const auto start = std::chrono::steady_clock::now();
  Guarded("Server", work);
  const int64_t nanos = (std::chrono::steady_clock::now() - start) / std::chrono::nanoseconds(1);

  lock.lock();
  served = nullptr;
  client.spent += nanos;
  // Newcomers begin further back the longer the others wait, or a stream of them would hold up everybody else for good.
  least += nanos / static_cast<int64_t>(NewcomersLag * (turns.size() + 1));
  if (!client.jobs.empty()) AwaitTurn(client);
  if (clients.size() < sweepFrom) return;
  // Those who have spent no more than a newcomer can be forgotten.
  std::erase_if(clients, [this](const auto& entry) { return entry.second.jobs.empty() && entry.second.spent <= least; });
  sweepFrom = std::max<size_t>(1000, 2 * clients.size());
}

}  // namespace ludo
