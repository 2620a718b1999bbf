#pragma once

#include "engine/state/steps.h"

namespace ludo {

// Steps are played long after the room has changed. Whenever the next die rolls, the board must have caught up: this looks at it then.
class BoardWatch {
 public:
  // To be called after every frame. Fails the test when the board shows something else than the room has.
  void Look();
  int Looks() const { return looks; }

 private:
  std::shared_ptr<AStep> last;
  int frames = 0, looks = 0;
};

}  // namespace ludo
