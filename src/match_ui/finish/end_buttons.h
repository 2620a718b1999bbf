#pragma once

#include "core/theme/theme.h"

namespace ludo {

// The buttons at the lower edge of the screens after a match: one to go on, or a pair to go on or play again.
struct EndButtons {
  Button& single;
  SceneObject& pair;
  Button &goOn, &playAgain;
  Label& price;

  // They stand at the foot of "ButtonArea", which fills `parent` unless the scene makes it smaller.
  static EndButtons Build(SceneObject& parent);
};

}  // namespace ludo
