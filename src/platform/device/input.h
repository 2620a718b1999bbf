#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/base/math.h"

namespace ludo {

// Keys that mean something to the game beyond the letters they type. A phone's back key is Escape.
enum class Key { Escape, Enter, Backspace, Delete, Left, Right, Home, End, Tab, SelectAll, Copy, Cut, Paste };

// What the player did with finger and keyboard, read once at the start of each frame. The first finger is the pointer. A press and its
// release never fall into one frame, however fast the tap. The window passes the events in through the `Feed` functions, and so do tests.
class Input {
 public:
  // Screen pixels from the lower left corner.
  static Vec2 PointerPosition();
  static bool IsPointerDown();
  // Whether the pointer was pressed, or released, in this frame.
  static bool WasPointerPressed();
  static bool WasPointerReleased();
  // Steps of the mouse wheel in this frame, up is positive.
  static float Wheel();
  // Keys pressed in this frame, in order, repeats included.
  static const std::vector<Key>& Keys();
  static bool WasPressed(Key key);
  // Letters typed in this frame.
  static const std::string& TypedText();

  static void FeedMove(Vec2 position);
  static void FeedPress(Vec2 position);
  static void FeedRelease(Vec2 position);
  static void FeedWheel(float steps);
  static void FeedKey(Key key);
  static void FeedText(std::string_view text);

  // Hides the taps and keys of this frame from all code that asks later in the frame.
  static void Swallow();
  // Called at the start of a frame, to take over the events that have arrived.
  static void Latch();
};

}  // namespace ludo
