#pragma once

#include "engine/state/steps.h"

namespace ludo {

// The board shows steps long after they have changed the room. Whenever the next die is rolled, it must have caught up. This class checks
// that.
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
