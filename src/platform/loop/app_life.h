#pragma once

#include <functional>
#include <vector>

#include "platform/base/app_static.h"
#include "platform/loop/engine.h"
#include "platform/loop/task.h"
#include "platform/loop/time.h"

namespace ludo {

// Lets several app lives take turns in one process, so that one test can play a match on several devices. Everything that a life does, from
// the making of its engine to its end, happens inside `Run`. While `Run` goes on, all `AppStatic`s have the values of this life.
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

  // While this life isn't running, the fields below hold its values. While it is running, they hold the values of the life that it has
  // interrupted.
  std::vector<Kept> statics;  // the newest first
  Engine* engine = nullptr;
  Time::State time;
  internal::TaskFrame* tasks = nullptr;
};

}  // namespace ludo
