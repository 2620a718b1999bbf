#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "platform/object/scene_object.h"

namespace ludo {

// Something on the screen that may take a finger.
struct Target {
  SceneObject* object;
  std::string name;  // "ShopView/Close": the view, dialog or popup that it belongs to, its parent and itself
  bool isDraggable = false;

  // Where a finger lands on it; none when it is covered or outside the screen.
  std::optional<Vec2> Reach() const;
};

// What the running device shows at this moment. Its targets are good until the next frame.
struct Sight {
  Sight();

  std::vector<Target> targets;
  std::map<std::string, bool> screens;  // all views, dialogs and popups of the scene, and whether they are open
  // Scene, open screens and the tutorial's step.
  std::string place;

 private:
  void Walk(SceneObject& object, const std::string* screen);
};

}  // namespace ludo
