/*
 * Drives the start button's animator through triggers. A change of state fires the active or
 * passive trigger and restarts or stops a loop that fires the accent trigger after each delay.
 * That loop runs on the shared coroutine runner rather than on this component, so OnDisable has to
 * stop it.
 */
#include "core/ui/start_button_effects.h"

#include "core/singletons/coroutine_runner.h"
#include "core/theme/theme.h"

namespace ludo {

StartButtonEffects& StartButtonEffects::AddTo(SceneObject& button) {
  Animator& animator = theme::Animate(button, "buttons/start");
  return button.Add<StartButtonEffects>([&](StartButtonEffects& effects) { effects.animator = animator; });
}

void StartButtonEffects::OnStart() {
  if (playReactAnimationOnStart) PlayStartButtonReactAnimation(true, true);
}

void StartButtonEffects::PlayStartButtonReactAnimation(bool isInteractable, bool firstShow) {
  const bool wasInteractable = interactable;
  interactable = isInteractable;
  if (accentEffect) accentEffect->SetActive(interactable);
  PlayStartButtonAccentAnimation(interactable);
  // The first show fires no trigger. Later, a usable button fires "active" even if it was usable
  // before, while "passive" fires just on the change from usable to unusable.
  if (!firstShow && (interactable || wasInteractable))
    animator->SetTrigger(interactable ? activeAnimatorParameterName : passiveAnimatorParameterName);
}

void StartButtonEffects::PlayStartButtonAccentAnimation(bool mustPlay) {
  // Stopping first keeps two loops from running side by side and restarts the delay.
  StopAccentRoutine();
  if (mustPlay) accentRoutine = SceneCoroutineRunner::Instance()->StartRoutine(Beckon());
}

void StartButtonEffects::StopAccentRoutine() {
  if (auto* runner = SceneCoroutineRunner::InstanceIfAny()) runner->StopRoutine(accentRoutine);
}

Routine StartButtonEffects::Beckon() {
  while (!IsDestroyed()) {
    co_yield Seconds(accentAnimationDelay);
    // Checked after the wait, since the animator may have gone meanwhile.
    if (animator) animator->SetTrigger(accentAnimatorParameterName);
  }
}

Routine StartButtonEffects::PlayStartButtonTapAnimation() {
  animator->SetTrigger(tapAnimatorParameterName);
  co_yield Seconds(tapAnimationDuration);
}

}  // namespace ludo
