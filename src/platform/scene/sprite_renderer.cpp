#include "platform/scene/sprite_renderer.h"

namespace ludo {

Rect SpriteRenderer::LocalBounds() const {
  if (!sprite) return {};
  Vec2 size = drawnSize.value_or(sprite->WorldSize());
  return {-sprite->pivot.x * size.x, -sprite->pivot.y * size.y, size.x, size.y};
}

void SpriteRenderer::Draw(DrawContext& context) {
  if (!sprite) return;
  const DrawList::SortingScope sorting(context.list);
  context.list.SetSorting(layer, order);
  PictureLook drawn = look;
  drawn.color.a *= context.alpha;
  // Draws in picture units instead of world units, so that the borders of a sliced picture keep their size.
  constexpr float unit = 1 / Sprite::UnitsPerWorldUnit;
  Affine toScreen = context.ToScreen(Object()) * Affine::From({}, 0, {unit, unit});
  Rect bounds = LocalBounds();
  context.list.Picture(toScreen, {bounds.x / unit, bounds.y / unit, bounds.width / unit, bounds.height / unit}, *sprite, drawn);
}

}  // namespace ludo
