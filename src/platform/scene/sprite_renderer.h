#pragma once

#include "platform/scene/visual.h"

namespace ludo {

// Shows a picture in the world, with the picture's pivot on the object's position. 100 picture units are one world unit. What lies in front
// is decided by `layer` and `order`, not by the place in the tree.
class SpriteRenderer : public Visual {
 public:
  SpritePtr sprite;
  PictureLook look;  // colour, blending, form
  SortingLayer layer = SortingLayer::Default;
  int order = 0;
  // The size in world units, for sliced and tiled pictures. Without it the picture has its natural size.
  std::optional<Vec2> drawnSize;

  // The drawn rectangle in the object's own space.
  Rect LocalBounds() const;

  void Draw(DrawContext& context) override;
};

// Sorts everything below its object as if it were one picture. So nothing else is drawn between these pictures.
class SortingGroup : public Visual {
 public:
  SortingLayer layer = SortingLayer::Default;
  int order = 0;

  void BeginDraw(DrawContext& context) override { context.list.BeginGroup(layer, order); }
  void EndDraw(DrawContext& context) override { context.list.EndGroup(); }
};

}  // namespace ludo
