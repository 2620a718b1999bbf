/*
 * Fades whole objects through a canvas group and single graphics through their colour, one step a
 * frame. `SetActiveWithFade` prepares the object and starts `RunFade`, which cleans up at the end.
 * Calls for the same object share one `Fade` component, whose counter lets a newer run replace an
 * older one.
 */
#include <algorithm>

#include "core/singletons/coroutine_runner.h"
#include "platform/loop/time.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/graphic.h"
#include "services/util/util.h"

namespace ludo {
namespace {

// Sits on an object for as long as the object fades.
struct Fade : Component {
  // The number of the newest run. An older run sees the difference after its next frame and stops
  // without cleaning up.
  int latest = 0;
  // Set only if the object had no group of its own, so that a group it came with is kept.
  Ref<CanvasGroup> addedGroup;
};

Routine RunFade(Ref<Fade> fade, Ref<CanvasGroup> group, bool show, float time) {
  const int number = ++fade->latest;
  const float start = show ? 0 : 1, end = 1 - start;
  for (float t = 0; t < 1;) {
    // A time of 0 or less completes the fade in a single step.
    t += time > 0 ? Time::Delta() / time : 1;
    if (group) group->alpha = Lerp(start, end, Clamp01(t));
    co_yield NextFrame();
    // The object may have been destroyed during the frame, so the reference is tested before the
    // number.
    if (!fade || fade->latest != number) co_return;
  }
  if (group) group->alpha = end;
  // Switched off before the added group goes, since without the group the object would be opaque
  // again.
  if (!show) fade->Object().SetActive(false);
  if (fade->addedGroup) fade->addedGroup->DestroyNow();
  fade->DestroyNow();
}

}  // namespace

void Util::SetActiveWithFade(SceneObject& object, bool show, float time) {
  if (show) object.SetActive(true);
  auto& fade = object.GetOrAdd<Fade>();
  auto* group = object.Get<CanvasGroup>();
  if (!group) fade.addedGroup = group = &object.Add<CanvasGroup>();
  if (auto* runner = SceneCoroutineRunner::Instance()) runner->StartRoutine(RunFade(fade, group, show, time));
}

Routine Util::LerpTransparencyCoroutine(Ref<Graphic> graphic, float targetAlpha, float animationSpeed, Callback<void()> onComplete) {
  for (Color color = graphic->color; color.a != targetAlpha;) {
    const float step = Time::Delta() * animationSpeed;
    // The clamp lands exactly on the target once it is within a step, which the loop's comparison
    // needs to end. From 0.2 towards 1 with a step of 0.1, it gives 0.3.
    color.a = std::clamp(targetAlpha, color.a - step, color.a + step);
    graphic->color = color;
    co_yield NextFrame();
  }
  onComplete();
}

}  // namespace ludo
