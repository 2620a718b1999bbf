#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "platform/base/app_static.h"

namespace ludo {

class SceneObject;

// What the board needs from the app around it. The match scene fills it in before the board is generated. Functions that are not set do
// nothing, so a board also works alone.
struct BoardSurroundings {
  static constexpr int AnyClip = -1;

  // Plays one clip of the sound with this id: the clip with this number or, for `AnyClip`, any of them.
  std::function<void(std::string_view id, int clip)> playSound;
  // Whether a tap may reach the board now: no dialog, no popup, no button under the finger.
  std::function<bool()> allowsTouches;
  std::function<void()> shakeCamera;
  // Makes an object known to the tutorial, which can then point at it and lift it out of the dark. Set only while the tutorial runs.
  std::function<void(SceneObject& object, const std::string& key)> addTutorialTarget;

  static BoardSurroundings& Current() { return *current; }
  static void PlaySound(std::string_view id, int clip = AnyClip) {
    if (current->playSound) current->playSound(id, clip);
  }

 private:
  static AppStatic<BoardSurroundings> current;
};

inline AppStatic<BoardSurroundings> BoardSurroundings::current;

}  // namespace ludo
