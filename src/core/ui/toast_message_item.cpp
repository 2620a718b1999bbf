/*
 * Runs a toast's whole life as one routine: Show places it flat, then Animate stretches it past
 * full size while it rises, lets it settle, holds it, fades it and destroys its object.
 */
#include "core/ui/toast_message_item.h"

#include "platform/loop/time.h"
#include "platform/ui/rect_transform.h"

namespace ludo {

void ToastMessageItem::Show(std::string_view message) {
  messageText->SetText(message);
  RectTransform& rect = Object().Rect();
  // Puts the upper edge on the anchor line and the lower one a full height beneath: a height of
  // 132 gives -132 to 0.
  rect.SetOffsets({0, -rect.Size().y}, {0, 0});
  Object().SetLocalScale({1, 0});
  StartRoutine(Animate());
}

Routine ToastMessageItem::Animate() {
  const float backgroundAlpha = backgroundImage->color.a, textAlpha = messageText->color.a;
  // Worked out once, so that the settling step keeps the toast where the rise ended.
  const Vec2 place = Object().LocalPosition() + Vec2{0, DistanceFactor};
  co_yield StartRoutine(Grow({ScaleFactor, ScaleFactor}, place, MoveTweenFactor));
  co_yield StartRoutine(Grow({1, 1}, place, ScaleTweenFactor));
  co_yield Seconds(HoldSeconds);
  const double start = Time::Now();
  for (float t = 0; t < 1;) {
    t = Clamp01(static_cast<float>(Time::Now() - start) / FadeTweenFactor);
    // Scales the starting alpha, so a background of 0.5 is at 0.25 halfway and keeps its
    // proportion to the text.
    backgroundImage->color.a = backgroundAlpha * (1 - t);
    messageText->color.a = textAlpha * (1 - t);
    co_yield EndOfFrame();
  }
  Object().Destroy();
}

Routine ToastMessageItem::Grow(Vec2 toScale, Vec2 toPosition, float seconds) {
  const double start = Time::Now();
  const Vec2 fromScale = Object().LocalScale(), fromPosition = Object().LocalPosition();
  for (float t = 0; t < 1;) {
    // Clamping makes the last step land exactly on the target, however late the frame comes.
    t = Clamp01(static_cast<float>(Time::Now() - start) / seconds);
    Object().SetLocalScale(Lerp(fromScale, toScale, t));
    Object().SetLocalPosition(Lerp(fromPosition, toPosition, t));
    co_yield EndOfFrame();
  }
}

}  // namespace ludo
