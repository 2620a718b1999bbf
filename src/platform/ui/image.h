#pragma once

#include "platform/draw/sprite.h"
#include "platform/ui/graphic.h"
#include "platform/ui/layout.h"

namespace ludo {

// A picture filling its rectangle. Without a sprite it shows nothing but still takes taps.
class Image final : public Graphic, public LayoutItem {
 public:
  // Form, filling, borders, blending. `look.color` is not used: set `color` instead.
  PictureLook look;
  // Fits the picture into the rectangle instead of stretching it.
  bool preserveAspect = false;
  // Radius of the rounded corners, in units. Half the size or more gives a circle, as for avatars.
  float cornerRadius = 0;
  // Counts the downloads requested for this image, so that a picture that arrives late doesn't replace a newer one.
  int pictureRequests = 0;

  const SpritePtr& Sprite() const { return sprite; }
  void SetSprite(SpritePtr newSprite);
  // A white picture that makes the image a plain coloured rectangle.
  static const SpritePtr& Plain();

  // The rectangle that the picture covers, in the object's own space.
  Rect PictureRect() const;

  void Draw(DrawContext& context) override;
  LayoutSizes Measure(Axis axis) override;

 private:
  SpritePtr sprite;
};

// Fills its rectangle with the part `uv` of a texture. `uv` may change every frame. Beyond 0..1, a repeating texture begins again.
class RawImage : public Graphic {
 public:
  TexturePtr texture;
  Rect uv{0, 0, 1, 1};
  Blend blend = Blend::Normal;

  void Draw(DrawContext& context) override;
};

}  // namespace ludo
