#pragma once

#include "platform/draw/sprite.h"
#include "platform/scene/visual.h"

namespace ludo {

// The dark behind a dialog. It comes and goes softly, and the dialog that follows another takes over its dark, so that the screen neither
// blinks nor flashes; what a scene leaves behind lifts in the next one. It belongs to the object that holds the dialog's container, because
// that one is still there when the dialog has closed.
class Dusk final : public Visual {
 public:
  Ref<SceneObject> container;
  SpritePtr picture;
  Color color = colors::White;
  float strength = 1;  // while the container is shown; a change comes softly too

  void OnCreate() override;
  void OnDestroy() override;
  void Draw(DrawContext& context) override;

 private:
  static void AdvanceAll();
  void Advance(float seconds);

  float shown = 0;
  bool isNew = true;  // one that is dark in its first picture doesn't fade in
};

}  // namespace ludo
