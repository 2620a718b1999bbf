#pragma once

#include <functional>
#include <vector>

#include "platform/base/app_static.h"
#include "platform/loop/engine.h"
#include "platform/loop/task.h"
#include "platform/loop/time.h"

namespace ludo {

// Lets several app lives exist in one process and take turns, as the devices of players who meet in a match. Everything that belongs to
// one, from the making of its engine to its end, happens inside `Run`; all `AppStatic`s then have its own values.
class AppLife {
 public:
  AppLife() = default;
  ~AppLife();
  AppLife(const AppLife&) = delete;

  void Run(const std::function<void()>& action);

 private:
  void ChangePlaces();

  struct Kept {
    internal::AppStaticBase* place;
    void* value;
  };

  // While it doesn't run, its own values. While it runs, those of the life that ran before.
  std::vector<Kept> statics;  // the newest first
  Engine* engine = nullptr;
  Time::State time;
  internal::TaskFrame* tasks = nullptr;
};

}  // namespace ludo
