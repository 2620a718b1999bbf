#pragma once

#include "platform/scene/visual.h"

namespace ludo {

// Shows a picture in the world, its pivot on the object's position, 100 picture units to one world unit. Sorted by its own layer and
// order, not by its place in the tree.
class SpriteRenderer : public Visual {
 public:
  SpritePtr sprite;
  PictureLook look;  // colour, blending, form
  SortingLayer layer = SortingLayer::Default;
  int order = 0;
  // Size in world units for sliced and tiled forms; without one the picture has its natural size.
  std::optional<Vec2> drawnSize;

  // The drawn rectangle in the object's own space.
  Rect LocalBounds() const;

  void Draw(DrawContext& context) override;
};

// Makes everything below it sort as one picture among the others.
class SortingGroup : public Visual {
 public:
  SortingLayer layer = SortingLayer::Default;
  int order = 0;

  void BeginDraw(DrawContext& context) override { context.list.BeginGroup(layer, order); }
  void EndDraw(DrawContext& context) override { context.list.EndGroup(); }
};

}  // namespace ludo
