#pragma once

#include <array>
#include <atomic>
#include <condition_variable>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

#include "platform/loop/clock.h"
#include "platform/loop/routine_scheduler.h"
#include "platform/object/component.h"

namespace ludo {

// Places in a frame where parts of the platform do their work for the whole scene. `Leave` comes only when the app goes to the background
// or quits, after all components have been told. It is the last chance to store something.
enum class FrameStep { Input, InterfaceEvents, Animation, Layout, Draw, End, Leave };

// One app life: the frame loop with its clock, the scene objects' callbacks, routines, tasks and the worker thread. Its destructor ends
// everything that belongs to the life, so that a test program can run many lives one after the other. Only one engine exists at a time,
// unless each has an `AppLife`.
//
// A frame: latch input and deliver pause, resume and quit; carry out a scene load; start callbacks; fixed steps; update (queue,
// interface events, board taps, the others, dialogs); routines, delayed calls and task continuations; animation; late update; remove
// what was destroyed, lay out, draw; routines that wait for the end of the frame.
class Engine {
 public:
  explicit Engine(std::shared_ptr<Clock> clock);
  ~Engine();
  Engine(const Engine&) = delete;

  static bool Exists() { return current != nullptr; }
  static Engine& Get();

  void RunFrame();
  // Asks for the end of the app: all components are told in the next frame, and later frames do nothing.
  void Quit() { quitWanted = true; }
  // Ends the app as the system does when it needs the memory: no component is told, and later frames do nothing.
  void Kill() { hasQuit = true; }
  bool HasQuit() const { return hasQuit; }
  // Tells the engine that the app went to the background, or came back. The next frame reacts to it. While suspended, frames only read
  // input.
  void SetSuspended(bool suspended) { suspendWanted = suspended; }
  bool IsSuspended() const { return suspended; }

  // Calls `action` in every frame at this step, in the order of adding.
  void AddHook(FrameStep step, std::function<void()> action) { hooks[static_cast<size_t>(step)].push_back(std::move(action)); }

  RoutineScheduler& Routines() { return routines; }
  Clock& TheClock() { return *clock; }
  bool IsMainThread() const { return std::this_thread::get_id() == mainThread; }

  // Runs `action` on the main thread, in the next phase of the loop that continues tasks. Callable from any thread.
  void Post(std::function<void()> action);
  // Runs `action` after this many seconds of real time.
  void CallAfter(double seconds, std::function<void()> action);
  // Runs `action` after this many seconds of game time.
  void CallAfterGameTime(double seconds, std::function<void()> action);

  // Queues work for the worker thread.
  void QueueWork(std::function<void()> work);
  // Blocks until the worker has nothing left to do.
  void WaitForWorker();
  // `HoldClock` stops a virtual clock while something real is under way, such as a transfer. `ReleaseClock` lets it go on.
  void HoldClock() { clockHolds++; }
  void ReleaseClock() { clockHolds--; }

 private:
  friend class AppLife;
  friend class Component;
  friend class SceneObject;
  friend class Scenes;

  struct Delayed {
    int64_t due;
    uint64_t order;
    std::function<void()> action;
  };
  static constexpr size_t orders = 4;

  void BeginTime();
  void DeliverNotices();
  void CarryOutSceneLoad();
  void RunStarts();
  void RunFixedSteps();
  void RunList(std::vector<Component*>& list, void (Component::*callback)());
  void RunHooks(FrameStep step);
  void RunDelayed(std::vector<Delayed>& list, int64_t now);
  void RunPosted();
  void ForEachComponent(const std::function<void(Component&)>& action);
  void RemoveDestroyed();
  void Bury(EngineObject& object) { graveyard.push_back(&object); }
  void Sweep();
  static void Empty(SceneObject& top);
  void WorkerMain();

  inline static Engine* current = nullptr;

  std::shared_ptr<Clock> clock;
  std::thread::id mainThread = std::this_thread::get_id();
  RoutineScheduler routines;
  std::array<std::deque<std::function<void()>>, 7> hooks;  // deques, because a hook can add further hooks while it runs
  int64_t lastMonotonic = 0, fixedRest = 0;
  bool quitWanted = false, hasQuit = false, suspendWanted = false, suspended = false;

  std::unique_ptr<SceneObject> root, kept;
  std::string requestedScene, activeScene;
  bool isSceneRequested = false;

  std::vector<Component*> startQueue;
  std::array<std::vector<Component*>, orders> updates, lateUpdates;
  std::vector<Component*> fixedUpdates;
  std::vector<Ref<SceneObject>> removals;
  std::vector<EngineObject*> graveyard;

  std::vector<Delayed> delayed, delayedGameTime;
  uint64_t lastDelayed = 0;
  std::mutex postMutex;
  std::vector<std::function<void()>> posted;
  std::atomic<bool> hasPosted = false;

  std::thread worker;
  std::mutex workMutex;
  std::condition_variable workChanged;
  std::vector<std::function<void()>> work;
  bool isWorking = false, workerEnds = false;
  std::atomic<int> clockHolds = 0;
};

}  // namespace ludo
