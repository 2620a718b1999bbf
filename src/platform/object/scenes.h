#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/object/scene_object.h"

namespace ludo {

// The loaded scene, and the objects that are kept when another one is loaded. A scene is a function that builds its objects. `Load` waits
// for the start of the next frame, so that the code that called it still runs to its end. Then the old scene is destroyed completely before
// the new one is built.
class Scenes {
 public:
  using Builder = std::function<void(SceneObject& root)>;

  // Makes a scene known under its name. A scene that is registered later under the same name replaces it.
  static void Register(std::string name, Builder build);
  static std::vector<std::string> Names();
  // Replaces the loaded scene at the start of the next frame. When there are several calls before that, the last one counts. Throws when
  // there is no scene of that name.
  static void Load(std::string name);
  static bool IsLoadRequested();
  // Destroys the loaded scene now. Its objects get no more calls. Its last picture stays on the screen until the next scene is loaded.
  static void End();
  // The name of the loaded scene; empty before the first one is loaded.
  static const std::string& ActiveName();

  // `Root` is above all objects of the loaded scene, `Kept` above all objects that stay when another scene is loaded.
  static SceneObject& Root();
  static SceneObject& Kept();

  // The first active component that is a T. Searches the loaded scene, then the kept objects; null when there is none.
  template <class T>
  static T* Find() {
    T* found = Root().GetInChildren<T>(false);
    return found ? found : Kept().GetInChildren<T>(false);
  }
  // The first active object of that name, in the loaded scene or among the kept objects; null when there is none.
  static SceneObject* FindActive(std::string_view name);
};

}  // namespace ludo
