#pragma once

namespace ludo {

// The on-screen keyboard. It counts as visible while the player edits a text, also on machines with real keys, where its height stays 0.
class ScreenKeyboard {
 public:
  static bool IsVisible();
  // How many screen pixels the keyboard covers, counted from the lower edge; 0 while it is hidden.
  static float Height();

  // The text field that the player edits calls `SetVisible`. A desktop has no on-screen keyboard, so only tests and tools call `SetHeight`.
  static void SetVisible(bool visible);
  static void SetHeight(float pixels);
};

}  // namespace ludo
