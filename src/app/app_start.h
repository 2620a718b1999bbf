#pragma once

namespace ludo {

// Starts the game, with or without a window: loads the texts, creates the managers that nothing else would create in time, registers the
// scenes and loads the first one. The engine must exist already, as must everything that the game reads: the data folder, the packaged
// files and the network.
void StartApp();

}  // namespace ludo
