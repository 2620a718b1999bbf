/*
 * Draws the light around the yard whose seat has the turn, computing all of it from the clock in
 * each `Draw`. `Begin` and `End` only record the moment of the change, from which `Draw` derives
 * how far the glow has faded in or out. It then layers a pulsing ground, two frames, two running
 * lights and rising sparks. `OnEdge` places lights and sparks on a square, and `Noise` scatters
 * the sparks without stored state.
 */
#include "match/board/yard_glow.h"

#include <cmath>

#include "match/board/board_look.h"
#include "platform/draw/sprite_library.h"
#include "platform/loop/time.h"

namespace ludo {
namespace {

constexpr float fadeSeconds = 0.35F, pulseSeconds = 1.3F, lapSeconds = 2.4F;
constexpr float unit = 1 / Sprite::UnitsPerWorldUnit;

// A point on the edge of a square of this half size, `share` of the way around from its lower left corner.
Vec2 OnEdge(float share, float half) {
  // The whole part is dropped, so any number of laps works, also a negative one. A share of 1.3
  // becomes 0.3 and then 1.2, which is one fifth along side 1; -0.05 becomes 0.95 and lies on side
  // 3.
  float way = (share - std::floor(share)) * 4, along = way - std::floor(way);
  switch (static_cast<int>(way)) {
    case 0:
      return {-half, Lerp(-half, half, along)};
    case 1:
      return {Lerp(-half, half, along), half};
    case 2:
      return {half, Lerp(half, -half, along)};
    default:
      return {Lerp(half, -half, along), -half};
  }
}

// A number between 0 and 1, always the same for the same `seed`.
float Noise(int seed) {
  float value = std::sin(static_cast<float>(seed) * 12.9898F) * 43758.547F;
  return value - std::floor(value);
}

}  // namespace

void YardGlow::SetColors(Color perimeter, Color fill, Color sparkles) {
  perimeterColor = perimeter;
  fillColor = fill;
  sparklesColor = sparkles;
}

void YardGlow::Begin() {
  // A repeated call must not move the start time, or the fade would play again.
  if (!hasEnded) return;
  hasEnded = false;
  since = Time::ScaledMicros();
}

void YardGlow::End() {
  if (hasEnded) return;
  hasEnded = true;
  since = Time::ScaledMicros();
}

void YardGlow::Draw(DrawContext& context) {
  const float age = static_cast<float>(Time::ScaledMicros() - since) / 1e6F;
  // The share runs from 0 to 1 after `Begin` and back after `End`: 0.07 seconds give 0.2 in the
  // first case and 0.8 in the second.
  const float shown = hasEnded ? 1 - Clamp01(age / fadeSeconds) : Clamp01(age / fadeSeconds);
  if (shown <= 0) return;
  SpriteLibrary& pictures = SpriteLibrary::Packaged();
  static const SpritePtr frame = pictures.Get("board/glow_frame_tint"), light = pictures.Get("fx/glow_tint"),
                         spark = pictures.Get("fx/spark_small_tint"), ground = pictures.Get("board/yard_tint");
  const DrawList::SortingScope sorting(context.list);
  const Affine toScreen = context.ToScreen(Object());
  // The clock wraps every minute, because a float loses its fine steps as the seconds grow. The
  // lights make exactly 25 laps of 2.4 seconds in that time.
  const float now = static_cast<float>(Time::ScaledMicros() % 60'000'000) / 1e6F, alpha = shown * context.alpha;
  const float pulse = 0.5F - 0.5F * std::cos(now / pulseSeconds * 6.2831853F), half = size.x / 2;

  // The ground of the yard pulses in the seat's colour, under the ornament.
  const Vec2 inner = (size - Vec2{0.2F, 0.2F}) / unit;
  context.list.SetSorting(SortingLayer::Background, BoardOrder::YardLight);
  context.list.Picture(
      toScreen * Affine::From({}, 0, {unit, unit}), {-inner.x / 2, -inner.y / 2, inner.x, inner.y}, *ground,
      {.color = fillColor.WithAlpha(fillColor.a * alpha * (0.04F + 0.2F * pulse)), .blend = Blend::Additive, .form = PictureForm::Sliced});

  context.list.SetSorting(SortingLayer::Background, BoardOrder::Glow);
  // The margin is added on both sides, so 0.16 makes the frame 0.32 wider than the yard.
  auto ring = [&](float width, float margin, Color color) {
    PictureLook look;
    look.form = PictureForm::Sliced;
    look.borderScale = width;
    look.color = color;
    const Vec2 outer = (size + Vec2{margin, margin} * 2) / unit;
    context.list.Picture(toScreen * Affine::From({}, 0, {unit, unit}), {-outer.x / 2, -outer.y / 2, outer.x, outer.y}, *frame, look);
  };
  ring(1.9F, 0.3F + 0.05F * pulse, perimeterColor.WithAlpha(alpha * (0.7F + 0.3F * pulse)));
  ring(1, 0.16F, Lerp(perimeterColor, colors::White, 0.6F + 0.4F * pulse).WithAlpha(alpha));

  // Two lights with tails run along the frame.
  for (int i = 0; i < 40; i++) {
    // The integer division pairs the steps: 0 and 1 are the heads of the two lights, 38 and 39 the
    // ends of their tails, with 0.95.
    const float behind = static_cast<float>(i / 2) / 20;
    const Vec2 place = OnEdge(now / lapSeconds + 0.5F * static_cast<float>(i % 2) - 0.07F * behind, half - 0.04F);
    const float scale = Lerp(0.42F, 0.12F, behind) * unit;
    context.list.Picture(toScreen * Affine::From(place, 0, {scale, scale}), *light, colors::White.WithAlpha(alpha * (1 - behind)));
  }
  constexpr int sparks = 10;
  for (int i = 0; i < sparks; i++) {
    const float life = now / 1.6F + Noise(i), share = life - std::floor(life);
    // A spark gets new random seeds with each life, and no two share one: spark 3 in its life 2
    // has 23.
    const int round = i + sparks * static_cast<int>(life);
    const Vec2 place = OnEdge(Noise(round + 7), half - 0.45F * Noise(round + 3)) + Vec2{0, 0.5F * share};
    // The sine is 0 at both ends of a life, so the jump to a new place happens while the spark has
    // no size.
    const float scale = (0.45F + 0.6F * Noise(round)) * std::sin(share * 3.1415927F) * unit;
    context.list.Picture(toScreen * Affine::From(place, 40 * share, {scale, scale}), *spark,
                         Lerp(sparklesColor, colors::White, 0.5F).WithAlpha(alpha));
  }
}

}  // namespace ludo
