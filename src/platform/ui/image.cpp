/*
 * Draws sprites and textures into their object's rectangle, tinted by the context, and skips those
 * that are missing or fully transparent. An image also tells the layout its preferred size, and
 * `SetSprite` reports a change only when that size may differ.
 */
#include "platform/ui/image.h"

#include <algorithm>

#include "platform/ui/rect_transform.h"

namespace ludo {

void Image::SetSprite(SpritePtr newSprite) {
  if (sprite == newSprite) return;
  bool resized = !sprite || !newSprite || sprite->size != newSprite->size;
  sprite = std::move(newSprite);
  if (resized) Layout::Changed(Object());
}

const SpritePtr& Image::Plain() {
  static const SpritePtr plain = Sprite::Whole(Texture::White(), "plain");
  return plain;
}

Rect Image::PictureRect() const {
  Rect rect = Object().Rect().Local();
  if (!preserveAspect || !sprite || sprite->size.x <= 0 || sprite->size.y <= 0) return rect;
  // The smaller ratio fits the whole picture, and the pivot shares out the rest: 100 x 50 in a 200
  // x 200 rectangle becomes 200 x 100, starting 50 above the lower edge at pivot 0.5.
  Vec2 size = sprite->size * std::min(rect.width / sprite->size.x, rect.height / sprite->size.y);
  Vec2 corner = rect.Min() + (rect.Size() - size) * Object().Rect().Pivot();
  return {corner.x, corner.y, size.x, size.y};
}

void Image::Draw(DrawContext& context) {
  PictureLook drawn = look;
  drawn.color = context.Tinted(color);
  if (!sprite || drawn.color.a <= 0) return;
  Affine toScreen = context.ToScreen(Object());
  Rect rect = PictureRect();
  if (cornerRadius > 0) context.list.PushMask(toScreen, rect, cornerRadius);
  context.list.Picture(toScreen, rect, *sprite, drawn);
  if (cornerRadius > 0) context.list.PopMask();
}

LayoutSizes Image::Measure(Axis axis) {
  if (!sprite) return {};
  bool isFramed = look.form == PictureForm::Sliced || look.form == PictureForm::Tiled;
  const Edges& border = sprite->border;
  // Framed pictures ask only for room for their borders, since the middle adapts to any size.
  Vec2 size = isFramed ? Vec2{border.Horizontal(), border.Vertical()} * look.borderScale : sprite->size;
  return {0, Along(size, axis), -1};
}

void RawImage::Draw(DrawContext& context) {
  Color drawn = context.Tinted(color);
  if (!texture || drawn.a <= 0) return;
  context.list.Textured(context.ToScreen(Object()), Object().Rect().Local(), *texture, uv, drawn, blend);
}

}  // namespace ludo
