#pragma once

#include "platform/scene/visual.h"

namespace ludo {

// Hides what its object and the objects below show outside its rectangle. Taps out there don't reach them either. With a corner radius the
// edge is round and smooth; half the size gives a circle.
class Mask : public Visual {
 public:
  float cornerRadius = 0;

  void BeginDraw(DrawContext& context) override;
  void EndDraw(DrawContext& context) override;
  void SearchTap(TapSearch& search) override;

 private:
  bool isRound = false;  // whether `BeginDraw` has pushed a round mask
};

}  // namespace ludo
