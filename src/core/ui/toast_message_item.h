#pragma once

#include "platform/object/build.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"

namespace ludo {

// One toast: it springs up, stays for a second, fades and removes itself.
class ToastMessageItem : public Component {
 public:
  static constexpr float MoveTweenFactor = 0.2F, ScaleTweenFactor = 0.1F, FadeTweenFactor = 0.8F;  // seconds of rise, settling and fade
  static constexpr float HoldSeconds = 1, ScaleFactor = 1.2F, DistanceFactor = 20;

  Ref<Image> backgroundImage;
  Ref<Label> messageText;

  // The usual toast, hanging from the upper edge of the container.
  static ToastMessageItem& Build(SceneObject& parent);

  void Show(std::string_view message);

 private:
  Routine Animate();
  // Scales the toast and moves it along a straight line. The routine ends when the toast has arrived.
  Routine Grow(Vec2 toScale, Vec2 toPosition, float seconds);
};

}  // namespace ludo
