#pragma once

#include <optional>
#include <string>

namespace ludo {

// What the player asked for on the command line.
struct StartOptions {
  std::string gameMode;             // by its name on screen; empty for the default
  std::optional<int> playersCount;  // 2 or 4
};

// Readies one life of the game, with a window or without: the texts, the managers that nothing else would make in time, the scenes, and
// the first of them. The engine must exist, and with it everything the game reads: the data folder and the packaged files.
void StartApp(StartOptions options = {});

}  // namespace ludo
