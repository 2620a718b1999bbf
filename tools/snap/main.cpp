// snap SCREEN FILE.png [WIDTH HEIGHT]: plays the game to a named screen, without a display, and saves what it looks like.

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <string_view>

#include "snap.h"

namespace ludo {

Snap::Snap(std::string name, std::string about, std::function<void(GameStage&)> play)
    : name(std::move(name)), about(std::move(about)), play(std::move(play)) {
  All().push_back(this);
}

std::vector<const Snap*>& Snap::All() {
  static std::vector<const Snap*> all;
  return all;
}

namespace {

int List() {
  std::vector<const Snap*> all = Snap::All();
  std::ranges::sort(all, {}, &Snap::name);
  for (const Snap* snap : all) std::printf("%-24s %s\n", snap->name.c_str(), snap->about.c_str());
  return 0;
}

int Run(int count, char** arguments) {
  if (count == 2 && std::string_view(arguments[1]) == "--list") return List();
  if (count != 3 && count != 5) {
    std::fprintf(stderr, "usage: snap SCREEN FILE.png [WIDTH HEIGHT]\n       snap --list\n");
    return 2;
  }
  Vec2 screen{1080, 1920};
  if (count == 5) screen = {static_cast<float>(std::atoi(arguments[3])), static_cast<float>(std::atoi(arguments[4]))};
  for (const Snap* snap : Snap::All()) {
    if (snap->name != arguments[1]) continue;
    GameStage player(screen);
    snap->play(player);
    player.SavePicture(arguments[2]);
    return testing::Test::HasFailure() ? 1 : 0;
  }
  std::fprintf(stderr, "There is no screen \"%s\"; snap --list names them.\n", arguments[1]);
  return 2;
}

}  // namespace
}  // namespace ludo

int main(int count, char** arguments) { return ludo::Run(count, arguments); }
