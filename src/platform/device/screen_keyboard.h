#pragma once

namespace ludo {

// The on-screen keyboard. It counts as visible while the player edits a text, also on machines that have real keys and show none; its
// height is a separate matter and stays 0 there.
class ScreenKeyboard {
 public:
  static bool IsVisible();
  // Screen pixels that it covers from the lower edge.
  static float Height();

  // The field being edited sets the first. The system's side sets how much of the screen the keyboard takes.
  static void SetVisible(bool visible);
  static void SetHeight(float pixels);
};

}  // namespace ludo
