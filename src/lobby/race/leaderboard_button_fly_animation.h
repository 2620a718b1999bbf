#pragma once

#include "platform/base/callback.h"
#include "platform/object/component.h"
#include "platform/ui/image.h"

namespace ludo {

// Brings the race into the lobby: its picture flies to the place of the race button, whose background then springs up behind it.
class LeaderboardButtonFlyAnimation : public Component {
 public:
  // The picture starts in the middle of `parent` and lands on `buttonPicture`.
  static LeaderboardButtonFlyAnimation& Build(SceneObject& parent, SceneObject& buttonPicture);

  SceneObject* LeaderboardFlyAnimation() const { return leaderboardFlyAnimation.Get(); }
  void SetPicture(SpritePtr sprite) { picture->SetSprite(std::move(sprite)); }
  // A new flight replaces the one before, whose `vfxDone` is then never called.
  void PlayLeaderboardButtonFlyAnimation(Callback<void()> vfxDone);

 private:
  Ref<SceneObject> leaderboardFlyAnimation;  // the flying picture; it stays visible where it lands
  Ref<SceneObject> buttonBg;
  Ref<Image> picture;
  Ref<SceneObject> start, target;
  float curveX = 1, curveY = 1;                 // how far the way bends to the left and upwards, in world units
  float durationFly = 1, durationScale = 0.4F;  // seconds
  float scaleBig = 1.2F, normal = 1;
};

}  // namespace ludo
