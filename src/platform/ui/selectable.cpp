/*
 * Turns presses, releases and clicks into taps or refusals and works out the scale at which the
 * widget is drawn. OnPress notes in pressCounts whether the widget was usable, and OnClick
 * compares that with its present state. The animation has no update step: DrawnScale derives it
 * from the time and scale of the last change.
 */
#include "platform/ui/selectable.h"

#include <cmath>

#include "platform/base/app_static.h"
#include "platform/loop/time.h"
#include "platform/ui/interface.h"
#include "platform/ui/rect_transform.h"

namespace ludo {
namespace {

constexpr double pressSeconds = 0.05, releaseSeconds = 0.3;

// An ease from 0 to 1 that goes a little beyond 1 before its end.
float OutBack(float t) {
  constexpr float overshoot = 2.4F;
  // Halfway, at t = 0.5, this gives 1 + 0.25 * 0.7 = 1.175.
  float back = t - 1;
  return 1 + back * back * ((overshoot + 1) * back + overshoot);
}

}  // namespace

std::function<void(Selectable&)>& Selectable::Outfit() {
  static AppStatic<std::function<void(Selectable&)>> outfit;
  return *outfit;
}

void Selectable::SetInteractable(bool on) {
  if (interactable == on) return;
  interactable = on;
  if (!on && Interface::Selected() == this) Interface::Select(nullptr);
}

void Selectable::OnPress(const PointerEvent&) {
  pressCounts = interactable;
  if (pressCounts) return SetPressed(true);
  // The widget can't be used, but it shrinks a little and springs back at once, so that the player sees that the phone has felt the tap.
  scaleAtChange = (1 + pressedScale) / 2;
  // As `pressed` stays false, DrawnScale plays just the release: with a pressedScale of 0.94 it
  // starts from 0.97.
  pressChangedAt = Time::UnscaledNow();
}

void Selectable::OnRelease(const PointerEvent&) { SetPressed(false); }

void Selectable::OnClick(const PointerEvent& event) {
  if (pressCounts && interactable) return Tapped(event);
  // If the widget became usable or unusable between press and click, the click is neither a tap
  // nor a refusal.
  if (!pressCounts && !interactable) onRefused.RaiseGuarded([this] { return Object().Name(); });
}

void Selectable::OnEnable() { shownAt = Time::UnscaledNow(); }

void Selectable::OnDisable() {
  pressed = pressCounts = false;
  scaleAtChange = 1;
  pressChangedAt = -10;
  if (Interface::Selected() == this) Interface::Select(nullptr);
}

void Selectable::SetPressed(bool on) {
  if (pressed == on) return;
  // Read before `pressed` changes, because DrawnScale depends on it; a quick release then starts
  // from the scale reached so far.
  scaleAtChange = DrawnScale();
  pressed = on;
  pressChangedAt = Time::UnscaledNow();
}

float Selectable::DrawnScale() const {
  double passed = Time::UnscaledNow() - pressChangedAt;
  if (pressed) return Lerp(scaleAtChange, pressedScale, Clamp01(static_cast<float>(passed / pressSeconds)));
  if (passed >= releaseSeconds) return 1;
  return Lerp(scaleAtChange, 1, OutBack(static_cast<float>(passed / releaseSeconds)));
}

void Selectable::BeginDraw(DrawContext& context) {
  if (!interactable && dimsWhenDisabled) {
    context.shade *= 0.75F;
    context.alpha *= 0.7F;
  }
  float scale = DrawnScale();
  if (scale == 1) return;
  Vec2 center = Object().ToWorld(Object().Rect().Local().Center());
  // The offset keeps the centre in place: for a centre at 100 and scale 0.94, 94 + 6 = 100.
  context.view = context.view * Affine{scale, 0, 0, scale, center * (1 - scale)};
}

}  // namespace ludo
