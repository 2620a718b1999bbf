#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "platform/loop/routine.h"

namespace ludo {

class Component;

// Runs all started routines. The engine owns it, and calls it at the places of a frame where routines go on. Components start and stop
// routines through it.
class RoutineScheduler {
 public:
  // Runs the routine to its first wait; later frames continue it. Does nothing when `host` is destroyed or its object is hidden.
  RoutineHandle Start(Component& host, Routine routine);
  // Ends a routine. A routine that stops itself still runs on to its next wait.
  void Stop(RoutineHandle handle);
  void StopAllOf(const Component& host);
  void StopAll();
  bool IsRunning(RoutineHandle handle) const;

  // Called first in each frame: takes over the routines that began to wait in the frame before.
  void BeginFrame();
  // Continues the routines whose frame or time has come, in the order in which they fall due.
  void RunDue(int64_t scaledNow);
  // Continues the routines that wait for the end of the frame.
  void RunFrameEnd();
  void SceneWasLoaded();

 private:
  struct Running {
    Routine routine;
    const Component* host;
    std::string hostName;
    bool executing = false, stopped = false;
    std::vector<uint64_t> waiters;
  };
  struct Entry {
    int64_t due;
    uint64_t order;
    uint64_t number;
    friend bool operator<(const Entry& a, const Entry& b) { return a.due != b.due ? a.due > b.due : a.order > b.order; }
  };

  void Advance(uint64_t number);
  void Register(uint64_t number, const Wait& wait);
  void End(uint64_t number, bool resumeWaiters);

  std::unordered_map<uint64_t, Running> running;
  std::vector<Entry> incoming, heap;
  std::vector<uint64_t> frameEnd, sceneLoad;
  uint64_t lastNumber = 0, lastOrder = 0;
};

}  // namespace ludo
