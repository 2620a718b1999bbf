#pragma once

#include <functional>

#include "platform/base/callback.h"
#include "platform/scene/visual.h"
#include "platform/ui/pointer_targets.h"

namespace ludo {

// What all widgets that can be pressed have in common: a tap counts only if the widget could be used when the press began and still can
// when it ends; while it can't be used it looks dimmed; while it is pressed it shrinks a little and springs back. The look is a matter of
// drawing only: the object's own scale and colours are never touched. A widget that is smaller than a fingertip is also hit by taps beside
// it.
class Selectable : public Visual, public PressTarget {
 public:
  // Called for every new button and toggle, so that the game can add what all of them have, such as a sound.
  static std::function<void(Selectable&)>& Outfit();

  bool IsInteractable() const { return interactable; }
  void SetInteractable(bool on);

  // The widget's scale while it is pressed; 1 for widgets that keep their size.
  float pressedScale = 0.94F;
  // Whether the widget is dimmed while it can't be used. Off for widgets that have pictures of their own for that.
  bool dimsWhenDisabled = true;
  // Raised by a tap while the widget can't be used, so that the screen can say why.
  Event<> onRefused;
  // Whether the widget's action has a sound of its own, so that the tap itself needs none.
  bool soundsByItself = false;

  void OnPress(const PointerEvent& event) override;
  void OnRelease(const PointerEvent& event) override;
  void OnClick(const PointerEvent& event) override;
  void OnEnable() override;
  void OnDisable() override;
  void BeginDraw(DrawContext& context) override;

 protected:
  friend class Interface;

  // Called for each tap while the widget can be used.
  virtual void Tapped(const PointerEvent& /*event*/) {}
  // Called when this widget becomes the selected one, and when it no longer is.
  virtual void OnSelect() {}
  virtual void OnDeselect() {}

 private:
  float DrawnScale() const;
  void SetPressed(bool on);

  bool interactable = true, pressed = false, pressCounts = false;
  double pressChangedAt = -10, shownAt = 0;
  float scaleAtChange = 1;
};

}  // namespace ludo
