#pragma once

#include "platform/text/text_layout.h"
#include "platform/ui/layout.h"

namespace ludo {

// Places the children of its object. Derived classes say how: `Measure` adds up what the children want along an axis, `Arrange` places
// them along it; widths are always settled before heights. Children that are switched off, ignore layouts or wait for destruction are
// passed over.
class LayoutGroup : public Component, public LayoutItem {
 public:
  const Edges& Padding() const { return padding; }
  void SetPadding(const Edges& value);
  TextAnchor ChildAlignment() const { return childAlignment; }
  void SetChildAlignment(TextAnchor value);

  virtual void Arrange(Axis axis) = 0;

  void OnEnable() override;
  void OnDisable() override;

 protected:
  friend class Layout;

  // The rectangles to arrange, in sibling order.
  std::vector<RectTransform*> ArrangedChildren() const;
  // Sets one of the group's own values. If that changes it, the layout is done again.
  template <class T>
  void Set(T& field, const T& value) {
    if (field == value) return;
    field = value;
    if (IsActive()) Layout::Changed(Object());
  }
  RectTransform& Rectangle() const { return Object().Rect(); }
  // Where the children are aligned: 0 is the left or upper edge, 1 the opposite one.
  float AlignmentAlong(Axis axis) const;
  // How far from the left or upper edge the children begin, if together they take up `required`.
  float StartOffset(Axis axis, float required) const;
  // Places a child `offset` away from the left or upper edge, or from the opposite one with `fromFarEdge`. Without a `size`, the child
  // keeps its own.
  static void PlaceChild(RectTransform& child, Axis axis, float offset, std::optional<float> size = {}, float scale = 1,
                         bool fromFarEdge = false);

  Edges padding;
  TextAnchor childAlignment = TextAnchor::UpperLeft;

 private:
  Vec2 arrangedSize{-1, -1};  // the group's size when it last arranged its children
};

enum class Sides : uint8_t { None, Width, Height, Both };

// Places children in one row or column. By default they keep their own sizes and stand together, where the alignment puts them.
class LinearLayoutGroup : public LayoutGroup {
 public:
  float Spacing() const { return spacing; }
  void SetSpacing(float value) { Set(spacing, value); }
  // Gives children the sizes they want instead of leaving them as they are.
  void SetControlledSizes(Sides sides) { Set(controlled, sides); }
  // Lets children share the space left over.
  void SetExpanded(Sides sides) { Set(expanded, sides); }
  // Multiplies the sizes of children by their scale.
  void SetScaled(Sides sides) { Set(scaled, sides); }
  // Begins a row at its right end, or a column at its lower end. The alignment is measured from there as well.
  void SetReversed(bool value) { Set(reversed, value); }

  LayoutSizes Measure(Axis axis) override;
  void Arrange(Axis axis) override;

 protected:
  explicit LinearLayoutGroup(Axis direction) : direction(direction) {}

 private:
  struct ChildSizes;
  ChildSizes SizesOfChild(RectTransform& child, Axis axis) const;
  void ArrangeAlong(Axis axis);
  void ArrangeAcross(Axis axis);
  void PlaceSized(RectTransform& child, Axis axis, float offset, float extent, const ChildSizes& sizes) const;
  bool BeginsAtFarEdge(Axis axis) const { return reversed && axis == direction; }
  static bool Has(Sides sides, Axis axis) {
    return sides == Sides::Both || sides == (axis == Axis::Horizontal ? Sides::Width : Sides::Height);
  }

  Axis direction;
  float spacing = 0;
  Sides controlled = Sides::None, expanded = Sides::None, scaled = Sides::None;
  bool reversed = false;
};

class HorizontalLayoutGroup : public LinearLayoutGroup {
 public:
  HorizontalLayoutGroup() : LinearLayoutGroup(Axis::Horizontal) {}
};

class VerticalLayoutGroup : public LinearLayoutGroup {
 public:
  VerticalLayoutGroup() : LinearLayoutGroup(Axis::Vertical) {}
};

// Places children in cells of one size, row by row from the upper left.
class GridLayoutGroup : public LayoutGroup {
 public:
  Vec2 CellSize() const { return cellSize; }
  void SetCellSize(Vec2 value) { Set(cellSize, value); }
  Vec2 Spacing() const { return spacing; }
  void SetSpacing(Vec2 value) { Set(spacing, value); }
  // A fixed number of columns or rows; 0 (the default) fits as many columns as the width allows.
  void SetColumns(int count);
  void SetRows(int count);
  // Aligns a last row that isn't full on its own, instead of beginning it under the first cell of the row above.
  void SetLastRowAligned(bool value) { Set(isLastRowAligned, value); }

  LayoutSizes Measure(Axis axis) override;
  void Arrange(Axis axis) override;

 private:
  int ColumnsFor(float width) const;

  Vec2 cellSize{100, 100}, spacing;
  int columns = 0, rows = 0;
  bool isLastRowAligned = false;
};

}  // namespace ludo
