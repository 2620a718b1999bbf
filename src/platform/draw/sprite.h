#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "platform/draw/texture.h"

namespace ludo {

// A picture ready to be shown: a rectangle of a texture with its natural size, pivot and slicing borders. Sprites never change, so widgets,
// renderers and records share them freely. Lengths are in picture units. One is a canvas unit (a pixel of the 1080 wide reference screen),
// and 100 make one world unit.
struct Sprite {
  static constexpr float UnitsPerWorldUnit = 100;

  std::string name;        // "group/name", or where a downloaded picture came from
  TexturePtr texture;      // never none
  Rect pixels;             // the part of the texture that is drawn, in its pixels from the lower left corner
  Vec2 size;               // the whole picture in units, including the transparent margins that were trimmed off
  Rect trim;               // where `pixels` lie inside the whole picture, in units
  Vec2 pivot{0.5F, 0.5F};  // the point that stands on an object's position, as a share (0..1) of the size
  Edges border;            // kept unstretched by sliced and tiled forms, in units

  // The size in world units.
  Vec2 WorldSize() const { return size / UnitsPerWorldUnit; }
  // The rectangle around the pivot, in units.
  Rect Bounds() const { return {-pivot.x * size.x, -pivot.y * size.y, size.x, size.y}; }

  // Cuts `pixels` out of a texture; the border is given in pixels too. One pixel becomes one unit, unless `pixelsPerUnit` says otherwise.
  static std::shared_ptr<const Sprite> Cut(TexturePtr texture, Rect pixels, Vec2 pivot = {0.5F, 0.5F}, Edges border = {},
                                           float pixelsPerUnit = 1, std::string name = {});
  // The whole texture.
  static std::shared_ptr<const Sprite> Whole(TexturePtr texture, std::string name = {});
  // The placeholder for a missing picture. Its striking pattern makes the fault easy to notice.
  static const std::shared_ptr<const Sprite>& Missing();
};

using SpritePtr = std::shared_ptr<const Sprite>;

}  // namespace ludo
