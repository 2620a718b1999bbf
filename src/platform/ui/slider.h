#pragma once

#include <optional>

#include "platform/base/callback.h"
#include "platform/ui/selectable.h"

namespace ludo {

class Image;

// A bar that shows a value from 0 to 1. By default it only shows progress; once it is made interactable, the player can drag it.
class Slider : public Selectable, public DragTarget {
 public:
  Slider();

  Event<float> onValueChanged;
  // The part that grows with the value. An image in the filled form is filled, anything else is stretched
  // from its parent's left edge and hidden at 0.
  Ref<SceneObject> fill;
  // The knob that stands at the value.
  Ref<SceneObject> handle;

  float Value() const { return value; }
  // Values outside are cut to 0..1; NaN counts as 0.
  void SetValue(float newValue);
  void SetValueSilently(float newValue);

  void OnCreate() override;
  void OnPress(const PointerEvent& event) override;
  bool HandlesPress() const override { return IsInteractable(); }
  bool HandlesDrag(Vec2 direction) const override;
  void OnDrag(const PointerEvent& event) override;

 private:
  void Follow(const PointerEvent& event);
  void Show();
  void StretchFill(const Image* image);

  float value = 0;
  std::optional<Vec2> fillMargins;  // left and right margin of the full bar, as authored
};

}  // namespace ludo
