/*
 * Lays two arrows for each board part, a straight one at the turn of the track and a bent one into
 * the home. Init must come before Run, because both flags start as false and Run then lays
 * nothing. With blockers the bent arrows start hidden, and OnCapture reveals them one by one.
 */
#include "engine/rules/arrows_rule.h"

#include "data/records/match_start.h"
#include "engine/seats/ludo_player.h"
#include "match/board/board_look.h"
#include "match/board/ludo_board.h"

namespace ludo {
namespace {

void LayArrow(const Template<TokenMoveArrow>& look, LudoBoard& board, BoardTile& from, BoardTile& to, float angle, bool isShown) {
  TokenMoveArrow& arrow = look.Instantiate(board.Object());
  arrow.Init(from, to);
  // Both ends refer to the arrow: Run looks for it at a start tile, OnCapture at the first tile of
  // the finish path.
  from.SetArrow(arrow);
  to.SetArrow(arrow);
  arrow.Object().SetPosition(from.Object().Position());
  arrow.Object().SetLocalRotation(angle);
  arrow.Object().SetActive(isShown);
}

}  // namespace

ArrowsRule::ArrowsRule()
    : straightArrow([](SceneObject& parent) -> TokenMoveArrow& { return BuildMoveArrow(parent, ArrowKind::Straight); }),
      rotatedArrow([](SceneObject& parent) -> TokenMoveArrow& { return BuildMoveArrow(parent, ArrowKind::Bent); }) {}

void ArrowsRule::Init(const LudoGameLogicSetup& setup) {
  withArrows = setup.withArrows;
  hasBlockers = setup.hasBlockers;
}

void ArrowsRule::Run(LudoBoard& board) {
  const auto& parts = board.boardParts;
  // A session that begins anew on the same board finds them there.
  if (!withArrows || parts.empty() || parts.front()->startTiles.back()->TileArrow) return;
  for (size_t i = 0; i < parts.size(); i++) {
    // The track is a ring, so part 0 follows the last one: with 4 parts, (0 + 4 - 1) % 4 = 3.
    // Adding the size first keeps the unsigned index from wrapping below zero.
    const LudoBoardPart &part = *parts[i], &previous = *parts[(i + parts.size() - 1) % parts.size()];
    LayArrow(straightArrow, board, *part.startTiles.back(), *part.middleTiles.front(), part.AngleRotation + 45, true);
    // The arrow starts on the last but one middle tile of the previous part, so each part needs at
    // least two of them.
    LayArrow(rotatedArrow, board, *previous.middleTiles.rbegin()[1], *part.finishTiles.front(), part.AngleRotation + 90, !hasBlockers);
  }
}

void ArrowsRule::OnCapture(LudoPlayer& player, Token&) {
  if (!withArrows || !hasBlockers || player.PlayerFinishPath.empty()) return;
  if (TokenMoveArrow* arrow = player.PlayerFinishPath.front()->TileArrow.Get()) arrow->Object().SetActive(true);
}

}  // namespace ludo
