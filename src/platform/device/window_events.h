#pragma once

namespace ludo {

class Window;

// Passes on what has happened to the window since the last call: fingers, keys and texts to `Input`, a new size to `Screen`, and going to
// the background, coming back and closing to the engine. Called once before each frame.
void HandleWindowEvents(const Window& window);
// Sleeps until there is something for `HandleWindowEvents`, but no longer than this many seconds.
void WaitForWindowEvent(double longest);

}  // namespace ludo
