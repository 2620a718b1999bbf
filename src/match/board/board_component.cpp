/*
 * Stores the look and rotation of a piece and then has the derived class show them. Each `Init`
 * fills its fields before it calls the virtual hook, because the override may read them. Only the
 * overload with a picture ends in `InitViewSprite`; the others end in `InitView`.
 */
#include "match/board/board_component.h"

namespace ludo {

void BoardComponent::Init(Color color, float angleRotation) {
  DistinctiveColor = color;
  QuarterRotationAngle = angleRotation;
  InitView();
}

void BoardComponent::Init(std::string playerColorId, SpritePtr partImage, float angleRotation) {
  PlayerColorId = std::move(playerColorId);
  PartImage = std::move(partImage);
  QuarterRotationAngle = angleRotation;
  InitViewSprite();
}

// The main colour is read before the pointer is moved, since a moved `shared_ptr` is null. The
// record itself must not be null.
void BoardComponent::Init(std::shared_ptr<const ludo::PlayerColorAssets> playerColorAssets, float angleRotation) {
  DistinctiveColor = playerColorAssets->mainColor;
  PlayerColorAssets = std::move(playerColorAssets);
  QuarterRotationAngle = angleRotation;
  InitView();
}

void BoardComponent::Init(std::shared_ptr<const SimpleColorPalette> colorPalette, float angleRotation) {
  ColorPalette = std::move(colorPalette);
  QuarterRotationAngle = angleRotation;
  InitView();
}

// Compares exactly, so only quarter turns count: 90 and -270 both give `Right`, while 45 or 360
// gives `None`.
EDirection BoardComponent::Direction() const {
  float angle = QuarterRotationAngle;
  if (angle == 0) return EDirection::Down;
  if (angle == 90 || angle == -270) return EDirection::Right;
  if (angle == 180 || angle == -180) return EDirection::Up;
  if (angle == 270 || angle == -90) return EDirection::Left;
  return EDirection::None;
}

// Needs the settings from `Generate`. With tiles of size 1 and a piece one tile high, the point
// lies 0.5 above its middle.
Vec2 BoardComponent::GetPositionForPointing() const {
  return Object().Position() + Vec2{0, LudoBoardSettings->tileSizeInUnits * ComponentSizeCoef().y * componentPointingPositionCoef};
}

}  // namespace ludo
