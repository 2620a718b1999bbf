#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/scene/particles.h"

namespace ludo {

// An effect as its file `assets/effects/<name>.json` describes it. The file is read once in each app life.
struct EffectFile {
  // The particle systems of the effect by their names, at least one. A file without "systems" describes a single one, whose name is empty.
  std::vector<std::pair<std::string, ParticleSettings>> systems;

  static const EffectFile& Get(std::string_view name);
};

}  // namespace ludo
