#pragma once

#include "core/theme/theme.h"

namespace ludo {

// The buttons at the lower edge of the screens after a match: one to go on, or the same with an offer to play again above it.
struct EndButtons {
  SceneObject& bar;  // as high as both of a pair
  Button& single;
  SceneObject& pair;
  Button &goOn, &playAgain;
  Label& price;

  // They stand at the foot of `area`, which the scene keeps clear of the banner by its name, "ButtonArea".
  static EndButtons Build(SceneObject& area);
};

}  // namespace ludo
