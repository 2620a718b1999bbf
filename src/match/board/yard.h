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
  // Makes the slots that the yard lacks, and fits all parts to the size of the yard.
  void Generate(const BoardSettingsPtr& ludoBoardSettings) override;
  void InitView() override;
  // Lays a picture into the corner that points at the middle of the board. A picture whose sides are `DecorationUnits` long covers the
  // whole yard.
  void SetYardDecoration(const SpritePtr& decoImage);

  // Lets the yard glow, because its seat has the turn.
  void AnimateYard();
  // Lets the glow fade, because the seat's turn is over.
  void StopYardAnimation();
  void ActiveYardGlowOff();

  // The size of the yard in world units.
  Vec2 GetYardSize() const;
  const std::vector<Ref<TokenSlot>>& TokenSlots() const { return tokenSlots; }

  // The tokens that the seat has at the start of the match.
  std::vector<Ref<Token>> StartTokens;

 private:
  void GenerateTokenPositions();

  std::vector<Ref<TokenSlot>> tokenSlots;
  Ref<SceneObject> glow;  // made when first shown
};

}  // namespace ludo
