#pragma once

#include "data/records/rooms.h"
#include "match/board/token_holder.h"
#include "platform/scene/sprite_renderer.h"

namespace ludo {

// A place in a yard where a token waits for its six.
class TokenSlot : public TokenHolder {
 public:
  Ref<SpriteRenderer> colorBackground;

  Vec2 ComponentSizeCoef() const override { return {0.6F, 0.6F}; }
  bool IsEmpty() const { return Tokens.empty(); }
  void InitView() override;
  void InitViewSprite() override;
};

// A seat's yard in the corner of the board: the slots with the tokens that wait there, the seat's colour, the ornament of the city, and the
// glow that says whose turn it is.
class Yard : public BoardComponent {
 public:
  static constexpr float ActiveYardGlowOffDelay = 2, DecorationUnits = 400;
  static constexpr float FirstTokenPositionAngle = 45, TokenPositionOffsetCoef = 1.5F, TokenBackgroundSizeCoef = 0.67F;

  BoardPartPositionType yardPosition{};  // the corner of the board in which it lies
  Ref<SpriteRenderer> colorBackground, decorationImage, tokenBackground;
  Ref<SceneObject> slotsParent;  // its scale decides how much of the yard the slots fill
  float componentBorderOffset = 0.06F;

  Vec2 ComponentSizeCoef() const override;
  // Makes the slots that it lacks and fits everything to the size of the yard.
  void Generate(const BoardSettingsPtr& ludoBoardSettings) override;
  void InitView() override;
  // Lays a picture into the corner that points at the middle of the board. One of `DecorationUnits` a side covers the whole yard.
  void SetYardDecoration(const SpritePtr& decoImage);

  // Begins to glow, because its seat has the turn.
  void AnimateYard();
  // The turn is over; the glow fades.
  void StopYardAnimation();
  void ActiveYardGlowOff();

  // In world units.
  Vec2 GetYardSize() const;
  const std::vector<Ref<TokenSlot>>& TokenSlots() const { return tokenSlots; }

  // The seat's tokens as the match begins.
  std::vector<Ref<Token>> StartTokens;

 private:
  void GenerateTokenPositions();

  std::vector<Ref<TokenSlot>> tokenSlots;
  Ref<SceneObject> glow;  // made when first shown
};

}  // namespace ludo
