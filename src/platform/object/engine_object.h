#pragma once

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <type_traits>
#include <typeinfo>
#include <utility>

namespace ludo {

class EngineObject;

namespace internal {
// Tells the handles of an object whether it still exists. Deleted when the object and its last handle are gone.
struct Life {
  EngineObject* object;
  std::atomic<uint32_t> holders{1};

  void Hold() { holders.fetch_add(1, std::memory_order_relaxed); }
  void Release() {
    if (holders.fetch_sub(1, std::memory_order_acq_rel) == 1) delete this;
  }
};
[[noreturn]] void ThrowNone(const std::type_info& type);
}  // namespace internal

// Base of scene objects and components. Destroying one only marks it: handles (`Ref`) then read as none, but its memory stays until the
// frame is over and none of its coroutines runs any more. So no callback ever uses freed memory.
class EngineObject {
 public:
  EngineObject() : life(new internal::Life{this}) {}
  EngineObject(const EngineObject&) = delete;
  EngineObject& operator=(const EngineObject&) = delete;
  virtual ~EngineObject();

  bool IsDestroyed() const { return life->object == nullptr; }

 protected:
  void MarkDestroyed() { life->object = nullptr; }

 private:
  template <class T>
  friend class Ref;
  friend class Keep;
  friend class Engine;
  internal::Life* life;
  std::atomic<int> pins{0};
};

// Keeps the memory of an object from being freed, even when the object is destroyed meanwhile. A coroutine that is a member function holds
// a Keep of its object.
class Keep {
 public:
  Keep() = default;
  explicit Keep(const EngineObject& object) : object(const_cast<EngineObject*>(&object)) { this->object->pins++; }
  Keep(Keep&& other) noexcept : object(std::exchange(other.object, nullptr)) {}
  Keep& operator=(Keep&& other) noexcept {
    std::swap(object, other.object);
    return *this;
  }
  ~Keep() {
    if (object) object->pins--;
  }

 private:
  EngineObject* object = nullptr;
};

// A handle to a scene object, a component, or an interface that a component implements. It reads as none once its object is destroyed;
// using it then throws NoneError, which the loop logs. Store a Ref in fields and captures, never a raw pointer.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T& object) : Ref(&object) {}
  Ref(T* object) : pointer(object), life(object ? LifeOf(*object) : nullptr) {
    if (life) life->Hold();
  }
  Ref(const Ref& other) : pointer(other.pointer), life(other.life) {
    if (life) life->Hold();
  }
  Ref(Ref&& other) noexcept : pointer(std::exchange(other.pointer, nullptr)), life(std::exchange(other.life, nullptr)) {}
  template <class U>
  requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>) Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.Get())) {}
  Ref& operator=(Ref other) noexcept {
    std::swap(pointer, other.pointer);
    std::swap(life, other.life);
    return *this;
  }
  ~Ref() {
    if (life) life->Release();
  }

  // The object; null when there is none or it is destroyed.
  T* Get() const { return life && life->object ? pointer : nullptr; }
  explicit operator bool() const { return Get() != nullptr; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    T* object = Get();
    if (!object) internal::ThrowNone(typeid(Ref));
    return *object;
  }
  friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
  friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }
  friend bool operator==(const Ref& a, std::nullptr_t) { return a.Get() == nullptr; }

 private:
  static internal::Life* LifeOf(const T& object) {
    if constexpr (std::is_base_of_v<EngineObject, T>)
      return static_cast<const EngineObject&>(object).life;
    else
      return dynamic_cast<const EngineObject&>(object).life;
  }

  T* pointer = nullptr;
  internal::Life* life = nullptr;
};

}  // namespace ludo
