#pragma once

#include <string>

#include "match/board/board_settings.h"
#include "platform/object/scene_object.h"

namespace ludo {

// Which way a quarter of the board lies from its centre.
enum class EDirection { None, Down, Up, Left, Right };

// Base of all pieces of a board: tiles, yards, slots, homes and tokens. Holds the colour that its board part gives it and the settings it
// was generated with; how it shows them is up to each piece.
class BoardComponent : public Component {
 public:
  // Hints and the tutorial point this far above the piece, in heights of the piece.
  float componentPointingPositionCoef = 0.5F;

  Color DistinctiveColor;
  std::string PlayerColorId;  // of the colour that gave the piece its picture
  SpritePtr PartImage;
  std::shared_ptr<const ludo::PlayerColorAssets> PlayerColorAssets;  // of a piece of the regular board
  std::shared_ptr<const SimpleColorPalette> ColorPalette;            // of a piece of the simple one
  float QuarterRotationAngle = 0;
  BoardSettingsPtr LudoBoardSettings;

  // Its size in tiles.
  virtual Vec2 ComponentSizeCoef() const { return {1, 1}; }
  // Prepares it for a board of these measures.
  virtual void Generate(const BoardSettingsPtr& ludoBoardSettings) { LudoBoardSettings = ludoBoardSettings; }

  // Gives it its colour, as a plain colour, a picture, or all that belongs to the colour, and shows it.
  void Init(Color color, float angleRotation);
  void Init(std::string playerColorId, SpritePtr partImage, float angleRotation);
  void Init(std::shared_ptr<const ludo::PlayerColorAssets> playerColorAssets, float angleRotation);
  void Init(std::shared_ptr<const SimpleColorPalette> colorPalette, float angleRotation);

  EDirection Direction() const;
  // The point in the world at which a bubble or a hand points.
  virtual Vec2 GetPositionForPointing() const;

  // Shows the colour, and the picture.
  virtual void InitView() {}
  virtual void InitViewSprite() {}
};

}  // namespace ludo
