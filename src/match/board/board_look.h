#pragma once

#include "data/records/rooms.h"
#include "platform/scene/sprite_renderer.h"

namespace ludo {

class BoardTile;
class HomeTile;
class LudoBoard;
class Token;
class TokenMoveArrow;
class TokenSlot;
class Yard;

// The drawing order of the board's pieces, from back to front. All of them lie below the tokens.
namespace BoardOrder {
enum : int {
  Backdrop = -100,
  Frame = -80,
  Yard = -60,
  YardLight,
  YardDecoration,
  YardInner,
  Slot = -50,
  Home = -20,
  Tile = 0,
  Lock = 10,
  Arrow = 15,
  Glow = 20,
  Item = 30,
  ItemGlow,
  ItemIcon,
  ItemSparkles,
  Hint = 40,
  Chest = 50
};
}

// Lets an object of the board show the picture with this id, below the tokens. With an empty `id`, the caller sets the picture later.
SpriteRenderer& AddBoardPicture(SceneObject& object, std::string_view id, int order, PictureForm form = PictureForm::Simple);

// A random number for things that are only seen, such as the loops of a flight. It doesn't change the random numbers that decide the match.
float ChanceOfLook(float from, float to);

// Builds an empty board with a quarter for each seat: the regular one, or the simple one of a player's first matches. `LudoBoard::Init`
// then makes its pieces.
enum class BoardKind { Regular, Simple };
LudoBoard& BuildLudoBoard(SceneObject& parent, BoardKind kind);

// --- the pieces that a board makes for itself ---
BoardTile& BuildPathTile(SceneObject& parent);
HomeTile& BuildHome(SceneObject& parent);
Yard& BuildYard(SceneObject& parent, BoardPartPositionType yardPosition);
TokenSlot& BuildTokenSlot(SceneObject& parent);
Token& BuildToken(SceneObject& parent);

// `BuildEntryLock` puts a lock on the way into a closed home. `ShowOpeningLock` shows a lock that springs open and then removes itself.
SceneObject& BuildEntryLock(SceneObject& tile);
void ShowOpeningLock(SceneObject& tile);
// Builds an arrow. It begins at its own position and, until it is rotated, points up.
enum class ArrowKind { Straight, Bent };
TokenMoveArrow& BuildMoveArrow(SceneObject& parent, ArrowKind kind);
// Builds the glow that a yard shows while its seat has the turn.
SceneObject& BuildYardGlow(Yard& yard);

}  // namespace ludo
