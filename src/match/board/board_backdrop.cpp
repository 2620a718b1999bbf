/*
 * Draws the background of a match: the city's skyline across the full width, then the stars, then
 * a soft light around the middle of the backdrop's object. Without a picture it draws none of
 * them.
 */
#include "match/board/board_backdrop.h"

#include <cmath>

#include "data/records/rooms.h"
#include "match/board/board_look.h"
#include "platform/draw/sprite_library.h"

namespace ludo {
namespace {

// Draws a few stars in the upper sky. Lower stars are fainter.
void DrawStars(DrawList& list, Vec2 screen) {
  static const SpritePtr dot = PackagedSprite("fx/dot_tint");
  constexpr int count = 36;
  constexpr float golden = 0.618034F, share = 0.34F;  // `share`: the part of the screen's height that has stars
  const float unit = screen.x / 1080;
  for (int i = 0; i < count; i++) {
    // `depth` runs from just above 0 at the top to just below 1. `along` keeps the fraction of a
    // formula, for example 0.988, 0.716 and 0.184 for stars 1 to 3. This looks scattered but is
    // the same in every frame, so the stars don't jump.
    const float depth = (static_cast<float>(i) + 0.5F) / count,
                along = std::fmod(static_cast<float>(i * i) * 0.37F + golden * static_cast<float>(i), 1.F);
    const float size = unit * (i % 5 == 0 ? 9.F : i % 2 == 0 ? 6.F : 4.F);
    const Vec2 place{along * screen.x, screen.y * (1 - share * depth)};
    list.Picture(Affine(), {place.x - size / 2, place.y - size / 2, size, size}, *dot,
                 {.color = Color::Hex(0xFFF6DC).WithAlpha(0.6F * (1 - depth))});
  }
}

}  // namespace

BoardBackdrop& BoardBackdrop::Build(SceneObject& parent) {
  return parent.AddChild("Backdrop").Add<BoardBackdrop>([](BoardBackdrop& backdrop) {
    backdrop.picture = PackagedSprite("skylines/lagos");
  });
}

// The room's name is part of the sprite's name, so the two have to be changed together.
SpritePtr BoardBackdrop::SkylineOf(const RoomData& city) { return SpriteLibrary::Packaged().Find("skylines/" + city.roomName); }

void BoardBackdrop::Draw(DrawContext& context) {
  if (!picture) return;
  const DrawList::SortingScope sorting(context.list);
  context.list.SetSorting(SortingLayer::Background, BoardOrder::Backdrop);

  const Vec2 screen{static_cast<float>(context.list.Width()), static_cast<float>(context.list.Height())};
  const float scale = screen.x / picture->size.x;
  // Measured in units of the picture. On a screen of 1080 x 2160, a picture 540 wide has scale 2
  // and must fill 1080 units: one of 800 is stretched to 1080, while one of 1200 keeps its height
  // and loses the top 120.
  const float height = std::max(picture->size.y, screen.y / scale);  // a low screen doesn't show the upper sky
  context.list.Picture(Affine::From({}, 0, {scale, scale}), {0, 0, picture->size.x, height}, *picture, {.form = PictureForm::Sliced});

  DrawStars(context.list, screen);

  static const SpritePtr glow = PackagedSprite("fx/glow_tint");
  // The object's origin on the screen, so the light follows the object when the view moves.
  const Vec2 middle = context.ToScreen(Object()).Apply({});
  const float reach = lightReach * screen.x;
  context.list.Picture(Affine(), {middle.x - reach, middle.y - reach, 2 * reach, 2 * reach}, *glow,
                       {.color = Color::Hex(0xFFF1D6).WithAlpha(lightStrength), .blend = Blend::Additive});
}

}  // namespace ludo
