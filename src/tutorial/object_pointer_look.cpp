#include "core/theme/theme.h"
#include "platform/animation/animator.h"
#include "tutorial/object_pointer.h"

namespace ludo {
namespace {

// The picture points to the right. `tip` is the point of the picture that touches the target, as a fraction of its size.
SceneObject& BuildPointer(SceneObject& parent, const char* name, const char* picture, const char* clip, Vec2 size, Vec2 tip) {
  SceneObject& pointer = theme::Box(parent, name, {});
  Image& image = theme::Picture(pointer, "Picture", picture, size);
  image.Object().Rect().SetPivot(tip);
  theme::Animate(image.Object(), clip);
  return pointer;
}

}  // namespace

ObjectPointer& ObjectPointer::Build(SceneObject& canvas) {
  SceneObject& layer = theme::Fill(canvas, "Pointers");
  return layer.Add<ObjectPointer>([&](ObjectPointer& pointers) {
    pointers.pointersParent = layer;
    pointers.pointerArrowTemplate = {[](SceneObject& parent) -> SceneObject& {
      return BuildPointer(parent, "Arrow", "ui/pointer_arrow", "pointers/arrow", {90, 72}, {1.02F, 0.5F});
    }};
    pointers.pointerHandTemplate = {[](SceneObject& parent) -> SceneObject& {
      return BuildPointer(parent, "Hand", "ui/pointer_hand", "pointers/hand", {150, 120}, {0.96F, 0.68F});
    }};
  });
}

}  // namespace ludo
