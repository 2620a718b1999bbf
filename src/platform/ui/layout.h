#pragma once

#include <cstdint>
#include <vector>

#include "platform/object/scene_object.h"
#include "platform/ui/rect_transform.h"

namespace ludo {

class LayoutGroup;

enum class Axis : uint8_t { Horizontal, Vertical };

constexpr float Along(Vec2 v, Axis axis) { return axis == Axis::Horizontal ? v.x : v.y; }

// How large something wants to be along one axis: never below `min`, best `preferred`, and a share of what is left over in proportion to
// `flexible`. Negative values mean no opinion.
struct LayoutSizes {
  float min = 0, preferred = 0, flexible = 0;
};

// A component that tells layouts how large its object wants to be. It calls `Layout::Changed` when that size changes.
class LayoutItem {
 public:
  virtual ~LayoutItem() = default;
  // Widths are settled before heights are asked for.
  virtual LayoutSizes Measure(Axis axis) = 0;
};

// Keeps layout groups and fitted sizes up to date: once a frame before drawing, and only what changed. Objects that wait for their
// destruction no longer count.
class Layout {
 public:
  // Must be called when the size that `object` wants, or the way it arranges its children, has changed.
  static void Changed(SceneObject& object);
  // Arranges an object and everything below it inside the call, also while it is hidden, so that positions can be read at once.
  static void RebuildNow(SceneObject& object);
  // The sizes that an object wants along an axis. Where its `LayoutElement` sets none, the largest wish of its other components counts.
  static LayoutSizes SizesOf(SceneObject& object, Axis axis);
  // The present size of an object, or the one that its fitter is about to give it.
  static float ExtentOf(RectTransform& rect, Axis axis);

 private:
  friend class Interface;
  friend class LayoutGroup;

  // Makes the interface call `UpdateAll` before each drawing.
  static void Start();
  static void UpdateAll();
  static void Join(LayoutGroup& group);
  static void Leave(LayoutGroup& group);
  static void ChildrenChanged(SceneObject& parent);
  static void Arrange(SceneObject& object);
  static void Fit(RectTransform& rect, Axis axis);
  static void ArrangeAlong(SceneObject& object, Axis axis);
  static void MarkResizedGroups();
};

// A component that adjusts its rectangle or its children after each layout.
class LayoutFollower {
 public:
  virtual ~LayoutFollower() = default;
  // Called before drawing, in frames in which a rectangle may have changed its size. Calls begin with `FollowLayout` and end with
  // `LeaveLayout`.
  virtual void OnLayoutSettled() = 0;

 protected:
  void FollowLayout();
  void LeaveLayout();
};

// Gives an object sizes of its own choice, or takes it out of its parent's layout.
class LayoutElement : public Component {
 public:
  // Negative values (the default) leave the decision to the object's other parts.
  void SetMin(Vec2 size);
  void SetPreferred(Vec2 size);
  void SetFlexible(Vec2 shares);
  Vec2 Min() const { return min; }
  Vec2 Preferred() const { return preferred; }
  Vec2 Flexible() const { return flexible; }
  // Makes the parent's layout pass over this object.
  void SetIgnoreLayout(bool ignore);
  bool IgnoresLayout() const { return ignoreLayout; }

  void OnEnable() override;
  void OnDisable() override;

 private:
  Vec2 min{-1, -1}, preferred{-1, -1}, flexible{-1, -1};
  bool ignoreLayout = false;
};

// Makes its rectangle as large as its contents want it: the text of a label, the children of a layout group.
class ContentSizeFitter : public Component {
 public:
  enum class Fit : uint8_t { Unconstrained, Min, Preferred };
  void SetFit(Fit horizontal, Fit vertical);
  Fit FitAlong(Axis axis) const { return axis == Axis::Horizontal ? horizontal : vertical; }

  void OnEnable() override;

 private:
  Fit horizontal = Fit::Unconstrained, vertical = Fit::Unconstrained;
};

}  // namespace ludo
