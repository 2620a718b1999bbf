#pragma once

#include <tuple>
#include <vector>

#include "platform/scene/visual.h"

namespace ludo {

// The search for the frontmost interface object under a point. The scene is walked in the order in which it is drawn; every visual says
// what it changes for its object and those below, and graphics whether the point touches them. A widget smaller than a fingertip also wins
// from beside it, over whatever lies behind it, unless the point touches another widget of its kind.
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
  struct Hit {
    SceneObject* object = nullptr;
    SortingLayer layer = SortingLayer::Default;
    int order = 0, place = 0;  // in the walk
    float beside = 0;
    bool IsInFrontOf(const Hit& other) const { return std::tie(layer, order, place) >= std::tie(other.layer, other.order, other.place); }
  };
  Hit found;
  std::vector<Hit> near;  // small widgets beside the point

  // The least that a finger has to hit, in canvas units: 7 mm on a phone.
  static constexpr float FingerSize = 112;

  // The frontmost object that takes taps at a point of the screen; none when there is none.
  static SceneObject* At(Vec2 screenPoint);

 private:
  void Walk(SceneObject& object);
  SceneObject* Choose() const;
  int walked = 0;
};

}  // namespace ludo
