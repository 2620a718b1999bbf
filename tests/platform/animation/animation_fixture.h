/*
 * Points the packaged resources at a temporary folder and drives an engine by a virtual clock, so
 * that tests can write clips, run frames and compare recorded events and log lines. The former
 * root and the log listener are put back in order after the test.
 */
#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "platform/animation/animation_loop.h"
#include "platform/base/log.h"
#include "platform/loop/engine.h"
#include "platform/object/scenes.h"
#include "platform/storage/resources.h"
#include "support/temporary_folder.h"

namespace ludo {

// An app life with animation, frames of 10 ms, and a folder of its own for clips, skeletons and effects.
class AnimationTest : public testing::Test {
 protected:
  void SetUp() override { AnimationLoop::Start(engine); }
  void TearDown() override {
    Log::StopListening(listener);
    Resources::Packaged().SetRoot(packaged);
  }

  void Write(const std::string& path, const std::string& text) {
    std::filesystem::create_directories((folder / path).parent_path());
    std::ofstream(folder / path) << text;
  }
  void Frames(int count) {
    while (count-- > 0) engine.RunFrame();
  }
  // Game time in frames of 10 ms.
  void Pass(double seconds) { Frames(static_cast<int>(seconds * 100 + 0.5)); }
  void Say(std::string what) { trace.push_back(std::move(what)); }
  // Empties the trace, so the next call returns only what was said since this one.
  std::vector<std::string> Heard() { return std::exchange(trace, {}); }

  // Reads the old root, so it must be initialised before isRooted replaces it.
  std::filesystem::path packaged = Resources::Packaged().Root();
  const TemporaryFolder temporary;
  const std::filesystem::path folder = temporary.path;
  int listener = Log::Listen([this](LogLevel, const std::string& line) { log.push_back(line); });
  std::vector<std::string> log, trace;
  std::shared_ptr<VirtualClock> clock = std::make_shared<VirtualClock>(10'000);
  Engine engine{clock};

 private:
  // Stands after folder and packaged because it uses the one and overwrites what the other has
  // saved.
  const bool isRooted = (Resources::Packaged().SetRoot(folder), true);
};

using Words = std::vector<std::string>;

}  // namespace ludo
