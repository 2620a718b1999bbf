#include "platform/loop/app_life.h"

namespace ludo {

AppLife::~AppLife() {
  for (auto& [one, value] : statics) one->Delete(value);
}

void AppLife::Run(const std::function<void()>& action) {
  struct Turn {
    AppLife& life;
    explicit Turn(AppLife& life) : life(life) { life.ChangePlaces(); }
    ~Turn() {
      // Its worker must not find another life's statics.
      if (Engine::Exists()) Engine::Get().WaitForWorker();
      life.ChangePlaces();
    }
  } turn(*this);
  action();
}

void AppLife::ChangePlaces() {
  for (auto* one = internal::AppStaticBase::First(); one; one = one->Next()) {
    void*& mine = statics[one];
    mine = one->Exchange(mine);
  }
  std::swap(engine, Engine::current);
  std::swap(time, Time::state);
  std::swap(tasks, internal::TaskFrame::first);
}

}  // namespace ludo
