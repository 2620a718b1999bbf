#pragma once

#include "platform/scene/visual.h"

namespace ludo {

// Something that an interface object shows in its rectangle. A tap on it goes to the nearest widget on its object or above. If there is
// none, the tap does nothing, and doesn't reach what lies behind either.
class Graphic : public Visual {
 public:
  // Tint and opacity. To change only the tint: `graphic.color = other.WithAlpha(graphic.color.a)`.
  Color color;
  bool takesTaps = true;

  void SearchTap(TapSearch& search) override;
};

}  // namespace ludo
