#include "server/work_queue.h"

#include <algorithm>
#include <chrono>
#include <ranges>
#include <utility>

#include "platform/base/guard.h"

namespace ludo {

static constexpr size_t MaxJobs = 10'000, MaxQueuedWorkBytes = 32 << 20;
static constexpr int64_t NanosPerByte = 25;
// A new group starts as if it had already used as much time as the least served one. While groups wait, this start rises eight times as
// slowly as the time that each of them gets. So a group that asks for little comes before them.
static constexpr int64_t NewcomersLag = 8;
// A client that has asked for nothing lately comes before the busy ones until it has had so many nanoseconds. A start of the game takes
// less.
static constexpr int64_t SavedUp = 50'000'000;
// The most that one job counts. A longer one was held up by the disk or the machine, and not by its client.
static constexpr int64_t MostOfAJob = 20'000'000;

WorkQueue::WorkQueue(std::function<int64_t()> clock) : clock(std::move(clock)), thread([this] { Work(); }) {}

int64_t WorkQueue::RealNanos() { return std::chrono::steady_clock::now().time_since_epoch() / std::chrono::nanoseconds(1); }

void WorkQueue::Stop() {
  {
    const std::scoped_lock lock(mutex);
    isEnding = true;
  }
  changed.notify_one();
  if (thread.joinable()) thread.join();
}

std::vector<WorkQueue::JobId> WorkQueue::Add(const ClientGroups& names, JobId id, size_t bytes, std::function<void()> work) {
  const std::scoped_lock lock(mutex);
  Group* client = &all;
  for (const std::string& name : names | std::views::reverse) {
    const auto [part, isNew] = client->parts.try_emplace(name);
    part->second.around = client;
    added += isNew;
    client = &part->second;
  }
  client->jobs.push_back({names, id, bytes, std::move(work)});
  clients[id] = client;
  shares.Set(names, id, 1 + bytes);
  waitingBytes += bytes;
  for (Group* group = client; group; group = group->around)
    if (group->waiting++ == 0 && group->around) AwaitTurn(*group);
  std::vector<JobId> dropped;
  while (all.waiting > MaxJobs || waitingBytes > MaxQueuedWorkBytes) dropped.push_back(TakeFromLargest(id));
  changed.notify_one();
  return dropped;
}

void WorkQueue::Drop(JobId id) {
  const std::scoped_lock lock(mutex);
  const auto found = clients.find(id);
  if (found != clients.end()) Take(*found->second, std::ranges::find(found->second->jobs, id, &Job::id));
}

bool WorkQueue::AddUrgent(std::function<void()> work) {
  const std::scoped_lock lock(mutex);
  if (urgent.size() >= MaxJobs) return false;
  urgent.push_back(std::move(work));
  changed.notify_one();
  return true;
}

int64_t WorkQueue::StartIn(const Group& around, bool isClient) { return around.least - (isClient ? SavedUp : 0); }

// Gives a group its place among those that wait. After a pause, a group starts level with the least served of the others, and a client a
// little before it.
void WorkQueue::AwaitTurn(Group& group) {
  const bool isClient = !group.jobs.empty();
  group.spent = std::max(group.spent, StartIn(*group.around, isClient));
  group.turn = {group.spent + (isClient ? static_cast<int64_t>(group.jobs.front().bytes) * NanosPerByte : 0), ++arrivals};
  group.around->turns[group.turn] = &group;
  group.around->arrivals[group.turn.arrival] = &group;
}

void WorkQueue::LeaveTurn(Group& group) {
  group.around->turns.erase(group.turn);
  group.around->arrivals.erase(group.turn.arrival);
}

// Removes a job of the group that holds the most. If no group has more than one job, the latest job goes.
WorkQueue::JobId WorkQueue::TakeFromLargest(JobId latest) {
  Group& client = *clients.at(shares.NextToGo({}).value_or(latest));
  // Takes the heaviest job of this client, or the latest of several equally heavy ones.
  std::deque<Job>& jobs = client.jobs;
  const auto job = std::max_element(jobs.rbegin(), jobs.rend(), [](const Job& a, const Job& b) { return a.bytes < b.bytes; });
  return Take(client, std::prev(job.base())).id;
}

WorkQueue::Job WorkQueue::Take(Group& client, std::deque<Job>::iterator job) {
  Job taken = std::move(*job);
  client.jobs.erase(job);
  clients.erase(taken.id);
  shares.Set(taken.client, taken.id, 0);
  waitingBytes -= taken.bytes;
  for (Group* group = &client; group; group = group->around)
    if (--group->waiting == 0 && group->around) LeaveTurn(*group);
  return taken;
}

void WorkQueue::Work() {
  std::unique_lock lock(mutex);
  while (true) {
    changed.wait(lock, [this] { return isEnding || !urgent.empty() || all.waiting > 0; });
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
  Group* client = &all;
  while (client->jobs.empty()) {
    Group* next = client->turns.begin()->second;
    client->least = std::max(client->least, next->spent);
    if (!next->jobs.empty() && std::exchange(client->isForOldest, !client->isForOldest)) next = client->arrivals.begin()->second;
    client = next;
  }
  const Job job = Take(*client, client->jobs.begin());
  lock.unlock();

  const int64_t start = clock();
  Guarded("Server", job.work);
  const int64_t nanos = std::min(clock() - start, MostOfAJob);

  lock.lock();
  for (Group* group = client; group->around; group = group->around) Charge(*group, nanos);
  if (added < forgetAt) return;
  added = Forget(all);
  forgetAt = std::max<size_t>(1000, 2 * added);
}

void WorkQueue::Charge(Group& group, int64_t nanos) {
  group.spent += nanos;
  Group& around = *group.around;
  // The longer the others have waited, the further back new groups begin. Otherwise a stream of new ones would hold up all others for good.
  around.least += nanos / (NewcomersLag * static_cast<int64_t>(around.turns.size() + 1));
  if (!group.waiting) return;
  LeaveTurn(group);
  AwaitTurn(group);
}

// Forgets the groups that have had no more time than a new one begins with. Returns how many are left.
size_t WorkQueue::Forget(Group& group) {
  size_t left = 0;
  for (auto next = group.parts.begin(); next != group.parts.end();) {
    Group& part = next->second;
    const bool isKept = part.waiting > 0 || part.spent > StartIn(group, part.parts.empty());
    if (isKept) left += 1 + Forget(part);
    next = isKept ? std::next(next) : group.parts.erase(next);
  }
  return left;
}

}  // namespace ludo
