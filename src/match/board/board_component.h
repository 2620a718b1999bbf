#pragma once

#include <string>

#include "match/board/board_settings.h"
#include "platform/object/scene_object.h"

namespace ludo {

// Which way a quarter of the board lies from its centre.
enum class EDirection { None, Down, Up, Left, Right };

// Base class of all pieces of a board: tiles, yards, slots, homes and tokens. A piece holds the colour of its quarter of the board and the
// settings with which it was made. Each derived class shows them in its own way.
class BoardComponent : public Component {
 public:
  // Hints and the tutorial point this far above the middle of the piece, in heights of the piece.
  float componentPointingPositionCoef = 0.5F;

  Color DistinctiveColor;
  std::string PlayerColorId;  // id of the colour in which the piece's picture is drawn
  SpritePtr PartImage;
  std::shared_ptr<const ludo::PlayerColorAssets> PlayerColorAssets;  // null on the simple board
  std::shared_ptr<const SimpleColorPalette> ColorPalette;            // null on the regular board
  float QuarterRotationAngle = 0;
  BoardSettingsPtr LudoBoardSettings;

  // The size of the piece in tiles.
  virtual Vec2 ComponentSizeCoef() const { return {1, 1}; }
  // Prepares the piece for a board with these measures.
  virtual void Generate(const BoardSettingsPtr& ludoBoardSettings) { LudoBoardSettings = ludoBoardSettings; }

  // Each of these colours the piece and shows it. The colour comes as a plain colour, as a picture, or as the record of a seat's whole
  // look.
  void Init(Color color, float angleRotation);
  void Init(std::string playerColorId, SpritePtr partImage, float angleRotation);
  void Init(std::shared_ptr<const ludo::PlayerColorAssets> playerColorAssets, float angleRotation);
  void Init(std::shared_ptr<const SimpleColorPalette> colorPalette, float angleRotation);

  EDirection Direction() const;
  // The point in the world at which a bubble or a hand points.
  virtual Vec2 GetPositionForPointing() const;

  // `InitView` shows the piece's colour, `InitViewSprite` its picture.
  virtual void InitView() {}
  virtual void InitViewSprite() {}
};

}  // namespace ludo
