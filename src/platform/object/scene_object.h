#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/math.h"
#include "platform/object/component.h"
#include "platform/object/engine_object.h"

namespace ludo {

class RectTransform;
class SceneObject;

namespace internal {
// The interface sets this function. It is called when the layout of `parent` is out of date, because a child came, went, changed its
// position among the children, or was shown or hidden.
inline void (*childrenChanged)(SceneObject& parent) = nullptr;
inline void ChildrenChanged(SceneObject& parent) {
  if (childrenChanged) childrenChanged(parent);
}
// The camera sets this function. It is called when a watched object has moved in the world.
inline void (*watchedMoved)() = nullptr;
}  // namespace internal

// A node of the scene tree: a name, a place, children, and the components that give it looks and behaviour. Its parent owns it; the
// scene tree is the program's outline. Interface objects have a rectangle (`Rect()`), which then decides their place.
class SceneObject final : public EngineObject {
 public:
  explicit SceneObject(std::string name);
  ~SceneObject() override;

  // Makes a new object at the root of the loaded scene.
  static SceneObject& New(std::string name);

  const std::string& Name() const { return name; }
  void SetName(std::string newName) { name = std::move(newName); }

  // --- the tree ---
  SceneObject* Parent() const { return parent; }
  // The children in their order. Loop over a copy if the body of the loop can add, move or remove children.
  const std::vector<SceneObject*>& Children() const { return children; }
  SceneObject& AddChild(std::string childName);
  // Moves this object, with everything below it, to the end of another parent's children. Its local position stays the same, so its place
  // in the world can change.
  void SetParent(SceneObject& newParent);
  void SetSiblingIndex(int index);
  void SetAsFirstSibling() { SetSiblingIndex(0); }
  void SetAsLastSibling();
  bool IsChildOf(const SceneObject& ancestor) const;
  // The first object of that name below this one, breadth first, hidden ones included; null when there is none. "a/b" finds an object b
  // below an object a.
  SceneObject* Find(std::string_view path) const;

  // --- activity ---
  // Whether this object itself is switched on, even if one above it is not.
  bool IsActiveSelf() const { return activeSelf; }
  // Whether this object and all objects above it are switched on.
  bool IsActive() const { return active; }
  void SetActive(bool on);

  // --- components ---
  // Adds a T, lets `fill` set its authored fields, then runs its creation callback. If the callback throws, the caller gets the exception.
  template <class T, class Fill = std::nullptr_t>
  T& Add(Fill fill = nullptr) {
    T* component = new T();
    Attach(*component, Component::CallbacksOf<T>(), T::updateOrder);
    if constexpr (!std::is_same_v<Fill, std::nullptr_t>) fill(*component);
    Create(*component);
    return *component;
  }
  // The first component that is a T or implements the interface T; null when there is none.
  template <class T>
  T* Get() const {
    for (Component* component : components)
      if (T* found = dynamic_cast<T*>(component); found && !component->IsDestroyed()) return found;
    return nullptr;
  }
  template <class T>
  T& GetOrAdd() {
    T* found = Get<T>();
    return found ? *found : Add<T>();
  }
  // The first T on this object or below it, depth first.
  template <class T>
  T* GetInChildren(bool includeInactive = true) const {
    if (!includeInactive && !active) return nullptr;
    if (T* found = Get<T>()) return found;
    for (SceneObject* child : children)
      if (T* found = child->GetInChildren<T>(includeInactive)) return found;
    return nullptr;
  }
  template <class T>
  std::vector<T*> GetAllInChildren(bool includeInactive = true) const {
    std::vector<T*> found;
    Visit([&](SceneObject& one) {
      if (!includeInactive && !one.active) return;
      for (Component* component : one.components)
        if (T* match = dynamic_cast<T*>(component)) found.push_back(match);
    });
    return found;
  }
  // The first T on this object or above it.
  template <class T>
  T* GetInParents() const {
    for (const SceneObject* one = this; one; one = one->parent)
      if (T* found = one->Get<T>()) return found;
    return nullptr;
  }
  const std::vector<Component*>& Components() const { return components; }
  // Calls `visit` for this object and everything below, parents first.
  void Visit(const std::function<void(SceneObject&)>& visit) const;

  // --- place: position, turn in degrees counterclockwise, and scale inside the parent ---
  Vec2 LocalPosition() const;
  void SetLocalPosition(Vec2 position);
  float LocalRotation() const { return rotation; }
  void SetLocalRotation(float degrees);
  Vec2 LocalScale() const { return scale; }
  void SetLocalScale(Vec2 newScale);
  void SetLocalScale(float uniform) { SetLocalScale({uniform, uniform}); }
  Vec2 Position() const { return World().move; }
  void SetPosition(Vec2 worldPosition);
  // The transform from this object's local space to world space.
  const Affine& World() const;
  Vec2 ToWorld(Vec2 localPoint) const { return World().Apply(localPoint); }
  Vec2 ToLocal(Vec2 worldPoint) const { return World().Inverse().Apply(worldPoint); }
  // From now on, every change of this object's place in the world is reported to the camera at once.
  void WatchPlace() { watched = true; }

  // This object's rectangle in the interface. The first call makes it.
  RectTransform& Rect();
  RectTransform* RectOrNone() const { return rect.get(); }

  // --- end ---
  // Removes this object, with everything below it, at the end of the frame. Layouts and groups stop counting it at once.
  void Destroy();
  // Removes this object at once. Its destruction callbacks run inside this call.
  void DestroyNow();
  // Removes this object after this many seconds of game time.
  void DestroyAfter(double seconds);
  // Whether this object, or one above it, is about to be removed.
  bool IsDying() const;
  // Keeps this object when other scenes are loaded.
  void KeepAcrossScenes();

 private:
  friend class Component;
  friend class Engine;
  friend class RectTransform;

  void Attach(Component& component, uint8_t callbacks, UpdateOrder order);
  void Create(Component& component);
  void RefreshActive();
  void PlaceChanged();
  void Detach();
  void EndSubtree();

  std::string name;
  SceneObject* parent = nullptr;
  std::vector<SceneObject*> children;
  std::vector<Component*> components;
  std::unique_ptr<RectTransform> rect;
  Vec2 position, scale{1, 1};
  float rotation = 0;
  mutable Affine world;
  mutable bool worldKnown = false;
  bool activeSelf = true, active = false, dying = false, watched = false;
};

}  // namespace ludo
