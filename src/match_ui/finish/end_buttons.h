#pragma once

#include "core/theme/theme.h"

namespace ludo {

// The buttons at the lower edge of the screens after a match: a single Continue button, or a pair with Play again above Continue.
struct EndButtons {
  SceneObject& bar;  // high enough for both buttons of the pair
  Button& single;
  SceneObject& pair;
  Button &goOn, &playAgain;
  Label& price;

  // Builds the buttons at the lower edge of `area`. `area` must be named "ButtonArea", so that the scene keeps it clear of the banner.
  static EndButtons Build(SceneObject& area);
};

}  // namespace ludo
