#pragma once

#include "platform/animation/animator.h"
#include "platform/object/component.h"

namespace ludo {

// Animates a screen's main button: when it can be pressed or no longer can, after a tap, and every few seconds to draw the player's
// attention to it. It sits beside the button's animator.
class StartButtonEffects : public Component {
 public:
  // Gives a button the effects and their animator.
  static StartButtonEffects& AddTo(SceneObject& button);

  std::string activeAnimatorParameterName = "active", passiveAnimatorParameterName = "passive", accentAnimatorParameterName = "accent",
              tapAnimatorParameterName = "tap";
  float tapAnimationDuration = 0.3F, accentAnimationDelay = 2.5F;  // seconds
  Ref<Animator> animator;
  Ref<SceneObject> accentEffect;  // shown while the button can be pressed; may be none
  bool playReactAnimationOnStart = false;

  void OnStart() override;
  void OnDisable() override { StopAccentRoutine(); }
  void PlayStartButtonReactAnimation(bool isInteractable, bool firstShow);
  // Begins or stops the animation that draws the player's attention every few seconds.
  void PlayStartButtonAccentAnimation(bool mustPlay);
  void StopAccentRoutine();
  // Plays the animation of a tap. The routine ends together with the animation.
  Routine PlayStartButtonTapAnimation();

 private:
  Routine Beckon();

  bool interactable = false;
  RoutineHandle accentRoutine;
};

}  // namespace ludo
