/*
 * Keeps a value from 0 to 1 and lays out the fill and the handle to match it. Presses and drags go
 * through Follow, which turns the finger's place into a value for SetValue. Changes by finger or
 * code meet in SetValueSilently, which cuts the value and redraws only if it differs.
 */
#include "platform/ui/slider.h"

#include <cmath>

#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"

namespace ludo {

Slider::Slider() {
  SetInteractable(false);
  pressedScale = 1;
  dimsWhenDisabled = false;
}

void Slider::OnCreate() { Show(); }

void Slider::SetValue(float newValue) {
  float old = value;
  SetValueSilently(newValue);
  // Compares the cut values, so setting 1.5 on a full bar raises nothing.
  if (value != old) onValueChanged.RaiseGuarded([this] { return Object().Name(); }, value);
}

void Slider::SetValueSilently(float newValue) {
  float cut = std::isnan(newValue) ? 0 : Clamp01(newValue);
  if (cut == value) return;
  value = cut;
  Show();
}

void Slider::Show() {
  if (fill) {
    auto* image = fill->Get<Image>();
    if (image && image->look.form == PictureForm::Filled) {
      image->look.fillAmount = value;
    } else {
      StretchFill(image);
    }
  }
  if (handle) {
    RectTransform& rect = handle->Rect();
    rect.SetAnchors({value, rect.AnchorMin().y}, {value, rect.AnchorMax().y});
  }
}

void Slider::StretchFill(const Image* image) {
  RectTransform& rect = fill->Rect();
  // Read once, before the offsets below are overwritten; later calls would otherwise take their
  // own result for the margins.
  if (!fillMargins) fillMargins = Vec2{rect.OffsetMin().x, rect.OffsetMax().x};
  // A sliced picture would be squeezed if it were narrower than its borders. So the bar begins with their width and grows from there.
  float least = 0;
  if (image && image->Sprite() && image->look.form == PictureForm::Sliced)
    least = std::min(image->Sprite()->border.Horizontal() * image->look.borderScale, rect.Size().y);
  rect.SetAnchors({0, rect.AnchorMin().y}, {value, rect.AnchorMax().y});
  // With margins 4 and -4 and a least width of 20, the right offset runs from 24 near 0 to -4 at
  // 1.
  float right = Lerp(fillMargins->x + least, fillMargins->y, value);
  rect.SetOffsets({fillMargins->x, rect.OffsetMin().y}, {right, rect.OffsetMax().y});
  // At 0 the bar would still be as wide as `least`, so it is hidden.
  fill->SetActive(value > 0);
}

void Slider::OnPress(const PointerEvent& event) {
  Selectable::OnPress(event);
  Follow(event);
}

bool Slider::HandlesDrag(Vec2 direction) const { return IsInteractable() && std::abs(direction.x) >= std::abs(direction.y); }

void Slider::OnDrag(const PointerEvent& event) { Follow(event); }

void Slider::Follow(const PointerEvent& event) {
  std::optional<Vec2> point = Object().Rect().ScreenToLocal(event.position);
  Rect rect = Object().Rect().Local();
  // A bar from -100 with width 200 touched at 50 gives 0.75; places beyond its ends are cut by
  // SetValue.
  if (point && IsInteractable() && rect.width > 0) SetValue((point->x - rect.x) / rect.width);
}

}  // namespace ludo
