#pragma once

#include "platform/scene/visual.h"

namespace ludo {

// The search for the frontmost interface object under a point. The scene is walked in the order in which it is drawn; every visual says
// what it changes for its object and those below, and graphics whether the point touches them.
struct TapSearch {
  Vec2 point;  // world

  // --- what holds for the object being looked at, and for those below it ---
  bool received = false;  // it lies on a canvas that takes taps
  bool blocked = false;   // a canvas group above takes none
  bool cutOff = false;    // a mask above hides this point
  SortingLayer layer = SortingLayer::Default;
  int order = 0;

  // Something of the object being looked at can be touched here.
  bool touched = false;

  // --- the best so far ---
  SceneObject* found = nullptr;
  SortingLayer foundLayer = SortingLayer::Default;
  int foundOrder = 0;

  // The frontmost object that takes taps at a point of the screen; none when there is none.
  static SceneObject* At(Vec2 screenPoint);

 private:
  void Walk(SceneObject& object);
};

}  // namespace ludo
