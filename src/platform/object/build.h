#pragma once

#include <functional>
#include <utility>

#include "platform/object/scene_object.h"

namespace ludo {

// Delays the creation callbacks of components until a whole piece of a scene is built. So each callback finds all the other components,
// with their authored fields filled. Nested builds wait for the outermost one.
class BuildQueue {
 public:
  BuildQueue() { depth++; }
  BuildQueue(const BuildQueue&) = delete;
  ~BuildQueue() { depth--; }
  static bool IsBuilding() { return depth > 0; }
  static void Add(Component& component);
  // Runs the collected creation callbacks in the order in which their components were added. Logs failures with the component's name. Does
  // nothing while an outer build goes on.
  static void Finish();

 private:
  inline static int depth = 0;
};

// Builds a piece of a scene: calls `build`, then runs the creation callbacks of everything it made.
template <class F>
decltype(auto) Build(F&& build) {
  if constexpr (std::is_void_v<decltype(build())>) {
    {
      BuildQueue queue;
      build();
    }
    BuildQueue::Finish();
  } else {
    decltype(auto) result = [&]() -> decltype(auto) {
      BuildQueue queue;
      return build();
    }();
    BuildQueue::Finish();
    return result;
  }
}

// The plan of an object that is made many times (a list cell, a popup, an effect): a function that builds it below a given parent and
// returns its main component. So a new object never inherits the state of one that was in use.
template <class T>
class Template {
 public:
  Template() = default;
  Template(std::function<T&(SceneObject& parent)> build) : build(std::move(build)) {}

  explicit operator bool() const { return static_cast<bool>(build); }
  // Builds a new object as the last child of `parent`. Its creation callbacks run before this returns, or at the end of an outer build.
  T& Instantiate(SceneObject& parent) const {
    return Build([&]() -> T& { return build(parent); });
  }

 private:
  std::function<T&(SceneObject& parent)> build;
};

}  // namespace ludo
