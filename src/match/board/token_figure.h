#pragma once

#include <cstdint>

#include "platform/scene/visual.h"

namespace ludo {

// The motions of a token's figure, apart from the token's way over the board: it hops from tile to tile, is squashed when it lands, tumbles
// through the air, slides aside for other tokens, and bounces while it can be chosen. These motions are computed only when a frame is
// drawn, so they don't influence the match and cost nothing without a screen.
class TokenFigure : public Visual {
 public:
  Ref<SceneObject> figure, shadow;  // the parts that this class moves; at rest, both are at the token's own position
  float ringsScale = 1;             // size of the rings around a token that can be chosen

  // Called in each frame while the token hops over tiles. `tiles` says how many of them it has passed.
  void Hop(float tiles);
  // Called in each frame while the token flies. `share` (0..1) is the part of its way that is done. On the whole way it turns over
  // `tumbles` times.
  void Fly(float share, float height, float tumbles);
  // Called when the token has arrived.
  void Land();
  // Called when the token has just been put at another place. The figure slides there, and begins `offset` away from it.
  void SlideFrom(Vec2 offset);
  // Tells the figure whether the player can choose the token now.
  void SetOffered(bool isOffered);
  // Ends all motions of the figure at once.
  void Rest();

  void BeginDraw(DrawContext& context) override;
  void Draw(DrawContext& context) override;

 private:
  struct Pose {
    Vec2 place, scale{1, 1};
    float lift = 0, turn = 0;
  };
  static constexpr int64_t never = -1'000'000'000;
  static float SecondsSince(int64_t moment);
  void AddHop(Pose& pose) const;
  void AddFlight(Pose& pose) const;
  void AddLanding(Pose& pose) const;
  void AddOffer(Pose& pose) const;

  enum class Motion : uint8_t { None, Hop, Flight } motion = Motion::None;
  float progress = 0, flightHeight = 0, flightTumbles = 0;
  Vec2 slide;
  int64_t slidAt = never, landedAt = never, offeredAt = never;
  bool isOffered = false, isAtRest = true;
};

}  // namespace ludo
