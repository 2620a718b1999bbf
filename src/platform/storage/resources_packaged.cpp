/*
 * Locates the `assets` folder beside the program, or in the current folder when SDL can't tell
 * where the program is, and shares one `Resources` for it.
 */
#include <SDL_filesystem.h>
#include <SDL_stdinc.h>

#include "platform/storage/resources.h"

namespace ludo {
namespace {

std::filesystem::path FolderOfProgram() {
  char* base = SDL_GetBasePath();
  std::filesystem::path folder = base ? std::filesystem::path(base) : std::filesystem::current_path();
  SDL_free(base);
  return folder;
}

}  // namespace

Resources& Resources::Packaged() {
  static Resources packaged(FolderOfProgram() / "assets");
  return packaged;
}

}  // namespace ludo
