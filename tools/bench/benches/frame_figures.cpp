/*
 * Times the update and the making of the draw list apart from each other, and reports medians, so
 * that a few slow frames hardly count. Rendering happens on frames 0, 60, 120 and so on, outside
 * both timings; it matters for the memory, which is read last.
 */
#include "frame_figures.h"

#include <vector>

#include "bench.h"
#include "platform/device/device.h"
#include "platform/draw/renderer.h"
#include "platform/scene/visual.h"

namespace ludo {

void PrintFrameFigures(const std::string& scene, int frames, const std::function<void(int frame)>& runFrame) {
  DrawList list;
  ImageRenderer renderer;
  std::vector<double> updates, drawings;
  for (int i = 0; i < frames; i++) {
    updates.push_back(Bench::Milliseconds([&] { runFrame(i); }));
    drawings.push_back(Bench::Milliseconds([&] { DrawScene(list); }));
    if (i % 60 == 0) renderer.Render(list, colors::Black);  // loads the pictures
  }
  Bench::Print(scene + "_update_ms", Bench::Median(updates));
  Bench::Print(scene + "_draw_ms", Bench::Median(drawings));
  Bench::Print(scene + "_memory_mb", static_cast<double>(Device::ProcessMemoryKb()) / 1024);
}

}  // namespace ludo
