#pragma once

#include "data/records/data.h"

namespace ludo {

class GameLogic;

// Base of the rules that a match is made of.
struct Rule : Data {
  LUDO_RECORD(Rule)
  // The logic of the running match; null outside a match scene.
  static ludo::GameLogic* GameLogic();
};

}  // namespace ludo
