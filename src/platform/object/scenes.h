#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/object/scene_object.h"

namespace ludo {

// The loaded scene and the objects kept across loads. A scene is a function that builds its tree; loading one by name first destroys
// the old scene completely, at the start of the next frame, so the code that asked for it still runs to its end.
class Scenes {
 public:
  using Builder = std::function<void(SceneObject& root)>;

  // Makes a scene known under its name; a later one of the same name replaces it.
  static void Register(std::string name, Builder build);
  static std::vector<std::string> Names();
  // Replaces the loaded scene at the start of the next frame. The last request before that counts; an unknown name throws.
  static void Load(std::string name);
  static bool IsLoadRequested();
  // Destroys the loaded scene now. Its objects get no more calls. Its last picture stays on the screen until the next scene is loaded.
  static void End();
  // Name of the loaded scene, empty before the first.
  static const std::string& ActiveName();

  // The top of the loaded scene, and of the objects that survive loads.
  static SceneObject& Root();
  static SceneObject& Kept();

  // The first active component that is a T, in the loaded scene, then among the kept objects; none when there is none.
  template <class T>
  static T* Find() {
    T* found = Root().GetInChildren<T>(false);
    return found ? found : Kept().GetInChildren<T>(false);
  }
  // The first active object of that name.
  static SceneObject* FindActive(std::string_view name);
};

}  // namespace ludo
