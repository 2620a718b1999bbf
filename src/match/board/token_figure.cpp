/*
 * Turns reports about a token's motion into the pose of its picture. Calls such as Hop, Land or
 * SlideFrom only store a progress or a start time and clear `isAtRest`. BeginDraw then builds a
 * fresh pose from that state: lifts add up and scales multiply, so a landing, a slide and a bounce
 * can overlap. When nothing moves any more it sets `isAtRest`, and later frames skip the work
 * until a call clears the flag.
 */
#include "match/board/token_figure.h"

#include <cmath>

#include "match/board/ludo_board_part.h"
#include "platform/animation/ease.h"
#include "platform/draw/sprite_library.h"
#include "platform/loop/time.h"

namespace ludo {
namespace {

constexpr float hopHeight = 0.42F, bounceHeight = 0.2F;
constexpr float landingSeconds = 0.24F, slideSeconds = 0.18F, bounceSeconds = 0.62F;
constexpr float pi = 3.14159265F;

// A swing that starts at 1 and fades to 0 at `t` = 1.
float Spring(float t) { return (1 - t) * (1 - t) * std::cos(t * 2.2F * pi); }

}  // namespace

float TokenFigure::SecondsSince(int64_t moment) { return static_cast<float>(Time::ScaledMicros() - moment) / 1e6F; }

void TokenFigure::Hop(float tiles) {
  motion = Motion::Hop;
  progress = tiles;
  isAtRest = false;
}

void TokenFigure::Fly(float share, float height, float tumbles) {
  motion = Motion::Flight;
  progress = Clamp01(share);
  flightHeight = height;
  flightTumbles = tumbles;
  isAtRest = false;
}

void TokenFigure::Land() {
  motion = Motion::None;
  landedAt = Time::ScaledMicros();
  isAtRest = false;
}

void TokenFigure::SlideFrom(Vec2 offset) {
  if (offset.Length() < 0.01F) return;
  slide = offset;
  slidAt = Time::ScaledMicros();
  isAtRest = false;
}

void TokenFigure::SetOffered(bool offered) {
  // A repeated call must not reset `offeredAt`, or the bounce and the rings would jump back to
  // their start.
  if (isOffered == offered) return;
  isOffered = offered;
  offeredAt = Time::ScaledMicros();
  isAtRest = false;
}

void TokenFigure::Rest() {
  motion = Motion::None;
  isOffered = false;
  slidAt = landedAt = offeredAt = never;
  // Still false, so that the next BeginDraw writes the neutral pose once before the figure counts
  // as resting.
  isAtRest = false;
}

// The figure rests a moment on each tile, flattened by the landing. In the air it is stretched while it moves fast.
void TokenFigure::AddHop(Pose& pose) const {
  // The first and last 6% of a tile are spent on the ground. At `progress` 2.5 the share is (0.5 -
  // 0.06) / 0.88 = 0.5, the top of the hop; at 2.03 it is clamped to 0.
  float share = Clamp01((progress - std::floor(progress) - 0.06F) / 0.88F);
  pose.lift += hopHeight * 4 * share * (1 - share);
  float speed = std::abs(1 - 2 * share);
  float stretch = share <= 0 || share >= 1 ? -0.14F : 0.1F * speed * speed;
  pose.scale = pose.scale * Vec2{1 - stretch * 0.7F, 1 + stretch};
}

void TokenFigure::AddFlight(Pose& pose) const {
  pose.lift += flightHeight * 4 * progress * (1 - progress);
  pose.turn += 360 * flightTumbles * Evaluate(Ease::InOutQuad, progress);
}

void TokenFigure::AddLanding(Pose& pose) const {
  float age = SecondsSince(landedAt) / landingSeconds;
  if (age < 0 || age >= 1) return;
  float squash = 0.2F * Spring(age);
  pose.scale = pose.scale * Vec2{1 + squash, 1 - squash};
}

void TokenFigure::AddOffer(Pose& pose) const {
  if (!isOffered) return;
  // The first 16% of a bounce presses the figure down on the ground, the rest is the jump. At
  // share 0.58, `air` is 0.5 and the lift reaches 0.2.
  float share = std::fmod(SecondsSince(offeredAt) / bounceSeconds, 1.F);
  float air = Clamp01((share - 0.16F) / 0.84F);
  pose.lift += bounceHeight * 4 * air * (1 - air);
  float squash = share < 0.16F ? 0.09F * std::sin(pi * share / 0.16F) : -0.04F * std::abs(1 - 2 * air);
  pose.scale = pose.scale * Vec2{1 + squash, 1 - squash};
}

void TokenFigure::BeginDraw(DrawContext&) {
  if (isAtRest || !figure) return;
  Pose pose;
  if (motion == Motion::Hop) AddHop(pose);
  if (motion == Motion::Flight) AddFlight(pose);
  AddLanding(pose);
  AddOffer(pose);
  if (float age = SecondsSince(slidAt) / slideSeconds; age < 1) pose.place = slide * (1 - Evaluate(Ease::OutCubic, age));

  // The token's own scale would enlarge the offsets, so they are divided by it: at scale 1.2, a
  // lift of 0.42 is written as 0.35. The minimum prevents a division by zero when the token has
  // shrunk away.
  float own = std::max(0.01F, Object().LocalScale().x);
  figure->SetLocalPosition((pose.place + Vec2{0, pose.lift}) / own);
  figure->SetLocalScale(pose.scale);
  figure->SetLocalRotation(pose.turn);
  if (shadow) {
    shadow->SetLocalPosition(pose.place / own);
    shadow->SetLocalScale(1 / (1 + 0.5F * pose.lift));
  }
  // One second outlasts the landing and the slide, so the last pose written before the rest is the
  // neutral one.
  isAtRest = motion == Motion::None && !isOffered && SecondsSince(landedAt) > 1 && SecondsSince(slidAt) > 1;
}

// Rings in the seat's colour run out from under a token that can be chosen, with a white edge that shows on tiles of the same colour.
void TokenFigure::Draw(DrawContext& context) {
  Token* token = isOffered ? Object().Get<Token>() : nullptr;
  if (!token || !token->tokenBackground) return;
  static const SpritePtr ring = PackagedSprite("board/highlight_round_tint");
  const DrawList::SortingScope sorting(context.list);
  context.list.SetSorting(token->tokenBackground->layer, token->tokenBackground->order);
  Affine toScreen = context.ToScreen(Object());
  float age = SecondsSince(offeredAt);
  // The two rings run half a period apart. Each has faded to 0 at its full size, so its jump back
  // to the start isn't seen.
  for (float delay : {0.F, 0.5F}) {
    float share = std::fmod(age / 1.24F + delay, 1.F);
    float size = (0.45F + 0.5F * share) * ringsScale / Sprite::UnitsPerWorldUnit;
    float alpha = std::min(1.F, 4 * share) * (1 - share * share) * context.alpha;
    context.list.Picture(toScreen * Affine::From({}, 0, {size * 1.12F, size * 0.94F}), *ring, colors::White.WithAlpha(alpha));
    context.list.Picture(toScreen * Affine::From({}, 0, {size, size * 0.84F}), *ring, token->BoardPart->MainColor().WithAlpha(alpha));
  }
}

}  // namespace ludo
