/*
 * Collects the snaps in one list, which each of them joins when it is constructed.
 */
#include "snap.h"

namespace ludo {

Snap::Snap(std::string name, std::string about, std::function<void(GameStage&)> play)
    : name(std::move(name)), about(std::move(about)), play(std::move(play)) {
  // The list keeps a bare pointer, so a snap must be a static object that is never copied or moved
  // away.
  All().push_back(this);
}

std::vector<const Snap*>& Snap::All() {
  // Created on first use, because snaps in other files register before main and in no fixed order
  // between files.
  static std::vector<const Snap*> all;
  return all;
}

}  // namespace ludo
