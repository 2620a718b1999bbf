#pragma once

#include <vector>

#include "platform/ui/graphic.h"

namespace ludo {

// Gives several pictures and texts one opacity, which clips animate as `value.alpha`. Their colours stay as they are.
class AlphaController : public Component {
 public:
  std::vector<Ref<Graphic>> graphics;

  void OnCreate() override;
};

}  // namespace ludo
