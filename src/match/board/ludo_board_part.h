#pragma once

#include <vector>

#include "match/board/board_tile.h"
#include "match/board/home_tile.h"
#include "match/board/token.h"
#include "match/board/yard.h"

namespace ludo {

// The kind of board and match for which the pieces are made.
struct BoardPlan {
  bool boardIsShort = false, isSimpleBoard = false, isTutorialMatch = false;
  int tokensPerPlayer = 4;
  std::shared_ptr<const GameBoardData> gameBoardData;  // the look of the city; can be null
  BoardSettingsPtr settings;
};

// One seat's quarter of the board: its yard, its arm with the track around it, its finish line, its home and its tokens. All quarters are
// the same, turned around the centre of the board.
class LudoBoardPart : public Component {
 public:
  static constexpr float SimpleBoardTokenYardScale = 1.55F, TutorialTokenDefaultScale = 1.15F, TutorialTokenYardScale = 1.3F,
                         TutorialTokenMoveScale = 1.3F, TutorialTokenAnimationScale = 1.2F, ShortBoardYardScaleFactor = 0.67F;

  BoardPartPositionType yardPosition{};  // the corner in which its yard lies

  Ref<ludo::Yard> Yard;
  std::vector<Ref<BoardTile>> startTiles;   // from the seat's start tile inwards
  std::vector<Ref<BoardTile>> middleTiles;  // outwards along the next arm
  Ref<BoardTile> connectionTile;            // the tile at the outer corner of the arm
  Ref<BoardTile> entryTile;                 // the tile between the outer corners, where the seat turns into its finish line
  std::vector<Ref<BoardTile>> finishTiles;
  Ref<HomeTile> Home;
  std::vector<Ref<Token>> tokens;

  std::shared_ptr<const ludo::PlayerColorAssets> PartPlayerColorAssets;
  std::shared_ptr<const ludo::SimpleColorPalette> SimpleColorPalette;
  float AngleRotation = 0;

  // Makes the pieces that this part lacks, and puts all pieces in their places. The tokens stand in the yard, still hidden.
  void Generate(const BoardPlan& plan, float angleRotation);
  // Colours all pieces of this part and sets the kind of each tile. Tiles of `middleTiles` that are marked as safe stay safe.
  void InitPartTiles(std::shared_ptr<const ludo::PlayerColorAssets> partColorAssets);
  void InitPartTiles(std::shared_ptr<const ludo::SimpleColorPalette> colorPalette);

  // Shows the tokens.
  void EnableTokens();
  // Hides the tokens.
  void Deactivate();
  // Removes the tokens for good.
  void RemoveTokens();

  // The seat's colour.
  Color MainColor() const;
  // The pictures and colours with which this part was coloured; null before that.
  std::shared_ptr<const SeatColors> Look() const;

 private:
  Vec2 PlaceOf(Vec2 tiles) const;
  void GenerateTokens(const BoardPlan& plan);
  template <class Look>
  void InitTiles(const std::shared_ptr<const Look>& look, Color mainColor);
};

}  // namespace ludo
