/*
 * Keeps the last text set here in memory, and exchanges texts with the system's clipboard while
 * SDL's video part runs.
 */
#include "platform/device/clipboard.h"

#include <SDL.h>

#include "platform/base/app_static.h"

namespace ludo {

static AppStatic<std::string> own;

static bool HasWindowSystem() { return (SDL_WasInit(SDL_INIT_VIDEO) & SDL_INIT_VIDEO) != 0; }

std::string Clipboard::Text() {
  if (!HasWindowSystem()) return *own;
  char* text = SDL_GetClipboardText();
  std::string copy = text ? text : "";
  // SDL hands over its copy, so it must be freed here.
  SDL_free(text);
  return copy;
}

void Clipboard::SetText(std::string_view text) {
  *own = text;
  if (HasWindowSystem()) SDL_SetClipboardText(own->c_str());
}

}  // namespace ludo
