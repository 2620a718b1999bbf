#pragma once

#include "platform/base/callback.h"
#include "platform/object/component.h"

namespace ludo {

// Brings the race into the lobby: its picture flies to the place of the race button, whose background then springs up behind it. The
// lobby's view builds the objects and adds this beside them.
class LeaderboardButtonFlyAnimation : public Component {
 public:
  Ref<SceneObject> leaderboardFlyAnimation;  // what flies; it stays shown where it lands
  Ref<SceneObject> buttonBg;
  Ref<SceneObject> start, target;
  float curveX = 1, curveY = 1;                 // how far the way bends to the left and upwards, in world units
  float durationFly = 1, durationScale = 0.4F;  // seconds
  float scaleBig = 1.2F, normal = 1;

  SceneObject* LeaderboardFlyAnimation() const { return leaderboardFlyAnimation.Get(); }
  // A new flight drops the one before, which then never calls back.
  void PlayLeaderboardButtonFlyAnimation(Callback<void()> vfxDone);
};

}  // namespace ludo
