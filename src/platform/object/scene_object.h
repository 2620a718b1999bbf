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
// Tells the interface that the layout of `parent` is out of date: a child came, went, moved or was switched. Set by the interface.
inline void (*childrenChanged)(SceneObject& parent) = nullptr;
inline void ChildrenChanged(SceneObject& parent) {
  if (childrenChanged) childrenChanged(parent);
}
// Called when a watched object has moved in the world. Set by the camera.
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
  // In sibling order. Walk a copy when what you call may change the tree.
  const std::vector<SceneObject*>& Children() const { return children; }
  SceneObject& AddChild(std::string childName);
  // Moves it, with everything below, to the end of another parent's children; its local place stays as it is.
  void SetParent(SceneObject& newParent);
  void SetSiblingIndex(int index);
  void SetAsFirstSibling() { SetSiblingIndex(0); }
  void SetAsLastSibling();
  bool IsChildOf(const SceneObject& ancestor) const;
  // The first object of that name below this one, breadth first, hidden ones included; none when there is none. "a/b" walks down by names.
  SceneObject* Find(std::string_view path) const;

  // --- activity ---
  // Its own switch.
  bool IsActiveSelf() const { return activeSelf; }
  // Whether it and everything above it is switched on.
  bool IsActive() const { return active; }
  void SetActive(bool on);

  // --- components ---
  // Adds a T, lets `fill` set its authored fields, then runs its creation callback. What that throws comes out here.
  template <class T, class Fill = std::nullptr_t>
  T& Add(Fill fill = nullptr) {
    T* component = new T();
    Attach(*component, Component::CallbacksOf<T>(), T::updateOrder);
    if constexpr (!std::is_same_v<Fill, std::nullptr_t>) fill(*component);
    Create(*component);
    return *component;
  }
  // The first component that is a T (or implements the interface T); none when there is none.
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
  // From local to world space.
  const Affine& World() const;
  Vec2 ToWorld(Vec2 localPoint) const { return World().Apply(localPoint); }
  Vec2 ToLocal(Vec2 worldPoint) const { return World().Inverse().Apply(worldPoint); }
  // Tells the camera, inside the call, whenever this object's place in the world changes.
  void WatchPlace() { watched = true; }

  // Its interface rectangle, made on first use.
  RectTransform& Rect();
  RectTransform* RectOrNone() const { return rect.get(); }

  // --- end ---
  // Removes it with everything below at the end of the frame; from now on layouts and groups no longer count it.
  void Destroy();
  // Removes it inside the call, destruction callbacks included.
  void DestroyNow();
  // Removes it after this many seconds of game time.
  void DestroyAfter(double seconds);
  // Whether it, or something above it, waits for its removal.
  bool IsDying() const;
  // Keeps it when the next scene is loaded.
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
