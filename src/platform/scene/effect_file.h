#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/scene/particles.h"

namespace ludo {

// An effect as its file tells it, `assets/effects/<name>.json`. Read once in each app life.
struct EffectFile {
  // Never empty. A file that is a single system has it under an empty name.
  std::vector<std::pair<std::string, ParticleSettings>> systems;

  static const EffectFile& Get(std::string_view name);
};

}  // namespace ludo
