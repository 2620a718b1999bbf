/*
 * Builds, changes and takes apart the scene tree, and keeps two derived values up to date in it.
 * Activity is pushed down from parent to child on a change, while the place in the world is
 * computed when it is read and only marked unknown on a change. A new component is attached first
 * and then created, either at once or, during a build, from a queue that is emptied afterwards.
 * Removal runs the destruction callbacks while the tree is still whole, then takes the objects out
 * and hands their memory to the engine.
 */
#include "platform/object/scene_object.h"

#include <algorithm>
#include <deque>

#include "platform/base/app_static.h"
#include "platform/base/class_name.h"
#include "platform/base/guard.h"
#include "platform/loop/engine.h"
#include "platform/object/build.h"
#include "platform/object/scenes.h"
#include "platform/ui/rect_transform.h"

namespace ludo {

SceneObject::SceneObject(std::string name) : name(std::move(name)) {}
SceneObject::~SceneObject() = default;

SceneObject& SceneObject::New(std::string name) { return Scenes::Root().AddChild(std::move(name)); }

// --- the tree ---

SceneObject& SceneObject::AddChild(std::string childName) {
  auto* child = new SceneObject(std::move(childName));
  // The caller still gets a usable reference, but the child is already destroyed, never enters the
  // tree and is handed to the engine for burial.
  if (IsDestroyed()) {
    child->MarkDestroyed();
    Engine::Get().Bury(*child);
    return *child;
  }
  child->parent = this;
  // A new object is switched on itself, so its activity equals that of its parent.
  child->active = active;
  if (rect) child->Rect();
  children.push_back(child);
  internal::ChildrenChanged(*this);
  return *child;
}

void SceneObject::SetParent(SceneObject& newParent) {
  // Moving an object below itself would make a cycle, and then the walks up and down the tree
  // would never end.
  if (IsDestroyed() || newParent.IsDestroyed() || newParent.IsChildOf(*this) || &newParent == this) return;
  Detach();
  parent = &newParent;
  newParent.children.push_back(this);
  // The local place is kept, so the known world place is out of date under the new parent.
  // Activity is refreshed last, because its callbacks should find the object at its new place in
  // the tree.
  PlaceChanged();
  internal::ChildrenChanged(newParent);
  RefreshActive();
}

void SceneObject::Detach() {
  if (!parent) return;
  std::erase(parent->children, this);
  internal::ChildrenChanged(*parent);
  parent = nullptr;
}

void SceneObject::SetSiblingIndex(int index) {
  if (!parent) return;
  auto& siblings = parent->children;
  std::erase(siblings, this);
  // The limit is taken after the erase. With three siblings, two are left here, so index 5 becomes
  // 2, the end, and -1 becomes 0. That is why SetAsLastSibling may pass the full count.
  siblings.insert(siblings.begin() + std::clamp(index, 0, static_cast<int>(siblings.size())), this);
  internal::ChildrenChanged(*parent);
}

void SceneObject::SetAsLastSibling() {
  if (parent) SetSiblingIndex(static_cast<int>(parent->children.size()));
}

bool SceneObject::IsChildOf(const SceneObject& ancestor) const {
  for (const SceneObject* one = parent; one; one = one->parent)
    if (one == &ancestor) return true;
  return false;
}

// For "a/b", `first` is "a", and each match searches for "b" at any depth below itself. When an
// "a" has no such object, the search goes on with the rest of the queue and with the children of
// that "a".
SceneObject* SceneObject::Find(std::string_view path) const {
  size_t slash = path.find('/');
  std::string_view first = path.substr(0, slash);
  std::deque<SceneObject*> waiting(children.begin(), children.end());
  while (!waiting.empty()) {
    SceneObject* one = waiting.front();
    waiting.pop_front();
    if (one->name == first) {
      if (slash == std::string_view::npos) return one;
      if (SceneObject* found = one->Find(path.substr(slash + 1))) return found;
    }
    waiting.insert(waiting.end(), one->children.begin(), one->children.end());
  }
  return nullptr;
}

void SceneObject::Visit(const std::function<void(SceneObject&)>& visit) const {
  visit(const_cast<SceneObject&>(*this));
  // Counts by index, because `visit` may add children, and growing the vector would invalidate
  // iterators. Children appended here during the walk are visited too.
  for (size_t i = 0; i < children.size(); i++) children[i]->Visit(visit);
}

// --- activity ---

void SceneObject::SetActive(bool on) {
  if (IsDestroyed() || activeSelf == on) return;
  activeSelf = on;
  if (parent) internal::ChildrenChanged(*parent);
  RefreshActive();
}

void SceneObject::RefreshActive() {
  bool now = activeSelf && parent && parent->active;
  if (now == active) return;
  active = now;
  // Works on copies, because callbacks can change both lists. A child that was moved away
  // meanwhile is skipped below, since SetParent has refreshed it under its new parent.
  for (Component* one : std::vector(components)) {
    if (!now) one->StopAllRoutines();
    one->RefreshActive();
  }
  for (SceneObject* child : std::vector(children))
    if (child->parent == this) child->RefreshActive();
}

// --- components ---

void SceneObject::Attach(Component& component, uint8_t callbacks, UpdateOrder order) {
  component.object = this;
  // The pin keeps this object's memory in place for as long as the component holds it.
  component.keepObject = Keep(*this);
  component.callbacks = callbacks;
  component.order = order;
  if (IsDestroyed()) {
    component.MarkDestroyed();
    Engine::Get().Bury(component);
  } else {
    components.push_back(&component);
  }
}

void SceneObject::Create(Component& component) {
  if (component.IsDestroyed()) return;
  // During a build the callback waits for BuildQueue::Finish. Otherwise it runs here, and an
  // exception from it goes to the caller of Add.
  if (BuildQueue::IsBuilding()) {
    BuildQueue::Add(component);
    return;
  }
  // Set before the callback, so that DestroyNow calls OnDestroy even for a component whose
  // OnCreate threw.
  component.created = true;
  component.OnCreate();
  component.RefreshActive();
}

// Holds handles instead of pointers, so a component that is destroyed while it waits reads as none
// and is skipped.
static AppStatic<std::vector<Ref<Component>>> toCreate;

void BuildQueue::Add(Component& component) { toCreate->push_back(component); }

void BuildQueue::Finish() {
  if (IsBuilding() || toCreate->empty()) return;
  // Takes the whole list out first, so callbacks that add components cannot disturb the loop.
  for (Ref<Component>& one : std::exchange(*toCreate, {})) {
    Component* component = one.Get();
    if (!component) continue;
    component->created = true;
    Guarded([&] { return ClassNameOf(*component); }, [&] { component->OnCreate(); });
    component->RefreshActive();
  }
}

// --- place ---

Vec2 SceneObject::LocalPosition() const { return rect ? rect->LocalPosition() : position; }

void SceneObject::SetLocalPosition(Vec2 newPosition) {
  if (rect) return rect->SetLocalPosition(newPosition);
  if (position == newPosition) return;
  position = newPosition;
  PlaceChanged();
}

void SceneObject::SetLocalRotation(float degrees) {
  if (rotation == degrees) return;
  rotation = degrees;
  PlaceChanged();
}

void SceneObject::SetLocalScale(Vec2 newScale) {
  if (scale == newScale) return;
  scale = newScale;
  PlaceChanged();
}

// Converts into the parent's space: below an unturned, unscaled parent at (10, 0), the world
// position (12, 5) becomes the local position (2, 5).
void SceneObject::SetPosition(Vec2 worldPosition) { SetLocalPosition(parent ? parent->ToLocal(worldPosition) : worldPosition); }

const Affine& SceneObject::World() const {
  if (!worldKnown) {
    Affine local = Affine::From(LocalPosition(), rotation, scale);
    // Asking the parent makes all places above known as well. PlaceChanged relies on this rule: a
    // known place never has an unknown one above it.
    world = parent ? parent->World() * local : local;
    worldKnown = true;
  }
  return world;
}

void SceneObject::PlaceChanged() {
  // An object's place in the world is computed from that of its parent. So while this object's place is unknown, the places of all objects
  // below it are unknown too, and there is nothing to reset.
  if (!worldKnown) return;
  worldKnown = false;
  for (SceneObject* child : children) child->PlaceChanged();
  // Reached only if the place was known, so several moves in a row give one report until the place
  // is known again.
  if (watched && internal::watchedMoved) internal::watchedMoved();
}

RectTransform& SceneObject::Rect() {
  if (!rect) {
    rect = std::make_unique<RectTransform>(*this);
    rect->SetLocalPosition(position);
    // Counts the place as known for a moment, so that PlaceChanged does not return early but
    // resets the objects below and reports a watched object.
    worldKnown = true;
    PlaceChanged();
  }
  return *rect;
}

// --- end ---

void SceneObject::Destroy() {
  if (IsDestroyed() || dying) return;
  // Keeps a second call from queueing the object again. Until the engine handles the queue, the
  // object stays in the tree.
  dying = true;
  Engine::Get().removals.push_back(this);
  if (parent) internal::ChildrenChanged(*parent);
}

void SceneObject::DestroyAfter(double seconds) {
  // The handle lets the object go earlier; the call then does nothing.
  Engine::Get().CallAfterGameTime(seconds, [self = Ref<SceneObject>(this)] {
    if (self) self->Destroy();
  });
}

void SceneObject::DestroyNow() {
  if (IsDestroyed()) return;
  dying = true;
  // Switches everything below off before any OnDestroy runs. The parent's layout is told later, by
  // Detach.
  activeSelf = false;
  RefreshActive();
  std::vector<Component*> all;
  Visit([&](SceneObject& one) { all.insert(all.end(), one.components.begin(), one.components.end()); });
  // The list was collected beforehand, because callbacks can change the tree. Components that were
  // never created, or that a callback has destroyed meanwhile, get no OnDestroy.
  for (Component* one : all)
    if (one->created && !one->IsDestroyed()) Guarded([&] { return ClassNameOf(*one); }, [&] { one->OnDestroy(); });
  // A callback may have ended this object already, and it must not be buried twice.
  if (IsDestroyed()) return;
  Detach();
  EndSubtree();
}

void SceneObject::EndSubtree() {
  for (SceneObject* child : std::exchange(children, {})) child->EndSubtree();
  for (Component* one : std::exchange(components, {})) {
    one->MarkDestroyed();
    Engine::Get().Bury(*one);
  }
  parent = nullptr;
  MarkDestroyed();
  Engine::Get().Bury(*this);
}

// Only the top object of a removal is marked, hence the walk up. Objects below it lose their
// parent in EndSubtree, so afterwards only IsDestroyed tells.
bool SceneObject::IsDying() const {
  for (const SceneObject* one = this; one; one = one->parent)
    if (one->dying) return true;
  return IsDestroyed();
}

void SceneObject::KeepAcrossScenes() { SetParent(Scenes::Kept()); }

}  // namespace ludo
