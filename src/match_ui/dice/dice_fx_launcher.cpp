/*
 * Plays the effects of a die when its skeleton animation reports a landing or a six. Two sources
 * meet here: a gameplay event tells in advance whether the roll is a penalty, and the animation's
 * own event tells when to show the burst. The flag isPenalty carries the answer from the first to
 * the second.
 */
#include "match_ui/dice/dice_fx_launcher.h"

#include "core/managers/gameplay_events_manager.h"
#include "platform/object/build.h"
#include "platform/scene/particles.h"

namespace ludo {
namespace {

constexpr float groundOffset = -84;  // height of the ground, counted from the middle of the die

// Starts the effect from its beginning, even if it still runs.
void Show(SceneObject& effect) {
  effect.SetActive(false);
  effect.SetActive(true);
}

}  // namespace

DiceFXLauncher& DiceFXLauncher::Build(Skeleton& diceSkeleton) {
  // The namespace is needed, because plain Build would find this class's own static method.
  return ludo::Build([&]() -> DiceFXLauncher& {
    SceneObject& die = diceSkeleton.Object();
    return die.Add<DiceFXLauncher>([&](DiceFXLauncher& launcher) {
      launcher.diceSkeleton = diceSkeleton;
      launcher.fXDust = BuildEffect(die, "dice/dust");
      launcher.fXDust->SetLocalPosition({0, groundOffset});
      launcher.fXRollingSix = BuildEffect(die, "dice/six");
      launcher.fXRollingThirdSix = BuildEffect(die, "dice/third_six");
    });
  });
}

// This subscription is made once, while the one to gameplay events follows the component being
// enabled and disabled.
void DiceFXLauncher::OnCreate() { diceSkeleton->onEvent.Add({this, &DiceFXLauncher::OnDiceEvent}); }

void DiceFXLauncher::OnEnable() {
  // Clears effects that were still showing when the die was last disabled.
  HideEffects();
  if (auto* events = GameplayEventsManager::Instance()) events->SubscribeToEvent({this, &DiceFXLauncher::OnGameplayEvent});
}

void DiceFXLauncher::OnDisable() {
  if (auto* events = GameplayEventsManager::InstanceIfAny()) events->UnsubscribeFromEvent({this, &DiceFXLauncher::OnGameplayEvent});
}

void DiceFXLauncher::OnGameplayEvent(const AGameplayEvent& gameplayEvent) {
  if (const auto* result = dynamic_cast<const DiceResultGameplayEvent*>(&gameplayEvent)) isPenalty = result->IsPenalty;
}

void DiceFXLauncher::OnDiceEvent(const SkeletonEvent* event) {
  if (event->name == DiceLandingEventName) Show(*fXDust);
  if (event->name == DiceRollingSixEventName) {
    Show(isPenalty ? *fXRollingThirdSix : *fXRollingSix);
    // The penalty counts for one burst. Without this, a later six could burst as a penalty too.
    isPenalty = false;
  }
  CallLater(delayStopFX, {this, &DiceFXLauncher::HideEffects});
}

void DiceFXLauncher::HideEffects() {
  for (auto& effect : {fXDust, fXRollingSix, fXRollingThirdSix}) effect->SetActive(false);
}

}  // namespace ludo
