#pragma once

#include "platform/scene/visual.h"

namespace ludo {

// Something that an interface object shows in its rectangle. A finger on it reaches the nearest widget on its object or above; without one
// it just hides what lies behind from the finger.
class Graphic : public Visual {
 public:
  // Tint and opacity. To change only the tint: `graphic.color = other.WithAlpha(graphic.color.a)`.
  Color color;
  bool takesTaps = true;

  void SearchTap(TapSearch& search) override;
};

}  // namespace ludo
