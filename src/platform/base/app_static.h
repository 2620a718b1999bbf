#pragma once

#include <optional>
#include <type_traits>

namespace ludo {

namespace internal {
// Links every AppStatic of the program, so that one call can reset them all.
class AppStaticBase {
 public:
  AppStaticBase();
  AppStaticBase(const AppStaticBase&) = delete;
  virtual void Reset() = 0;
  static void ResetAll();

 protected:
  ~AppStaticBase() = default;

 private:
  AppStaticBase* next;
  static AppStaticBase* first;
};
}  // namespace internal

// Class-wide state of the game: a static that starts anew with each app life, so that many lives fit into one test process.
// Declare every mutable static this way: `inline static AppStatic<std::vector<std::string>> previousViewNames;`
template <class T>
class AppStatic final : public internal::AppStaticBase {
 public:
  // `make` gives the value at the start of each life; without it the value is T's default.
  explicit AppStatic(T (*make)()) : make(make) { Reset(); }
  AppStatic() : AppStatic(nullptr) {}

  T& operator*() { return *value; }
  T* operator->() { return &*value; }
  void Reset() override {
    if constexpr (std::is_move_constructible_v<T>) {
      if (make) {
        value.emplace(make());
        return;
      }
    }
    value.emplace();
  }

 private:
  T (*make)();
  std::optional<T> value;
};

}  // namespace ludo
