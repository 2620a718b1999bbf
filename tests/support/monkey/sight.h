#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "platform/object/scene_object.h"

namespace ludo {

using Words = std::vector<std::string_view>;
bool HasAny(std::string_view text, const Words& words);

// Something on the screen that may react to a tap.
struct Target {
  // Names for targets that aren't widgets.
  static constexpr const char *Token = "a token", *Hand = "where the hand points";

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
  std::set<std::string> screens;  // the open views, dialogs and popups
  // Scene, open screens and the tutorial's step.
  std::string place;

 private:
  void Walk(SceneObject& object, const std::string* screen);
};

// All screens that the game can open, and which of them a player has seen. A scene contains all views, dialogs and popups that it can show.
// So they are collected when a scene is entered. Each scene also counts as a screen itself.
struct ScreenCensus {
  ScreenCensus();
  // If one of the screens that are listed as never opened is open, returns its name.
  std::optional<std::string> Note(const Sight& sight);

  std::map<std::string, bool> isSeen;
};

}  // namespace ludo
