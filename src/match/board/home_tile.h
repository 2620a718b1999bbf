#pragma once

#include "match/board/board_tile.h"

namespace ludo {

// The end of a seat's way: the triangle at the centre that points at its own arm. The seat's tokens gather along its base.
class HomeTile : public BoardPathTile {
 public:
  static constexpr float TokensOffsetFromBoard = 0.37F;  // from the home's middle towards its arm, in world units

  Ref<SpriteRenderer> tileSprite;

  Vec2 ComponentSizeCoef() const override { return {3, 1.5F}; }
  void InitView() override;
  void UpdateTileTokens(TokenPace pace) override;

 private:
  bool isTutorialTarget = false;
};

}  // namespace ludo
