#pragma once

#include <cstdint>

#include "platform/scene/visual.h"

namespace ludo {

// What a player sees of a token in motion beyond its way over the board: hops from tile to tile, the squash of a landing, tumbling through
// the air, sliding aside for others, and the bounce of a token that can be chosen. All of it is worked out when a frame is drawn, so it
// changes nothing about the match and costs nothing without a screen.
class TokenFigure : public Visual {
 public:
  Ref<SceneObject> figure, shadow;  // the parts it moves, both at the token's own place at rest
  float ringsScale = 1;             // of the rings around a token that can be chosen

  // The token hops over tiles and has passed this many of them.
  void Hop(float tiles);
  // The token flies, and `share` of its way (0..1) is done. It turns over `tumbles` times on the whole way.
  void Fly(float share, float height, float tumbles);
  // The token has arrived.
  void Land();
  // The token has just been put at another place. Its figure slides there, from `offset` away.
  void SlideFrom(Vec2 offset);
  // Whether the player can choose the token now.
  void SetOffered(bool isOffered);
  // Ends everything at once.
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
