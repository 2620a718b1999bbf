/*
 * Moves a picture along a curve to the lobby's race button and then lets a round background spring
 * up behind it. Build prepares the parts with the flyer hidden, and each play puts the flyer back
 * at the start, shows it and runs one chain of tweens: the flight, the background growing to 1.2
 * and its return to 1. With the default times this takes 1 + 0.4 + 0.4 = 1.8 seconds before
 * `vfxDone` is called.
 */
#include "lobby/race/leaderboard_button_fly_animation.h"

#include "core/theme/theme.h"
#include "platform/animation/tween.h"
#include "platform/object/scene_object.h"

namespace ludo {

LeaderboardButtonFlyAnimation& LeaderboardButtonFlyAnimation::Build(SceneObject& parent, SceneObject& buttonPicture) {
  using namespace theme;
  SceneObject& object = Fill(parent, "RaceFlight");
  return object.Add<LeaderboardButtonFlyAnimation>([&](LeaderboardButtonFlyAnimation& flight) {
    flight.start = Box(object, "Start");
    flight.target = buttonPicture;
    flight.leaderboardFlyAnimation = Box(object, "Flyer");
    flight.buttonBg = Picture(*flight.leaderboardFlyAnimation, "Medallion", "lobby/medallion", {176, 176}).Object();
    flight.buttonBg->SetActive(false);
    flight.picture = Icon(*flight.leaderboardFlyAnimation, "Picture", "ui/trophy", 136);
    flight.leaderboardFlyAnimation->SetActive(false);
  });
}

void LeaderboardButtonFlyAnimation::PlayLeaderboardButtonFlyAnimation(Callback<void()> vfxDone) {
  const Vec2 from = start->Position();
  leaderboardFlyAnimation->SetPosition(from);
  leaderboardFlyAnimation->SetActive(true);
  Tween::KillAll(*this);
  // The middle point is relative to the start: from (0, 0), curves of 1 lead through (-0.5, 1).
  // The target's position is read once, so the flight doesn't follow a button that moves
  // meanwhile.
  CatmullRomPath way({from, from + Vec2{-0.5F * curveX, curveY}, target->Position()});
  Tween(*this)
      .Append(tween::Follow(*leaderboardFlyAnimation, std::move(way), durationFly, Ease::InOutExpo))
      .Call({this, [this] { buttonBg->SetActive(true); }})
      .Append(tween::Scale(*buttonBg, scaleBig, durationScale, Ease::InOutExpo))
      .Append(tween::Scale(*buttonBg, normal, durationScale, Ease::InOutExpo))
      .OnEnd(std::move(vfxDone));
}

}  // namespace ludo
