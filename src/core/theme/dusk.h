#pragma once

#include "platform/draw/sprite.h"
#include "platform/scene/visual.h"

namespace ludo {

// The dark behind a dialog. It comes and goes softly, so that the screen neither blinks where a dialog opens nor flashes where the next one
// follows. It belongs to the object that holds the dialog's container, because that one is still there when the dialog has closed.
class Dusk final : public Visual {
 public:
  Ref<SceneObject> container;
  SpritePtr picture;
  float strength = 1;  // while the container is shown; a change comes softly too

  void Draw(DrawContext& context) override;

 private:
  float shown = 0;
  double drawnAt = -1000;
};

}  // namespace ludo
