#pragma once

namespace ludo {

// Makes every scene of the game known under its name.
void RegisterScenes();

}  // namespace ludo
