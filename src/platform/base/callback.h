#pragma once

#include <algorithm>
#include <array>
#include <atomic>
#include <cstring>
#include <functional>
#include <memory>
#include <vector>

#include "platform/base/guard.h"
#include "platform/object/engine_object.h"

namespace ludo {

namespace internal {
// Identifies the object and the function that a callback calls. For a lambda, `method` holds a number of its own, which its copies share.
struct CallTarget {
  const void* object = nullptr;
  std::array<char, 16> method{};
  friend bool operator==(const CallTarget&, const CallTarget&) = default;
};
inline uint64_t NextLambdaNumber() {
  static std::atomic<uint64_t> last{0};
  return ++last;
}
}  // namespace internal

template <class Signature>
class Callback;

// A function to call later. Callbacks can be compared, so a subscription can be found and removed again: `{this, &Shop::OnBuy}` equals
// another `{this, &Shop::OnBuy}`. Once the scene object or shared object of a callback is gone, a call does nothing. A lambda equals only
// its own copies. If the lambda uses an object, name this object as the owner of the callback: `{this, [..] {..}}`.
template <class R, class... Args>
class Callback<R(Args...)> {
 public:
  Callback() = default;
  Callback(std::nullptr_t) {}

  template <class T, class Base>
  requires std::is_base_of_v<Base, T> Callback(T* object, R (Base::*method)(Args...))
      : Callback(object, [object, method](Args... args) -> R { return (object->*method)(std::forward<Args>(args)...); }) {
    static_assert(sizeof(method) <= sizeof(target.method));
    target = {object, {}};
    std::memcpy(target.method.data(), &method, sizeof(method));
  }
  template <class T, class F>
  requires std::is_invocable_r_v<R, F&, Args...> Callback(T* owner, F function) : Callback(std::move(function)) {
    if constexpr (requires { owner->weak_from_this(); }) {
      shared = owner->weak_from_this();
      hasShared = true;
    } else if constexpr (std::is_base_of_v<EngineObject, T>) {
      object = owner;
      hasObject = true;
    }
  }
  template <class F>
  requires(!std::is_same_v<std::decay_t<F>, Callback> && std::is_invocable_r_v<R, F&, Args...>) Callback(F function)
      : call(std::move(function)) {
    if constexpr (std::is_constructible_v<bool, F&> && !std::is_empty_v<F>) {
      if (!call) return;
    }
    uint64_t number = internal::NextLambdaNumber();
    std::memcpy(target.method.data(), &number, sizeof(number));
  }

  // Whether the callback has a function, and its object still lives.
  explicit operator bool() const { return call && (!hasObject || object) && (!hasShared || !shared.expired()); }

  // Calls the function. When there is none or its object is gone, does nothing and returns R's default.
  R operator()(Args... args) const {
    std::shared_ptr<const void> alive = hasShared ? shared.lock() : nullptr;
    if (!*this) {
      if constexpr (std::is_void_v<R>)
        return;
      else
        return R{};
    }
    auto function = call;  // the callback may be replaced while it runs
    return function(std::forward<Args>(args)...);
  }

  friend bool operator==(const Callback& a, const Callback& b) { return a.target == b.target; }

 private:
  std::function<R(Args...)> call;
  internal::CallTarget target;
  Ref<EngineObject> object;
  std::weak_ptr<const void> shared;
  bool hasObject = false, hasShared = false;
};

// A list of callbacks, called in the order of subscribing. A raise calls the callbacks that are in the list when it begins. If these change
// the list, that counts from the next raise on. Subscriptions of destroyed objects end by themselves.
template <class... Args>
class Event {
 public:
  using Handler = Callback<void(Args...)>;

  // Subscribes; the same callback may be in the list several times.
  //
  // A function that has captured something needs an owner: `Add({this, [this] {...}})`. Otherwise the event would still call it when the
  // captured objects are gone.
  template <class F>
  requires(!std::is_same_v<F, Handler>) void Add(F function) {
    static_assert(std::is_empty_v<F> || std::is_pointer_v<F>, "Name the owner: Add({this, [this] {...}})");
    Add(Handler(std::move(function)));
  }
  void Add(Handler handler) {
    // Drops the listeners that no longer live before the list grows. Otherwise an event that is seldom raised would keep them all in
    // memory.
    if (handlers.size() == handlers.capacity()) DropEnded();
    handlers.push_back(std::move(handler));
  }
  // Subscribes after removing an earlier subscription of the same callback, so that it isn't called twice.
  void AddOnce(Handler handler) {
    Remove(handler);
    Add(std::move(handler));
  }
  // Removes the last subscription of this callback; does nothing when there is none.
  void Remove(const Handler& handler) {
    auto found = std::find(handlers.rbegin(), handlers.rend(), handler);
    if (found != handlers.rend()) handlers.erase(std::next(found).base());
  }
  void Clear() { handlers.clear(); }
  bool IsEmpty() const {
    return std::none_of(handlers.begin(), handlers.end(), [](const Handler& handler) { return static_cast<bool>(handler); });
  }
  // Calls all listeners. If one throws, the error passes to the caller, and the listeners after it are not called.
  void Raise(Args... args) {
    if (handlers.empty()) return;
    DropEnded();
    auto snapshot = handlers;
    for (auto& handler : snapshot) handler(args...);
  }
  // Calls all listeners. If one throws, the error is logged under `where`, and the others are still called.
  template <class Where>
  void RaiseGuarded(const Where& where, Args... args) {
    if (handlers.empty()) return;
    DropEnded();
    auto snapshot = handlers;
    for (auto& handler : snapshot) Guarded(where, [&] { handler(args...); });
  }

 private:
  void DropEnded() {
    std::erase_if(handlers, [](const Handler& handler) { return !handler; });
  }

  std::vector<Handler> handlers;
};

}  // namespace ludo
