/*
 * Sizes and places objects that have layout groups or size fitters. A change is only noted at
 * first: `Changed` puts the outermost object concerned on a list, and `UpdateAll` works the list
 * off in the layout step of the frame, then tells the followers if rectangles have changed their
 * size. `RebuildNow` arranges one object at once instead. Both use `Arrange`, which goes from an
 * object down to its children, first for all widths and then for all heights.
 */
#include "platform/ui/layout.h"

#include <algorithm>
#include <utility>

#include "platform/base/app_static.h"
#include "platform/base/class_name.h"
#include "platform/base/guard.h"
#include "platform/ui/interface.h"
#include "platform/ui/layout_group.h"

namespace ludo {
namespace {

struct LayoutState {
  std::vector<Ref<SceneObject>> dirty;
  std::vector<Ref<LayoutGroup>> groups;  // the active ones
  std::vector<Ref<LayoutFollower>> followers;
  uint64_t seenResizes = 0;  // `rectangleResizes` when the groups were last checked
  uint64_t toldResizes = 0;  // `rectangleResizes` when the followers were last told
  bool isArranging = false;
};

AppStatic<LayoutState> state;

// Exists while a layout places objects. Sizes that change meanwhile don't cause another layout.
struct Arranging {
  // Keeps the former value, so that a layout run inside another one doesn't switch the flag off
  // too early when it ends.
  bool outer = std::exchange(state->isArranging, true);
  ~Arranging() { state->isArranging = outer; }
};

size_t DepthOf(const SceneObject& object) {
  size_t depth = 0;
  for (const SceneObject* one = object.Parent(); one; one = one->Parent()) depth++;
  return depth;
}

// An enabled component of this class, also when its object is hidden.
template <class T>
T* PartOf(const SceneObject& object) {
  T* part = object.Get<T>();
  return part && part->IsEnabled() ? part : nullptr;
}

}  // namespace

void Layout::Start() { internal::childrenChanged = ChildrenChanged; }

void Layout::ChildrenChanged(SceneObject& parent) {
  if (state->isArranging || !parent.RectOrNone() || !parent.IsActive()) return;
  if (PartOf<LayoutGroup>(parent)) Changed(parent);
}

void Layout::Changed(SceneObject& object) {
  if (state->isArranging || !object.IsActive()) return;
  // All layout groups around this object depend on its size. So the outermost one has to begin anew.
  SceneObject* top = PartOf<ContentSizeFitter>(object) || PartOf<LayoutGroup>(object) ? &object : nullptr;
  // The climb stops at the first parent without a group. If group A holds group B and B holds a
  // label, a new text arranges A. With a plain object between A and B it arranges B, and A follows
  // only if its own size changes.
  for (SceneObject* one = object.Parent(); one && one->RectOrNone() && PartOf<LayoutGroup>(*one); one = one->Parent()) top = one;
  if (!top) return;
  Ref<SceneObject> entry = *top;
  if (std::find(state->dirty.begin(), state->dirty.end(), entry) == state->dirty.end()) state->dirty.push_back(entry);
}

void Layout::Join(LayoutGroup& group) {
  Interface::Start();
  state->groups.push_back(group);
  Changed(group.Object());
}

void Layout::Leave(LayoutGroup& group) { std::erase(state->groups, Ref<LayoutGroup>(group)); }

LayoutSizes Layout::SizesOf(SceneObject& object, Axis axis) {
  // -1 stands for no wish. Among several items on one object, the largest wish counts.
  LayoutSizes sizes{-1, -1, -1};
  for (Component* one : object.Components()) {
    auto* item = one->IsEnabled() && !one->IsDestroyed() ? dynamic_cast<LayoutItem*>(one) : nullptr;
    if (!item) continue;
    LayoutSizes wish = item->Measure(axis);
    sizes = {std::max(sizes.min, wish.min), std::max(sizes.preferred, wish.preferred), std::max(sizes.flexible, wish.flexible)};
  }
  // Values of a `LayoutElement` replace the measured ones, even by smaller ones; negative values
  // leave them alone. If a label wishes 180 and the element prefers 120, the result is 120. With a
  // minimum of 150 as well, it is 150, because the preferred size never falls below the minimum.
  if (auto* element = PartOf<LayoutElement>(object)) {
    if (float min = Along(element->Min(), axis); min >= 0) sizes.min = min;
    if (float preferred = Along(element->Preferred(), axis); preferred >= 0) sizes.preferred = preferred;
    if (float flexible = Along(element->Flexible(), axis); flexible >= 0) sizes.flexible = flexible;
  }
  sizes.min = std::max(0.0F, sizes.min);
  return {sizes.min, std::max(sizes.min, sizes.preferred), std::max(0.0F, sizes.flexible)};
}

float Layout::ExtentOf(RectTransform& rect, Axis axis) {
  auto* fitter = PartOf<ContentSizeFitter>(rect.Object());
  auto fit = fitter ? fitter->FitAlong(axis) : ContentSizeFitter::Fit::Unconstrained;
  // Without a fitter along this axis, the present size holds, whatever the contents wish.
  if (fit == ContentSizeFitter::Fit::Unconstrained) return Along(rect.Size(), axis);
  LayoutSizes sizes = SizesOf(rect.Object(), axis);
  return fit == ContentSizeFitter::Fit::Min ? sizes.min : sizes.preferred;
}

void Layout::Fit(RectTransform& rect, Axis axis) {
  if (!PartOf<ContentSizeFitter>(rect.Object())) return;
  float extent = ExtentOf(rect, axis);
  Vec2 size = rect.Size();
  rect.SetSize(axis == Axis::Horizontal ? Vec2{extent, size.y} : Vec2{size.x, extent});
}

void Layout::ArrangeAlong(SceneObject& object, Axis axis) {
  RectTransform& rect = object.Rect();
  auto* group = PartOf<LayoutGroup>(object);
  // Going down ends at an object with neither group nor fitter. Groups below such an object are
  // reached through the rounds in `UpdateAll` and `RebuildNow`.
  if (!group && !PartOf<ContentSizeFitter>(object)) return;
  // The object's own size comes first, because the group places its children within it.
  Fit(rect, axis);
  if (group) {
    // The children need their new sizes first, because their places depend on them.
    for (RectTransform* child : group->ArrangedChildren()) Fit(*child, axis);
    Guarded([&] { return ClassNameOf(*group); }, [&] { group->Arrange(axis); });
    // Remembered so that a later resize can be told from a size that is already arranged. The
    // vertical pass overwrites what the horizontal one noted.
    group->arrangedSize = rect.Size();
  }
  for (SceneObject* child : object.Children())
    if (child->IsActiveSelf() && !child->IsDying()) ArrangeAlong(*child, axis);
}

void Layout::Arrange(SceneObject& object) {
  Arranging arranging;
  ArrangeAlong(object, Axis::Horizontal);
  // Heights come second because a wrapped label measures its height at the width that it has just
  // got.
  ArrangeAlong(object, Axis::Vertical);
}

void Layout::RebuildNow(SceneObject& object) {
  // Taken off the list, so that `UpdateAll` doesn't arrange it again without need.
  std::erase(state->dirty, Ref<SceneObject>(object));
  Arrange(object);
  // Groups further down, with other objects in between, may have got new sizes. They are arranged again.
  bool changed = true;
  // The bound ends the loop even if groups keep changing each other's size.
  for (int round = 0; changed && round < 8; round++) {
    changed = false;
    for (LayoutGroup* group : object.GetAllInChildren<LayoutGroup>()) {
      Ref<SceneObject> entry = group->Object();
      // The entry goes in any case, also for a group that is skipped because it is disabled.
      bool isDirty = std::erase(state->dirty, entry) > 0;
      if (!group->IsEnabled() || (!isDirty && group->arrangedSize == group->Rectangle().Size())) continue;
      Arrange(group->Object());
      changed = true;
    }
  }
}

void Layout::MarkResizedGroups() {
  // The counter tells whether any rectangle has changed its size since the last look. If not, no
  // group has to be visited.
  if (state->seenResizes == internal::rectangleResizes) return;
  state->seenResizes = internal::rectangleResizes;
  // Groups that are gone must leave the list first, because the loop below uses the others without
  // asking.
  std::erase_if(state->groups, [](const Ref<LayoutGroup>& group) { return !group; });
  for (const Ref<LayoutGroup>& group : state->groups)
    if (group->arrangedSize != group->Rectangle().Size()) Changed(group->Object());
}

void Layout::UpdateAll() {
  // Arranging a group can resize groups inside it, which then need another round. A few rounds are enough for every sensible screen.
  for (int round = 0; round < 8; round++) {
    MarkResizedGroups();
    if (state->dirty.empty()) break;
    std::vector<std::pair<size_t, Ref<SceneObject>>> batch;
    // The list is emptied before the work begins, so entries made from here on wait for the next
    // round.
    for (Ref<SceneObject>& one : std::exchange(state->dirty, {}))
      if (one && one->IsActive()) batch.emplace_back(DepthOf(*one), std::move(one));
    // Outer objects come first, since arranging them can give new sizes to those inside. Entries
    // of the same depth keep their order.
    std::stable_sort(batch.begin(), batch.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
    for (auto& [depth, object] : batch) Arrange(*object);
  }
  if (state->toldResizes == internal::rectangleResizes) return;
  // Noted before the calls, so that a follower that resizes something is told again by the next
  // update. The calls go over a copy, because a follower may join or leave meanwhile.
  state->toldResizes = internal::rectangleResizes;
  for (const Ref<LayoutFollower>& follower : std::vector(state->followers))
    if (follower) Guarded([&] { return ClassNameOf(*follower); }, [&] { follower->OnLayoutSettled(); });
}

void LayoutFollower::FollowLayout() {
  Interface::Start();
  state->followers.push_back(this);
  // This calls the other followers once more, too. At 0 the unsigned number wraps round to its
  // largest value, which differs from the counter just as well.
  state->toldResizes--;  // so that the new follower is called once, even if no rectangle changes its size
}

void LayoutFollower::LeaveLayout() { std::erase(state->followers, Ref<LayoutFollower>(this)); }

void LayoutElement::SetMin(Vec2 size) {
  min = size;
  Layout::Changed(Object());
}

void LayoutElement::SetPreferred(Vec2 size) {
  preferred = size;
  Layout::Changed(Object());
}

void LayoutElement::SetFlexible(Vec2 shares) {
  flexible = shares;
  Layout::Changed(Object());
}

void LayoutElement::SetIgnoreLayout(bool ignore) {
  ignoreLayout = ignore;
  Layout::Changed(Object());
}

void LayoutElement::OnEnable() { Layout::Changed(Object()); }
void LayoutElement::OnDisable() { Layout::Changed(Object()); }

void ContentSizeFitter::SetFit(Fit newHorizontal, Fit newVertical) {
  horizontal = newHorizontal;
  vertical = newVertical;
  Layout::Changed(Object());
}

void ContentSizeFitter::OnEnable() {
  // A fitter can stand alone, without any group whose `Join` would start the interface, and
  // without the start nothing would call `UpdateAll`.
  Interface::Start();
  Layout::Changed(Object());
}

}  // namespace ludo
