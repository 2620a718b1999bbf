/*
 * Runs the frames of one app life and takes the life apart at its end. Components wait in
 * `startQueue`, join the update lists when they start, and stay there until `Sweep` removes the
 * destroyed ones. Other threads hand actions to the main thread through `posted`, and work goes to
 * the worker through `work`, each under its own mutex. With a virtual clock the frame waits for
 * the worker at fixed places, so that results don't depend on the machine's speed.
 */
#include "platform/loop/engine.h"

#include <algorithm>
#include <chrono>

#include "platform/base/app_static.h"
#include "platform/base/class_name.h"
#include "platform/base/guard.h"
#include "platform/device/input.h"
#include "platform/loop/task.h"
#include "platform/loop/time.h"
#include "platform/object/scene_object.h"

namespace ludo {
namespace {

constexpr int64_t fixedStepMicros = 20'000;
// The most by which one frame advances game time, so that the game doesn't jump after a stall.
constexpr int64_t longestGameStepMicros = 333'333;

}  // namespace

Engine::Engine(std::shared_ptr<Clock> clock) : clock(std::move(clock)) {
  if (current) throw InvalidOperationError("an engine exists already");
  current = this;
  Time::state = {};
  // The clock may begin at any value, so the first frame's length is measured from here.
  lastMonotonic = this->clock->Monotonic();
  for (auto* top : {&root, &kept}) {
    *top = std::make_unique<SceneObject>(top == &root ? "Scene" : "Kept");
    (*top)->active = true;
  }
}

Engine::~Engine() {
  // Already set if the quit was delivered in a frame, or after `Kill`, where nobody may be told.
  if (!hasQuit) {
    hasQuit = true;
    ForEachComponent([](Component& one) { one.OnAppQuit(); });
    RunHooks(FrameStep::Leave);
  }
  WaitForWorker();
  {
    // Set under the lock, so that the worker can't miss the wake-up between checking the condition
    // and going to sleep.
    std::scoped_lock lock(workMutex);
    workerEnds = true;
  }
  workChanged.notify_all();
  if (worker.joinable()) worker.join();

  Empty(*root);
  Empty(*kept);
  routines.StopAll();
  internal::TaskFrame::DropAll();
  posted.clear();
  delayed.clear();
  delayedGameTime.clear();
  for (auto& list : hooks) list.clear();
  removals.clear();
  Sweep();
  // Resetting the statics can set further objects free, hence the second sweep. `current` is still
  // set until the scene objects are gone, so code that runs during the teardown can call `Get`.
  internal::AppStaticBase::ResetAll();
  Sweep();
  root.reset();
  kept.reset();
  current = nullptr;
  Time::state = {};
}

Engine& Engine::Get() {
  if (!current) throw InvalidOperationError("there is no engine");
  return *current;
}

void Engine::RunFrame() {
  if (hasQuit) return;
  BeginTime();
  Input::Latch();
  RunHooks(FrameStep::Input);
  DeliverNotices();
  // Notices come before this check, so that a suspended app can still be resumed or told to quit.
  if (suspended || hasQuit) return;

  CarryOutSceneLoad();
  RunStarts();
  RunFixedSteps();

  RunList(updates[0], &Component::OnUpdate);
  RunHooks(FrameStep::InterfaceEvents);
  for (size_t i = 1; i < orders; i++) RunList(updates[i], &Component::OnUpdate);

  routines.RunDue(Time::state.scaled);
  RunDelayed(delayedGameTime, Time::state.scaled);
  RunPosted();
  RunDelayed(delayed, Time::state.unscaled);

  RunHooks(FrameStep::Animation);
  for (auto& list : lateUpdates) RunList(list, &Component::OnLateUpdate);

  // Done before layout and draw, so that objects destroyed in this frame no longer appear in it.
  // The second call below takes those that frame-end routines destroyed.
  RemoveDestroyed();
  RunHooks(FrameStep::Layout);
  RunHooks(FrameStep::Draw);

  routines.RunFrameEnd();
  RemoveDestroyed();
  RunHooks(FrameStep::End);
}

void Engine::BeginTime() {
  if (clock->IsVirtual()) {
    WaitForWorker();
    // While the clock is held, frames go on with a length of 0; the short sleep keeps them from
    // using up the processor.
    if (clockHolds > 0)
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    else
      clock->NextFrame();
  }
  int64_t now = clock->Monotonic();
  Time::State& time = Time::state;
  time.unscaledDelta = now - lastMonotonic;
  // Renewed in suspended frames too, so that game time doesn't catch up on them after the return.
  lastMonotonic = now;
  if (suspended) {
    // Unscaled time goes on while the app is suspended. Game time doesn't.
    time.unscaled += time.unscaledDelta;
    return;
  }
  time.frame++;
  time.unscaled += time.unscaledDelta;
  // At scale 1, a stall of 2 seconds counts as 333,333 microseconds. At scale 0.5, a frame of
  // 16,667 counts as 8,333, because the fraction is cut off.
  time.scaledDelta = static_cast<int64_t>(static_cast<double>(std::min(time.unscaledDelta, longestGameStepMicros)) * time.scale);
  time.scaled += time.scaledDelta;
  routines.BeginFrame();
}

void Engine::DeliverNotices() {
  // The setters only note a wish. Going to the background and back between two frames therefore
  // cancels out, and no component hears of it.
  if (suspendWanted != suspended) {
    suspended = suspendWanted;
    ForEachComponent([this](Component& one) { one.OnAppPause(suspended); });
    if (suspended) RunHooks(FrameStep::Leave);
  }
  if (quitWanted) {
    hasQuit = true;
    ForEachComponent([](Component& one) { one.OnAppQuit(); });
    RunHooks(FrameStep::Leave);
  }
}

void Engine::RunStarts() {
  if (startQueue.empty()) return;
  // The queue is emptied first, so components queued by an `OnStart` wait for the next frame.
  for (Component* one : std::exchange(startQueue, {})) {
    one->startQueued = false;
    // A component that was hidden meanwhile is queued again when it is shown.
    if (one->IsDestroyed() || !one->active || one->started) continue;
    one->started = true;
    size_t order = static_cast<size_t>(one->order);
    // Fixed steps and updates come later in the frame, so a component gets its first ones right
    // after its start.
    if (one->callbacks & Component::Update) updates[order].push_back(one);
    if (one->callbacks & Component::LateUpdate) lateUpdates[order].push_back(one);
    if (one->callbacks & Component::FixedUpdate) fixedUpdates.push_back(one);
    if (one->callbacks & Component::Start) Guarded([&] { return ClassNameOf(*one); }, [&] { one->OnStart(); });
  }
}

void Engine::RunFixedSteps() {
  // What is left over carries into the next frame: a rest of 5,000 plus 50,000 gives two steps and
  // leaves 15,000.
  for (fixedRest += Time::state.scaledDelta; fixedRest >= fixedStepMicros; fixedRest -= fixedStepMicros)
    RunList(fixedUpdates, &Component::OnFixedUpdate);
}

void Engine::RunList(std::vector<Component*>& list, void (Component::*callback)()) {
  // The count is taken beforehand, so components added by a callback wait for the next run. An
  // index stays valid when the vector grows; an iterator wouldn't.
  for (size_t i = 0, count = list.size(); i < count; i++) {
    Component* one = list[i];
    if (one->active) Guarded([&] { return ClassNameOf(*one); }, [&] { (one->*callback)(); });
  }
}

void Engine::RunHooks(FrameStep step) {
  auto& list = hooks[static_cast<size_t>(step)];
  for (size_t i = 0, count = list.size(); i < count; i++) Guarded("Engine", list[i]);
}

void Engine::RunDelayed(std::vector<Delayed>& list, int64_t now) {
  if (list.empty()) return;
  std::vector<Delayed> due;
  for (size_t i = 0; i < list.size();) {
    if (list[i].due > now) {
      i++;
      continue;
    }
    // All due entries leave the list before any of them runs, so an action may call `CallAfter`,
    // even with 0 seconds, without being run again in this pass.
    due.push_back(std::move(list[i]));
    list.erase(list.begin() + static_cast<std::ptrdiff_t>(i));
  }
  // Entries due at the same time run in the order in which they were added.
  std::sort(due.begin(), due.end(), [](const Delayed& a, const Delayed& b) { return a.due != b.due ? a.due < b.due : a.order < b.order; });
  for (Delayed& one : due) Guarded("Engine", one.action);
}

void Engine::Post(std::function<void()> action) {
  std::scoped_lock lock(postMutex);
  posted.push_back(std::move(action));
  hasPosted = true;
}

void Engine::RunPosted() {
  if (clock->IsVirtual()) WaitForWorker();  // otherwise the machine's speed would decide in which frame the worker's answers come
  if (!hasPosted) return;
  std::vector<std::function<void()>> batch;
  {
    // The lock is held only for the swap. An action that calls `Post` would otherwise block on the
    // same mutex; its new entry waits for the next frame.
    std::scoped_lock lock(postMutex);
    batch.swap(posted);
    hasPosted = false;
  }
  for (auto& action : batch) Guarded("Engine", action);
}

void Engine::CallAfter(double seconds, std::function<void()> action) {
  delayed.push_back({Time::state.unscaled + static_cast<int64_t>(seconds * 1e6), ++lastDelayed, std::move(action)});
}

void Engine::CallAfterGameTime(double seconds, std::function<void()> action) {
  delayedGameTime.push_back({Time::state.scaled + static_cast<int64_t>(seconds * 1e6), ++lastDelayed, std::move(action)});
}

void Engine::ForEachComponent(const std::function<void(Component&)>& action) {
  // Collected first, because the callbacks may change the tree that `Visit` walks through. Each
  // component's `active` is checked again just before its turn.
  std::vector<Component*> all;
  for (SceneObject* top : {root.get(), kept.get()})
    top->Visit([&](SceneObject& object) {
      if (object.IsActive()) all.insert(all.end(), object.Components().begin(), object.Components().end());
    });
  for (Component* one : all)
    if (one->active) Guarded([&] { return ClassNameOf(*one); }, [&] { action(*one); });
}

void Engine::RemoveDestroyed() {
  // Destruction callbacks may ask for further removals. These are carried out in this frame too.
  while (!removals.empty()) {
    for (const Ref<SceneObject>& object : std::exchange(removals, {}))
      if (object) object->DestroyNow();
  }
  Sweep();
}

void Engine::Sweep() {
  if (graveyard.empty()) return;
  auto isGone = [](Component* one) { return one->IsDestroyed(); };
  // The lists hold plain pointers, so they have to let go of destroyed components before any is
  // deleted.
  std::erase_if(startQueue, isGone);
  std::erase_if(fixedUpdates, isGone);
  for (auto& list : updates) std::erase_if(list, isGone);
  for (auto& list : lateUpdates) std::erase_if(list, isGone);
  // Deleting a component releases its scene object, and may release others; go on until nothing more comes free.
  for (bool freed = true; freed;) {
    freed = false;
    for (size_t i = 0; i < graveyard.size();) {
      if (graveyard[i]->pins > 0) {
        i++;
        continue;
      }
      EngineObject* gone = graveyard[i];
      // The last entry fills the gap, so `i` stays where it is to look at that one next. Pinned
      // objects remain for a later sweep.
      graveyard[i] = graveyard.back();
      graveyard.pop_back();
      delete gone;
      freed = true;
    }
  }
}

void Engine::QueueWork(std::function<void()> item) {
  {
    std::scoped_lock lock(workMutex);
    work.push_back(std::move(item));
    // The thread starts with the first piece of work, so a life without any never has one.
    if (!worker.joinable()) worker = std::thread([this] { WorkerMain(); });
  }
  workChanged.notify_all();
}

void Engine::WaitForWorker() {
  if (!worker.joinable()) return;
  std::unique_lock lock(workMutex);
  // Both parts are needed: an item that is being worked on has already left `work`.
  workChanged.wait(lock, [this] { return work.empty() && !isWorking; });
}

void Engine::WorkerMain() {
  std::unique_lock lock(workMutex);
  while (true) {
    workChanged.wait(lock, [this] { return !work.empty() || workerEnds; });
    // Reached with an empty list only when the worker is to end, so queued work is still finished
    // first.
    if (work.empty()) return;
    auto item = std::move(work.front());
    work.erase(work.begin());
    isWorking = true;
    lock.unlock();
    Guarded("Worker", item);
    // Frees what the action holds before the worker counts as idle, and outside the lock, so that
    // destructors may queue work.
    item = nullptr;
    lock.lock();
    isWorking = false;
    workChanged.notify_all();
  }
}

}  // namespace ludo
