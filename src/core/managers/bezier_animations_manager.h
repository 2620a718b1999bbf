#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/singletons/mono_singleton.h"
#include "platform/animation/animation_curve.h"

namespace ludo {

// How an object flies from one point to another: a reference curve that is turned and scaled to fit, and the speed along it.
struct BezierAnimationData {
  Vec2 StartPoint, StartControlPoint, EndControlPoint, EndPoint;
  AnimationCurve AnimationSpeed;  // maps the share of the time that has passed to the share of the way
};

struct BezierAnimation {
  std::string id;
  BezierAnimationData bezierAnimationData;
};

// Holds the curves along which tokens fly.
class BezierAnimationsManager : public AManager<BezierAnimationsManager> {
 public:
  static constexpr std::string_view TokenFlyingFromYardID = "token_flying_from_yard", TokenFlyingToYardID = "token_flying_to_yard",
                                    TokenMovingToHomeID = "token_moving_to_home";

  // None for an unknown id.
  const BezierAnimation* GetBezierAnimationById(std::string_view id) const;

  void OnInstanceCreated() override;

 private:
  std::vector<BezierAnimation> bezierAnimations;
};

}  // namespace ludo
