#pragma once

namespace ludo {

// The on-screen keyboard. It counts as visible while the player edits a text, also on machines with real keys. There its height stays 0.
class ScreenKeyboard {
 public:
  static bool IsVisible();
  // Screen pixels that it covers from the lower edge.
  static float Height();

  // The field that the player edits calls `SetVisible`, and the code that knows the system's keyboard calls `SetHeight`.
  static void SetVisible(bool visible);
  static void SetHeight(float pixels);
};

}  // namespace ludo
