#pragma once

#include <tuple>
#include <vector>

#include "platform/scene/visual.h"

namespace ludo {

// Finds the frontmost interface object under a point. It visits the scene in drawing order and calls `SearchTap` of each visual: canvases,
// groups and masks set what applies to the objects below them, and graphics say whether the point touches them. A widget smaller than a
// fingertip is also found from beside it, unless the point touches another widget there.
struct TapSearch {
  Vec2 point;  // world

  // --- what holds for the object being looked at, and for those below it ---
  bool received = false;  // the object lies on a canvas that takes taps
  bool blocked = false;   // a canvas group above takes none
  bool cutOff = false;    // a mask above hides this point
  SortingLayer layer = SortingLayer::Default;
  int order = 0;

  // Whether the point touches the object being looked at.
  bool touched = false;

  // --- the best so far ---
  struct Hit {
    SceneObject* object = nullptr;
    SortingLayer layer = SortingLayer::Default;
    int order = 0, place = 0;  // `place`: position in the search
    float beside = 0;
    bool IsInFrontOf(const Hit& other) const { return std::tie(layer, order, place) >= std::tie(other.layer, other.order, other.place); }
  };
  Hit found;
  std::vector<Hit> near;  // small widgets beside the point

  // A widget that is smaller than this can also be hit from beside it. In canvas units: 7 mm on a phone.
  static constexpr float FingerSize = 112;

  // The frontmost object that takes taps at a point of the screen; none when there is none.
  static SceneObject* At(Vec2 screenPoint);

 private:
  void Walk(SceneObject& object);
  SceneObject* Choose() const;
  int walked = 0;
};

}  // namespace ludo
