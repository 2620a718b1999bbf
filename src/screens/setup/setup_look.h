#pragma once

#include "core/theme/theme.h"

// Pieces that the set-up screens share.
namespace ludo::setup_look {

// Adds animation clips that play only when they are started.
Animator& Resting(SceneObject& object, std::string_view clips);

// A panel that floats, behind everything else in `parent`.
Image& Panel(SceneObject& parent, std::string_view sprite);

// The golden, glowing card behind the selected item.
SceneObject& ActiveCard(SceneObject& parent);

// Turns an object into a toggle, for one of several things to choose from.
Toggle& Choice(SceneObject& object);

// The frame of all three screens: a picture, a header with the back button and a title, and a column below it whose blocks share the height
// of the screen.
struct Page {
  SceneObject& container;
  Image& background;
  SceneObject& head;
  Button& close;
  Label& title;
  SceneObject& body;

  static Page Build(SceneObject& view, float titleWidth = 700);
};

}  // namespace ludo::setup_look
