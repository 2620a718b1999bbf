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

// Something on the screen that may take a finger.
struct Target {
  // The names of what is no widget.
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

// All that the game can open, and which of it a player has seen. Views, dialogs and popups are shown only from the scene that holds them,
// so they are collected from each scene that is entered, and every scene counts itself.
struct ScreenCensus {
  ScreenCensus();
  // Gives the name of a screen that is open although it was left out as one that nothing opens.
  std::optional<std::string> Note(const Sight& sight);

  std::map<std::string, bool> isSeen;
};

}  // namespace ludo
