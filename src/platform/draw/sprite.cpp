/*
 * Builds sprites from a texture and a rectangle in pixels, dividing sizes and borders by
 * `pixelsPerUnit` to get units. `Whole` and the placeholder both go through `Cut`.
 */
#include "platform/draw/sprite.h"

#include <utility>

namespace ludo {

SpritePtr Sprite::Cut(TexturePtr texture, Rect pixels, Vec2 pivot, Edges border, float pixelsPerUnit, std::string name) {
  auto sprite = std::make_shared<Sprite>();
  sprite->name = std::move(name);
  sprite->texture = texture ? std::move(texture) : Texture::Missing();
  sprite->pixels = pixels;
  sprite->size = pixels.Size() / pixelsPerUnit;
  sprite->trim = {0, 0, sprite->size.x, sprite->size.y};
  sprite->pivot = pivot;
  sprite->border = {border.left / pixelsPerUnit, border.right / pixelsPerUnit, border.top / pixelsPerUnit, border.bottom / pixelsPerUnit};
  return sprite;
}

SpritePtr Sprite::Whole(TexturePtr texture, std::string name) {
  if (!texture) return Missing();
  const Rect all{0, 0, texture->Size().x, texture->Size().y};
  return Cut(std::move(texture), all, {0.5F, 0.5F}, {}, 1, std::move(name));
}

const SpritePtr& Sprite::Missing() {
  // 64 pixels at 0.64 pixels per unit make the placeholder 100 units wide and high, which is one
  // world unit.
  static const SpritePtr missing = Cut(Texture::Missing(), {0, 0, 64, 64}, {0.5F, 0.5F}, {}, 0.64F, "missing");
  return missing;
}

}  // namespace ludo
