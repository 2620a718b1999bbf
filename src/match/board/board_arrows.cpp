/*
 * Lays two arrows for each part of the board: a straight one where its start tiles meet its middle
 * tiles, and a bent one into its home. The tiles at both ends keep a reference to their arrow, and
 * `ShowWayHome` uses it to find a hidden arrow later.
 */
#include "match/board/board_arrows.h"

#include "engine/rules/match_rules.h"
#include "match/board/board_look.h"
#include "match/board/ludo_board.h"
#include "match/seats/ludo_player.h"

namespace ludo {
namespace {

void LayArrow(ArrowKind kind, LudoBoard& board, BoardTile& from, BoardTile& to, float angle, bool isShown) {
  TokenMoveArrow& arrow = BuildMoveArrow(board.Object(), kind);
  arrow.Init(from, to);
  from.SetArrow(arrow);
  to.SetArrow(arrow);
  arrow.Object().SetPosition(from.Object().Position());
  arrow.Object().SetLocalRotation(angle);
  arrow.Object().SetActive(isShown);
}

}  // namespace

void BoardArrows::Lay(LudoBoard& board, const ArrowsRule& rule) {
  const auto& parts = board.boardParts;
  // When a session starts again on the same board, the arrows are there already.
  if (!rule.WithArrows || parts.empty() || parts.front()->startTiles.back()->TileArrow) return;
  for (size_t i = 0; i < parts.size(); i++) {
    // The parts form a ring. With four parts, the one before part 0 is (0 + 4 - 1) % 4 = 3.
    const LudoBoardPart &part = *parts[i], &previous = *parts[(i + parts.size() - 1) % parts.size()];
    LayArrow(ArrowKind::Straight, board, *part.startTiles.back(), *part.middleTiles.front(), part.AngleRotation + 45, true);
    // The way home branches off at the last tile but one of the previous part. With blockers the
    // homes begin closed, so the arrow is laid hidden.
    LayArrow(ArrowKind::Bent, board, *previous.middleTiles.rbegin()[1], *part.finishTiles.front(), part.AngleRotation + 90,
             !rule.HasBlockers);
  }
}

void BoardArrows::ShowWayHome(const LudoPlayer& player, const ArrowsRule& rule) {
  if (!rule.WithArrows || !rule.HasBlockers || player.PlayerFinishPath.empty()) return;
  if (TokenMoveArrow* arrow = player.PlayerFinishPath.front()->TileArrow.Get()) arrow->Object().SetActive(true);
}

}  // namespace ludo
