/*
 * Lays out a yard with its token slots, colours them and runs the glow around the yard. Generate
 * sets sizes and positions from the board's settings, and InitView applies the colours of the seat
 * or, without those, of the palette. `yardPosition` must be known before both Generate and
 * SetYardDecoration: one moves the decoration to the inner corner, the other puts the picture's
 * pivot there, and only together do they make it fit.
 */
#include "match/board/yard.h"

#include "data/records/building.h"
#include "match/board/board_look.h"
#include "match/board/token.h"
#include "match/board/yard_glow.h"
#include "services/error_reporting/error_reporting_service.h"

namespace ludo {
namespace {

constexpr Vec2 yardMiddle{0.5F, 0.5F};

// The corner of a yard that points at the middle of the board, in parts of its size.
std::optional<Vec2> InnerCorner(BoardPartPositionType position) {
  // Corners are counted from the bottom left, so a yard at the bottom left has its inner corner at
  // {1, 1}. A value outside these four gives nothing, and the callers then use the middle.
  switch (position) {
    case BoardPartPositionType::BottomLeft:
      return Vec2{1, 1};
    case BoardPartPositionType::TopLeft:
      return Vec2{1, 0};
    case BoardPartPositionType::TopRight:
      return Vec2{0, 0};
    case BoardPartPositionType::BottomRight:
      return Vec2{0, 1};
  }
  return std::nullopt;
}

}  // namespace

void TokenSlot::InitView() {
  if (colorBackground) colorBackground->look.color = DistinctiveColor;
}

void TokenSlot::InitViewSprite() {
  if (colorBackground && PartImage) colorBackground->sprite = PartImage;
}

Vec2 Yard::ComponentSizeCoef() const {
  float size = static_cast<float>(LudoBoardSettings->LegTilesCount());
  return {size, size};
}

Vec2 Yard::GetYardSize() const { return ComponentSizeCoef() * LudoBoardSettings->tileSizeInUnits; }

void Yard::Generate(const BoardSettingsPtr& ludoBoardSettings) {
  BoardComponent::Generate(ludoBoardSettings);
  GenerateTokenPositions();
  // The border is taken off on both sides, hence twice the offset.
  const Vec2 size = GetYardSize(), border = Vec2{2, 2} * componentBorderOffset;
  colorBackground->drawnSize = size - border;
  decorationImage->Object().SetLocalScale((size - border) * Sprite::UnitsPerWorldUnit / DecorationUnits);
  // For a bottom left yard and an inner size of 3, this is (1 - 0.5) * 3 = 1.5 to the right and
  // up.
  decorationImage->Object().SetLocalPosition((InnerCorner(yardPosition).value_or(yardMiddle) - yardMiddle) * (size - border));
  tokenBackground->drawnSize = size * TokenBackgroundSizeCoef;
}

void Yard::GenerateTokenPositions() {
  const int count = LudoBoardSettings->tokenSlotsCountPerPlayer;
  const float angle = FirstTokenPositionAngle + QuarterRotationAngle;
  // Adds only the slots that are still lacking, so generating again doesn't double them. The
  // number of slots so far sets the angle of the next one: with 4 slots they stand 90 degrees
  // apart.
  while (static_cast<int>(tokenSlots.size()) < count) {
    TokenSlot& slot = BuildTokenSlot(*slotsParent);
    float distance = LudoBoardSettings->tileSizeInUnits * TokenPositionOffsetCoef * slot.ComponentSizeCoef().x;
    float turn = angle + 360 * static_cast<float>(tokenSlots.size()) / static_cast<float>(count);
    slot.Object().SetLocalPosition(Affine::From({}, turn, {1, 1}).Apply({distance, 0}));
    tokenSlots.push_back(slot);
  }
  // Covers the slots from an earlier call as well, so that they follow the present settings.
  for (auto& slot : tokenSlots) slot->Generate(LudoBoardSettings);
}

void Yard::InitView() {
  ActiveYardGlowOff();
  // The seat's own colours win over the palette. With neither, the yard keeps the colours it has.
  if (PlayerColorAssets) {
    colorBackground->look.color = DistinctiveColor;
    for (auto& slot : tokenSlots) slot->Init(PlayerColorAssets->id, PlayerColorAssets->coloredTokenSlot, QuarterRotationAngle);
    for (auto& token : StartTokens) token->Init(PlayerColorAssets->id, PlayerColorAssets->coloredToken, QuarterRotationAngle);
  } else if (ColorPalette) {
    colorBackground->look.color = ColorPalette->mainBackgroundColor;
    tokenBackground->look.color = ColorPalette->tokensHolderColor;
    // Use the slot pictures of the regular board, because their marks tell the seats apart.
    const auto look = FindById(LudoBoardSettings->playersColorAssets, ColorPalette->id);
    for (auto& slot : tokenSlots) {
      // If the regular board has no entry with the palette's id, the slot gets only the colour
      // from the next call.
      if (look) slot->Init(look->id, look->coloredTokenSlot, QuarterRotationAngle);
      slot->Init(ColorPalette->tokenSlotColor, QuarterRotationAngle);
    }
    for (auto& token : StartTokens) token->Init(ColorPalette->id, ColorPalette->coloredToken, QuarterRotationAngle);
  }
}

void Yard::SetYardDecoration(const SpritePtr& decoImage) {
  const std::optional<Vec2> corner = InnerCorner(yardPosition);
  if (!corner)
    ErrorReportingService::Notify("Error - No board position type exists for value: " + std::to_string(static_cast<int>(yardPosition)));
  // The picture may be shared, so the pivot is changed in a copy. Changing the original would
  // shift it wherever else it is drawn.
  auto anchored = std::make_shared<Sprite>(*decoImage);
  anchored->pivot = corner.value_or(yardMiddle);
  decorationImage->sprite = std::move(anchored);
}

void Yard::AnimateYard() {
  if (!glow) glow = BuildYardGlow(*this);
  YardGlow& view = *glow->Get<YardGlow>();
  // The colours are set at each start, not just when the glow is built, because InitView may have
  // been called with others since then.
  if (PlayerColorAssets)
    view.SetColors(PlayerColorAssets->rectPerimeterColor, PlayerColorAssets->rectFillColor, PlayerColorAssets->sparklesColor);
  else if (ColorPalette)
    view.SetColors(ColorPalette->rectPerimeterColor, ColorPalette->rectFillColor, ColorPalette->sparklesColor);
  glow->SetActive(true);
  view.Begin();
}

void Yard::StopYardAnimation() {
  // If no glow is on, there is nothing to end and no delayed call is needed.
  if (!glow || !glow->IsActiveSelf()) return;
  YardGlow& view = *glow->Get<YardGlow>();
  view.End();
  // By then the seat may have its next turn, and the yard must go on glowing.
  CallLater(ActiveYardGlowOffDelay, {this, [this] {
                                       if (glow->Get<YardGlow>()->HasEnded()) ActiveYardGlowOff();
                                     }});
}

void Yard::ActiveYardGlowOff() {
  // InitView calls this before the first turn, when no glow has been built yet. The object is kept
  // and AnimateYard uses it again.
  if (glow) glow->SetActive(false);
}

}  // namespace ludo
