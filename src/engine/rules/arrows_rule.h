#pragma once

#include "engine/rule.h"
#include "platform/object/build.h"

namespace ludo {

class LudoBoard;
class LudoPlayer;
class Token;
class TokenMoveArrow;
struct LudoGameLogicSetup;

// Draws the arrows that show where the track turns and where it leads into the homes. It serves every match of the run.
struct ArrowsRule : Rule {
  Template<TokenMoveArrow> straightArrow, rotatedArrow;

  ArrowsRule();
  void Init(const LudoGameLogicSetup& setup);
  // Lays them on a new board; none when the game mode has no arrows. Those into blocked homes stay hidden.
  void Run(LudoBoard& board);
  // Shows the arrow into the home that a capture opens.
  void OnCapture(LudoPlayer& player, Token& token);

 private:
  bool withArrows = false, hasBlockers = false;
};

}  // namespace ludo
