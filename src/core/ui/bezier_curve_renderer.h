#pragma once

#include <string>

#include "core/managers/bezier_animations_manager.h"
#include "platform/ui/line_renderer.h"

namespace ludo {

// Four objects that mark a curve while it is being designed.
struct BezierMarkers {
  Ref<SceneObject> startPoint, startControlPoint, endControlPoint, endPoint;
};

// An aid for designing flights: makes the record of the curve that its markers show.
class CreateBezierAnimAsset : public Component, public BezierMarkers {
 public:
  std::string id = "RENAME_BezierAnimationData";

  BezierAnimation Create() const;
};

// An aid for designing flights: draws the curve of its markers with the line renderer of its object, as they move.
class BezierCurveRenderer : public Component, public BezierMarkers {
 public:
  Ref<CreateBezierAnimAsset> customActionScript;
  int curveSegmentCount = 20;

  // Moves the markers to the points of a curve, so that the curve can be changed and made again under its id.
  void Edit(const BezierAnimation& animationData);

  void OnCreate() override { lineRenderer = Object().Get<LineRenderer>(); }
  void OnUpdate() override;

 private:
  Ref<LineRenderer> lineRenderer;
};

}  // namespace ludo
