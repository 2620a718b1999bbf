#pragma once

#include <memory>
#include <string>

#include "platform/draw/renderer.h"

namespace ludo {

// The program's window and what draws in it. Pointer and key events arrive in the event queue of the window system, which the main loop
// reads; the window only knows its size in pixels and how points of such events map to them.
class Window : public Renderer {
 public:
  // Opens a window of this size, or a smaller one of the same shape if the screen has no room. Without a display, it logs why and returns
  // none.
  static std::unique_ptr<Window> Open(const std::string& title, int width, int height);
  ~Window() override;

  // Draws the frame and shows it. With vertical sync this waits for the screen.
  void Render(DrawList& list, Color background) override;
  // The drawable size in pixels; changes when the player resizes the window.
  int PixelWidth() const;
  int PixelHeight() const;
  // Pictures a second of the display that shows the window; 60 when it doesn't say.
  int RefreshRate() const;
  // Turns the point of a window event (origin upper left) into screen pixels (origin lower left).
  Vec2 ToPixels(float eventX, float eventY) const;

 private:
  struct State;
  explicit Window(std::unique_ptr<State> state);
  std::unique_ptr<State> state;
};

}  // namespace ludo
