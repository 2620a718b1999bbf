#include "match/board/board_backdrop.h"

#include "match/board/board_look.h"

namespace ludo {

void BoardBackdrop::Draw(DrawContext& context) {
  if (!picture) return;
  SortingLayer outerLayer = context.list.Layer();
  int outerOrder = context.list.Order();
  context.list.SetSorting(SortingLayer::Background, BoardOrder::Backdrop);
  const Vec2 screen{static_cast<float>(context.list.Width()), static_cast<float>(context.list.Height())};
  const Vec2 size = picture->size * std::max(screen.x / picture->size.x, screen.y / picture->size.y);
  context.list.Picture(Affine(), {(screen.x - size.x) / 2, 0, size.x, size.y}, *picture);
  context.list.SetSorting(outerLayer, outerOrder);
}

}  // namespace ludo
