#include "platform/loop/app_life.h"

namespace ludo {

AppLife::~AppLife() {
  for (auto& [one, value] : statics) one->Delete(value);
}

void AppLife::Run(const std::function<void()>& action) {
  struct Turn {
    AppLife& life;
    explicit Turn(AppLife& life) : life(life) { life.ChangePlaces(); }
    ~Turn() { life.ChangePlaces(); }
  } turn(*this);
  action();
}

void AppLife::ChangePlaces() {
  // Waits until the worker is idle, because it must not see the statics of another life.
  if (Engine::Exists()) Engine::Get().WaitForWorker();
  // Adds the statics that are new since the last time: a static inside a function is only made when the function first runs.
  auto* const newestKnown = statics.empty() ? nullptr : statics.front().place;
  auto position = statics.begin();
  for (auto* one = internal::AppStaticBase::First(); one != newestKnown; one = one->Next())
    position = statics.insert(position, {one, nullptr}) + 1;
  for (Kept& kept : statics) kept.value = kept.place->Exchange(kept.value);
  std::swap(engine, Engine::current);
  std::swap(time, Time::state);
  std::swap(tasks, internal::TaskFrame::first);
}

}  // namespace ludo
