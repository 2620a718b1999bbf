#pragma once

#include "platform/draw/sprite.h"
#include "platform/scene/visual.h"

namespace ludo {

// Darkens the screen behind a dialog, with a soft fade. When one dialog follows another, the new one takes over the darkness, so that the
// screen doesn't flicker. When a scene ends while the screen is dark, the next scene fades it out. Add this component to the parent of the
// dialog's container, because the parent is still active when the dialog has closed.
class Dusk final : public Visual {
 public:
  Ref<SceneObject> container;
  SpritePtr picture;
  Color color = colors::White;
  float strength = 1;  // how dark the screen is while the container is shown; changes of this value fade, too

  void OnCreate() override;
  void OnDestroy() override;
  void Draw(DrawContext& context) override;

 private:
  static void AdvanceAll();
  void Advance(float seconds);

  float shown = 0;
  bool isNew = true;  // a dialog that is open in its first frame doesn't fade in
};

}  // namespace ludo
