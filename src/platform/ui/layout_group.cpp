/*
 * Measures and places the children of rows, columns and grids. Each `Measure` and `Arrange`
 * gathers its children anew through `ArrangedChildren`, and each placement ends in `PlaceChild`,
 * which writes anchors, size and position. A row or column measures itself again while it arranges
 * along its direction, because the totals decide how much each child grows. The horizontal pass
 * must come first: a grid counts its columns from the settled width, both when it measures its
 * height and when it places its cells.
 */
#include "platform/ui/layout_group.h"

#include <algorithm>
#include <cmath>

namespace ludo {

void LayoutGroup::OnEnable() { Layout::Join(*this); }
void LayoutGroup::OnDisable() { Layout::Leave(*this); }

void LayoutGroup::SetPadding(const Edges& value) { Set(padding, value); }
void LayoutGroup::SetChildAlignment(TextAnchor value) { Set(childAlignment, value); }

std::vector<RectTransform*> LayoutGroup::ArrangedChildren() const {
  std::vector<RectTransform*> arranged;
  for (SceneObject* child : Object().Children()) {
    if (!child->IsActiveSelf() || child->IsDying()) continue;
    auto* element = child->Get<LayoutElement>();
    // Only an enabled element can take its child out; while it is disabled, its ignore flag has no
    // effect.
    if (!element || !element->IsEnabled() || !element->IgnoresLayout()) arranged.push_back(&child->Rect());
  }
  return arranged;
}

// Reads the alignment as a cell of a 3 by 3 table, numbered row by row. The value 5 gives 5 % 3 =
// 2, so 1 horizontally, and 5 / 3 = 1, so 0.5 vertically.
float LayoutGroup::AlignmentAlong(Axis axis) const {
  int place = static_cast<int>(childAlignment);
  return static_cast<float>(axis == Axis::Horizontal ? place % 3 : place / 3) / 2;
}

// With a width of 200, paddings of 10 and 30 and 60 required, 100 are free; centred children begin
// at 50 + 10 = 60. If the children need more than there is, `free` is negative and centred
// children stick out evenly on both sides of the padded area.
float LayoutGroup::StartOffset(Axis axis, float required) const {
  bool isRow = axis == Axis::Horizontal;
  float free = Along(Rectangle().Size(), axis) - (isRow ? padding.Horizontal() : padding.Vertical()) - required;
  return free * AlignmentAlong(axis) + (isRow ? padding.left : padding.top);
}

void LayoutGroup::PlaceChild(RectTransform& child, Axis axis, float offset, std::optional<float> size, float scale, bool fromFarEdge) {
  bool isRow = axis == Axis::Horizontal;
  // The child is anchored to the edge from which `offset` is measured.
  float edge = isRow == fromFarEdge ? 1 : 0;
  // The values of the other axis are read and written back unchanged, so the two passes don't
  // disturb each other.
  Vec2 anchor = child.AnchorMin(), delta = child.SizeDelta(), position = child.AnchoredPosition();
  Vec2 otherEnd = child.AnchorMax();
  (isRow ? anchor.x : anchor.y) = (isRow ? otherEnd.x : otherEnd.y) = edge;
  if (size) (isRow ? delta.x : delta.y) = *size;
  // Both anchors now coincide on this axis, so the size delta is the size itself. A child 40 high
  // with a centred pivot, 10 below the upper edge, gets the position -10 - 0.5 * 40 = -30.
  float pivot = Along(child.Pivot(), axis), extent = Along(delta, axis) * scale;
  (isRow ? position.x : position.y) = edge == 0 ? offset + pivot * extent : -offset - (1 - pivot) * extent;
  // These setters return early on equal values, so arranging again with the same result reports no
  // new change.
  child.SetAnchors(anchor, otherEnd);
  child.SetSizeDelta(delta);
  child.SetAnchoredPosition(position);
}

struct LinearLayoutGroup::ChildSizes : LayoutSizes {
  float scale = 1;
};

LinearLayoutGroup::ChildSizes LinearLayoutGroup::SizesOfChild(RectTransform& child, Axis axis) const {
  ChildSizes sizes;
  if (Has(controlled, axis)) {
    // Assigns only the base part, which leaves `scale` at 1.
    static_cast<LayoutSizes&>(sizes) = Layout::SizesOf(child.Object(), axis);
  } else {
    // An uncontrolled child has one size, so it neither shrinks nor grows; only `expanded` can
    // give it a wider slot.
    sizes.min = sizes.preferred = Layout::ExtentOf(child, axis);
  }
  if (Has(expanded, axis)) sizes.flexible = std::max(sizes.flexible, 1.0F);
  // A mirrored child has a negative scale but still takes up room.
  if (Has(scaled, axis)) sizes.scale = std::abs(Along(child.Object().LocalScale(), axis));
  return sizes;
}

// Adds the children up along the group's direction and takes the largest across it. Padding of 10
// in all, spacing 5 and children of 50 and 30 give 10 + 55 + 35 - 5 = 95 along and 60 across.
LayoutSizes LinearLayoutGroup::Measure(Axis axis) {
  float around = axis == Axis::Horizontal ? padding.Horizontal() : padding.Vertical();
  LayoutSizes total{around, around, 0};
  std::vector<RectTransform*> children = ArrangedChildren();
  for (RectTransform* child : children) {
    ChildSizes sizes = SizesOfChild(*child, axis);
    float min = sizes.min * sizes.scale, preferred = sizes.preferred * sizes.scale, flexible = sizes.flexible * sizes.scale;
    if (axis == direction)
      total = {total.min + min + spacing, total.preferred + preferred + spacing, total.flexible + flexible};
    else
      total = {std::max(total.min, min + around), std::max(total.preferred, preferred + around), std::max(total.flexible, flexible)};
  }
  // Each child added a spacing, one more than there are gaps. An empty group added none and keeps
  // just its padding.
  if (axis == direction && !children.empty()) total.min -= spacing, total.preferred -= spacing;
  // `ArrangeAlong` divides by the difference of the two, which must not be negative.
  total.preferred = std::max(total.min, total.preferred);
  return total;
}

void LinearLayoutGroup::Arrange(Axis axis) { axis == direction ? ArrangeAlong(axis) : ArrangeAcross(axis); }

void LinearLayoutGroup::ArrangeAlong(Axis axis) {
  float size = Along(Rectangle().Size(), axis);
  bool isFar = BeginsAtFarEdge(axis);
  LayoutSizes total = Measure(axis);
  float position = axis == Axis::Horizontal ? (isFar ? padding.right : padding.left) : (isFar ? padding.bottom : padding.top);
  float share = 0;
  // Space beyond the preferred sizes either moves the whole line or goes to the flexible children,
  // not both.
  if (float free = size - total.preferred; free > 0) {
    if (total.flexible == 0)
      position += free * AlignmentAlong(axis);
    else
      share = free / total.flexible;
  }
  // Between the minimum and preferred totals all children grow by the same fraction: 80 between 60
  // and 100 gives 0.5. Below the minimum it stays 0, and the children run past the end. Equal
  // totals would divide by zero.
  float growth = total.min == total.preferred ? 0 : Clamp01((size - total.min) / (total.preferred - total.min));
  for (RectTransform* child : ArrangedChildren()) {
    ChildSizes sizes = SizesOfChild(*child, axis);
    float extent = Lerp(sizes.min, sizes.preferred, growth) + sizes.flexible * share;
    PlaceSized(*child, axis, position, extent, sizes);
    position += extent * sizes.scale + spacing;
  }
}

void LinearLayoutGroup::ArrangeAcross(Axis axis) {
  float size = Along(Rectangle().Size(), axis);
  float inner = size - (axis == Axis::Horizontal ? padding.Horizontal() : padding.Vertical());
  for (RectTransform* child : ArrangedChildren()) {
    ChildSizes sizes = SizesOfChild(*child, axis);
    // A flexible child fills the space inside the padding, others get at most that much, but the
    // minimum wins over both: with 180 inside, a minimum of 200 gives 200.
    float extent = std::max(sizes.min, std::min(inner, sizes.flexible > 0 ? size : sizes.preferred));
    PlaceSized(*child, axis, StartOffset(axis, extent * sizes.scale), extent, sizes);
  }
}

// Places a child in a slot of this extent. If the group controls sizes, the child gets this size as well.
void LinearLayoutGroup::PlaceSized(RectTransform& child, Axis axis, float offset, float extent, const ChildSizes& sizes) const {
  if (Has(controlled, axis)) return PlaceChild(child, axis, offset, extent, sizes.scale, BeginsAtFarEdge(axis));
  // The child keeps its size and is aligned within its slot: 40 in a slot of 100, centred, moves
  // by 30.
  offset += (extent - sizes.preferred) * AlignmentAlong(axis);
  PlaceChild(child, axis, offset, {}, sizes.scale, BeginsAtFarEdge(axis));
}

// A fixed column count and a fixed row count exclude each other, so setting one clears the other.
void GridLayoutGroup::SetColumns(int count) {
  Set(columns, count);
  Set(rows, 0);
}

void GridLayoutGroup::SetRows(int count) {
  Set(rows, count);
  Set(columns, 0);
}

// The number of columns that the grid has at this width.
int GridLayoutGroup::ColumnsFor(float width) const {
  if (columns > 0) return columns;
  int count = static_cast<int>(ArrangedChildren().size());
  // Rounds up: 7 children in 3 rows need (7 + 2) / 3 = 3 columns.
  if (rows > 0) return std::max(1, (count + rows - 1) / rows);
  float step = cellSize.x + spacing.x;
  // The last cell needs no gap after it, so one spacing is added to the width: 320 with cells of
  // 100 and gaps of 10 gives 330 / 110 = 3. The small extra keeps rounding errors from losing a
  // column that just fits.
  return step <= 0 ? 1 : std::max(1, static_cast<int>((width - padding.Horizontal() + spacing.x + 0.001F) / step));
}

LayoutSizes GridLayoutGroup::Measure(Axis axis) {
  int count = static_cast<int>(ArrangedChildren().size());
  auto extent = [&](int cells) {
    float gaps = static_cast<float>(std::max(0, cells - 1));
    return axis == Axis::Horizontal ? padding.Horizontal() + static_cast<float>(cells) * cellSize.x + gaps * spacing.x
                                    : padding.Vertical() + static_cast<float>(cells) * cellSize.y + gaps * spacing.y;
  };
  if (axis == Axis::Horizontal) {
    bool isFixed = columns > 0 || rows > 0;
    // Without a fixed count the grid prefers to be about square, so 7 children ask for 3 columns,
    // but it can shrink to one.
    int wanted = isFixed ? ColumnsFor(0) : static_cast<int>(std::ceil(std::sqrt(static_cast<float>(count))));
    return {extent(isFixed ? wanted : std::min(1, count)), extent(wanted), 0};
  }
  int across = ColumnsFor(Rectangle().Size().x);
  float height = extent((count + across - 1) / across);
  return {height, height, 0};
}

void GridLayoutGroup::Arrange(Axis axis) {
  std::vector<RectTransform*> children = ArrangedChildren();
  if (axis == Axis::Horizontal) {
    // The number of columns depends on the final width. So this pass only sets the cells' widths, and the vertical pass places them.
    for (RectTransform* child : children) PlaceChild(*child, axis, 0, cellSize.x);
    return;
  }
  int count = static_cast<int>(children.size());
  int across = ColumnsFor(Rectangle().Size().x);
  int down = std::max(1, (count + across - 1) / across);
  // Columns that stay empty don't count for the alignment: 2 children in a grid 5 across are
  // aligned as a block of 2.
  int usedAcross = std::min(across, std::max(1, count)), usedDown = std::min(down, std::max(1, count));
  Vec2 used{static_cast<float>(usedAcross) * (cellSize.x + spacing.x) - spacing.x,
            static_cast<float>(usedDown) * (cellSize.y + spacing.y) - spacing.y};
  Vec2 start{StartOffset(Axis::Horizontal, used.x), StartOffset(Axis::Vertical, used.y)};
  // Empty cells in the last row. With 7 children, 3 across and 3 down, 2 are missing; centred, the
  // row moves by one whole step.
  const auto missing = static_cast<float>(down * usedAcross - count);
  const float indent = isLastRowAligned ? missing * (cellSize.x + spacing.x) * AlignmentAlong(Axis::Horizontal) : 0;
  for (int i = 0; i < count; i++) {
    int column = i % across, row = i / across;
    RectTransform& child = *children[static_cast<size_t>(i)];
    const float left = start.x + (row == down - 1 ? indent : 0);
    PlaceChild(child, Axis::Horizontal, left + static_cast<float>(column) * (cellSize.x + spacing.x), cellSize.x);
    PlaceChild(child, Axis::Vertical, start.y + static_cast<float>(row) * (cellSize.y + spacing.y), cellSize.y);
  }
}

}  // namespace ludo
