#pragma once

namespace ludo {

namespace internal {
// Links every AppStatic of the program, so that one call can reset them all.
class AppStaticBase {
 public:
  AppStaticBase();
  AppStaticBase(const AppStaticBase&) = delete;
  virtual void Reset() = 0;
  static void ResetAll();

  // Replaces the current value by `other`, which an earlier call has returned; null makes a new value. Returns the former value, which the
  // caller then owns.
  virtual void* Exchange(void* other) = 0;
  virtual void Delete(void* former) = 0;
  static AppStaticBase* First() { return first; }
  AppStaticBase* Next() const { return next; }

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
  // `make` gives the value at the start of each life. Without `make`, the value is T's default.
  explicit AppStatic(T (*make)()) : make(make) { Reset(); }
  AppStatic() : AppStatic(nullptr) {}
  ~AppStatic() { delete value; }

  T& operator*() { return *value; }
  T* operator->() { return value; }
  void Reset() override {
    delete value;  // `value` changes only afterwards, because destructors that run here may still read it
    value = make ? new T(make()) : new T();
  }
  void* Exchange(void* other) override {
    void* former = value;
    value = static_cast<T*>(other);
    if (!value) Reset();
    return former;
  }
  void Delete(void* former) override { delete static_cast<T*>(former); }

 private:
  T (*make)();
  T* value = nullptr;
};

}  // namespace ludo
