#include "platform/scene/visual.h"

#include "platform/base/class_name.h"
#include "platform/base/guard.h"
#include "platform/device/screen.h"
#include "platform/object/scenes.h"
#include "platform/scene/camera.h"

namespace ludo {
namespace {

void DrawObject(SceneObject& object, DrawContext& context) {
  if (!object.IsActive()) return;
  Affine view = context.view;
  float alpha = context.alpha, shade = context.shade;
  auto each = [&](void (Visual::*step)(DrawContext&)) {
    for (Component* one : object.Components())
      if (one->IsVisual() && one->IsActive())
        Guarded([&] { return ClassNameOf(*one); }, [&] { (static_cast<Visual*>(one)->*step)(context); });
  };
  each(&Visual::BeginDraw);
  each(&Visual::Draw);
  for (SceneObject* child : object.Children()) DrawObject(*child, context);
  each(&Visual::EndDraw);
  context.view = view;
  context.alpha = alpha;
  context.shade = shade;
}

}  // namespace

void DrawScene(DrawList& list) {
  Vec2 size = Screen::Size();
  list.Begin(static_cast<int>(size.x), static_cast<int>(size.y));
  DrawContext context{list, Camera::View()};
  DrawObject(Scenes::Root(), context);
  DrawObject(Scenes::Kept(), context);
  list.Finish();
}

}  // namespace ludo
