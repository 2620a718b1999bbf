/*
 * Shows a home's triangle and arranges the tokens that have arrived there. Both depend on
 * Direction(): it selects the coloured picture, and it decides to which side of the middle the
 * tokens move and how their rows run.
 */
#include "match/board/home_tile.h"

#include "match/board/board_surroundings.h"
#include "match/board/token.h"

namespace ludo {
namespace {

// Gives null for a direction other than these four, and the caller then assigns an empty sprite.
SpritePtr PictureFor(EDirection direction, const SeatColors& look) {
  switch (direction) {
    case EDirection::Down:
      return look.coloredHomeDown;
    case EDirection::Up:
      return look.coloredHomeUp;
    case EDirection::Left:
      return look.coloredHomeLeft;
    case EDirection::Right:
      return look.coloredHomeRight;
    default:
      return nullptr;
  }
}

}  // namespace

void HomeTile::InitView() {
  // PlayerColorAssets win over ColorPalette when both are set. With neither, the sprite stays as
  // it is.
  if (PlayerColorAssets) tileSprite->sprite = PictureFor(Direction(), *PlayerColorAssets);
  if (!PlayerColorAssets && ColorPalette) tileSprite->sprite = PictureFor(Direction(), *ColorPalette);
  // The flag lets repeated refreshes register the home only once.
  if (auto& add = BoardSurroundings::Current().addTutorialTarget; add && !isTutorialTarget) {
    isTutorialTarget = true;
    add(tileSprite->Object(), "Home_" + std::to_string(Id));
  }
}

void HomeTile::UpdateTileTokens(TokenPace pace) {
  Groups groups = GroupTokens();
  const EDirection direction = Direction();
  const bool isVertical = direction == EDirection::Down || direction == EDirection::Up;
  // Down and Left are the negative directions: a home at (0, 0) that points down gathers its
  // tokens around (0, -0.37), one that points right around (0.37, 0).
  const float offset = direction == EDirection::Down || direction == EDirection::Left ? -TokensOffsetFromBoard : TokensOffsetFromBoard;
  Vec2 middle = Object().Position() + (isVertical ? Vec2{0, offset} : Vec2{offset, 0});
  PlaceTokens(groups, isVertical ? Rows::Stacked : Rows::Abreast, middle, pace);
  // Tokens at home are always as small as on a tile with tokens of three seats, so that the home stays visible.
  for (const Ref<Token>& token : Tokens) token->Effects().ScaleToOverlappingSize(3, pace);
}

}  // namespace ludo
