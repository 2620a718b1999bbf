#pragma once

#include "core/theme/theme.h"

namespace ludo {

// The buttons at the lower edge of the screens after a match: one to go on, or the same with an offer to play again above it.
struct EndButtons {
  SceneObject& bar;  // high enough for both buttons of the pair
  Button& single;
  SceneObject& pair;
  Button &goOn, &playAgain;
  Label& price;

  // They stand at the lower edge of `area`. It must be named "ButtonArea", so that the scene keeps it clear of the banner.
  static EndButtons Build(SceneObject& area);
};

}  // namespace ludo
