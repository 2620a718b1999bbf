#pragma once

namespace ludo {

class Window;

// Hands what happened to the window since the last call to the game: fingers, keys and texts to `Input`, its size to `Screen`, going to
// the background, coming back and closing to the engine. Called once before each frame.
void HandleWindowEvents(const Window& window);
// Sleeps until there is something for `HandleWindowEvents`, but no longer than this many seconds.
void WaitForWindowEvent(double longest);

}  // namespace ludo
