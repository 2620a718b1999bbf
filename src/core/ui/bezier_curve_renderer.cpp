/*
 * Converts between four markers and a curve. Create reads their positions into a record, Edit
 * moves them back to a record's points, and OnUpdate samples the curve anew in each frame, so the
 * line follows the markers. All four markers must be set.
 */
#include "core/ui/bezier_curve_renderer.h"

#include "platform/animation/flight_path.h"

namespace ludo {

BezierAnimation CreateBezierAnimAsset::Create() const {
  return {id, {startPoint->Position(), startControlPoint->Position(), endControlPoint->Position(), endPoint->Position(), AnimationCurve()}};
}

void BezierCurveRenderer::Edit(const BezierAnimation& animationData) {
  const BezierAnimationData& curve = animationData.bezierAnimationData;
  startPoint->SetPosition(curve.StartPoint);
  startControlPoint->SetPosition(curve.StartControlPoint);
  endControlPoint->SetPosition(curve.EndControlPoint);
  endPoint->SetPosition(curve.EndPoint);
  if (customActionScript) customActionScript->id = animationData.id;
}

void BezierCurveRenderer::OnUpdate() {
  if (!lineRenderer) return;
  const BezierPath path{startPoint->Position(), startControlPoint->Position(), endControlPoint->Position(), endPoint->Position()};
  lineRenderer->points.clear();
  // Both ends are included, so 20 segments give 21 points. The count must be at least 1, because 0
  // would divide 0 by 0.
  for (int i = 0; i <= curveSegmentCount; i++)
    lineRenderer->points.push_back(Object().ToLocal(path.At(static_cast<float>(i) / static_cast<float>(curveSegmentCount))));
}

}  // namespace ludo
