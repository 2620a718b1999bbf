#include "platform/animation/animation_loop.h"

#include <utility>
#include <vector>

#include "platform/animation/tween_runner.h"
#include "platform/base/app_static.h"
#include "platform/base/class_name.h"
#include "platform/base/guard.h"
#include "platform/loop/engine.h"
#include "platform/scene/particles.h"

namespace ludo {
namespace {

using List = std::vector<Ref<Animated>>;
AppStatic<List> figures, particles;
AppStatic<bool> isStarted;

List& ListFor(Animated& one) { return dynamic_cast<ParticleSystem*>(&one) ? *particles : *figures; }

void Advance(List& list) {
  // An animation that is added during this loop has begun in this frame, so it needn't advance yet.
  for (size_t i = 0, count = list.size(); i < count; i++)
    if (Animated* one = list[i].Get()) Guarded([&] { return ClassNameOf(*one); }, [&] { one->AdvanceAnimation(); });
  std::erase(list, nullptr);
}

}  // namespace

void AnimationLoop::Start(Engine& engine) {
  if (std::exchange(*isStarted, true)) return;
  engine.AddHook(FrameStep::Animation, [] {
    Advance(*figures);
    internal::TweenRunner::Advance();
    Advance(*particles);
  });
}

void AnimationLoop::Add(Animated& one) { ListFor(one).push_back(one); }

void AnimationLoop::Remove(Animated& one) {
  // The entry is only cleared, not erased, because `Advance` may be going through the list.
  for (Ref<Animated>& entry : ListFor(one))
    if (entry == &one) entry = nullptr;
}

}  // namespace ludo
