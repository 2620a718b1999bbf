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

// How the pieces of the board lie over each other, all of them below the tokens.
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

// Lets an object of the board show a picture, below the tokens; an empty `id` leaves it to be chosen later.
SpriteRenderer& AddBoardPicture(SceneObject& object, std::string_view id, int order, PictureForm form = PictureForm::Simple);

// A random number for things that are only seen, such as the loops of a flight. It doesn't change the random numbers that decide the match.
float ChanceOfLook(float from, float to);

// Builds a board with a quarter for each seat, ready to be generated: the regular one, or the plain one of a player's first matches.
enum class BoardKind { Regular, Simple };
LudoBoard& BuildLudoBoard(SceneObject& parent, BoardKind kind);

// --- the pieces that a board makes for itself ---
BoardTile& BuildPathTile(SceneObject& parent);
HomeTile& BuildHome(SceneObject& parent);
Yard& BuildYard(SceneObject& parent, BoardPartPositionType yardPosition);
TokenSlot& BuildTokenSlot(SceneObject& parent);
Token& BuildToken(SceneObject& parent);

// The lock on the way into a closed home, and the same lock springing open, which removes itself.
SceneObject& BuildEntryLock(SceneObject& tile);
void ShowOpeningLock(SceneObject& tile);
// An arrow that begins at the point where it is put and, before it is turned, leads up.
enum class ArrowKind { Straight, Bent };
TokenMoveArrow& BuildMoveArrow(SceneObject& parent, ArrowKind kind);
// The glow of the yard whose turn it is.
SceneObject& BuildYardGlow(Yard& yard);

}  // namespace ludo
