#pragma once

namespace ludo {

// Readies one life of the game, with a window or without: the texts, the managers that nothing else would make in time, the scenes, and
// the first of them. The engine must exist, and with it everything the game reads: the data folder, the packaged files and the network.
void StartApp();

}  // namespace ludo
