#pragma once

#include <functional>
#include <string>

namespace ludo {

// Calls `runFrame` for so many frames of the loaded scene, draws each, and prints SCENE_update_ms and SCENE_draw_ms (medians) and
// SCENE_memory_mb.
void PrintFrameFigures(const std::string& scene, int frames, const std::function<void(int frame)>& runFrame);

}  // namespace ludo
