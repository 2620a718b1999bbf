/*
 * Builds tweens: the functions in `tween` make single motions, and the methods of `Tween` place
 * them on a timeline in whole microseconds. `TweenRunner` knows the state from the moment a
 * `Tween` is made for an owner and plays what is added to it. New entries are placed by `length`
 * and `lastAt`, so the order of the calls decides the times. Adding anything needs a handle with a
 * tween.
 */
#include "platform/animation/tween.h"

#include <algorithm>
#include <cmath>

#include "platform/animation/animated_part.h"
#include "platform/animation/tween_runner.h"

namespace ludo {
namespace {

int64_t Micros(double seconds) { return std::isfinite(seconds) && seconds > 0 ? std::llround(seconds * 1e6) : 0; }

// A motion to the value `to`. It starts from the value that `get` reads when the motion begins.
template <class Get, class Set, class T>
TweenStep Between(SceneObject& object, uint8_t drives, double seconds, std::optional<Ease> ease, Get get, Set set, T to) {
  TweenStep step{object, drives, seconds, ease};
  // The start value is read when the runner calls `begin`, not when the step is made. `it` is not
  // checked here, because the runner skips motions whose object is gone. Share 1 sets `to` itself,
  // without rounding from `Lerp`.
  step.begin = [it = Ref<SceneObject>(object), get, set, to]() -> std::function<void(float)> {
    return [it, set, to, from = T(get(*it))](float share) { set(*it, share == 1 ? to : Lerp(from, to, share)); };
  };
  return step;
}

}  // namespace

Tween::Tween(EngineObject& owner) : state(internal::TweenRunner::Start(owner)) {}

Tween& Tween::Append(TweenStep step) { return Insert(static_cast<double>(state->length) / 1e6, std::move(step)); }

Tween& Tween::Join(TweenStep step) { return Insert(static_cast<double>(state->lastAt) / 1e6, std::move(step)); }

Tween& Tween::Insert(double at, TweenStep step) {
  internal::TweenState::Motion motion{std::move(step)};
  motion.at = state->lastAt = Micros(at);
  motion.end = motion.at + Micros(motion.step.seconds);
  state->length = std::max(state->length, motion.end);
  // Motions stay sorted by their begin, equal ones in the order of adding, because the later one
  // decides a shared value. After `Append` of 0.4 seconds and `Join` of 0.2, both begin at 0, and
  // the next `Append` begins at 400000.
  auto place = std::find_if(state->motions.begin(), state->motions.end(), [&](const auto& one) { return one.at > motion.at; });
  state->motions.insert(place, std::move(motion));
  return *this;
}

Tween& Tween::Wait(double seconds) {
  state->length += Micros(seconds);
  // A `Join` that follows begins at the end of the pause.
  state->lastAt = state->length;
  return *this;
}

Tween& Tween::Call(Callback<void()> call) {
  // Since `length` never shrinks, the calls lie in order of time, as `RunCalls` needs them.
  state->calls.push_back({state->length, std::move(call)});
  return *this;
}

Tween& Tween::OnEnd(Callback<void()> call) {
  state->onEnd = std::move(call);
  return *this;
}

Tween& Tween::Delay(double seconds) {
  // Puts the start into the future; the runner waits while the elapsed time is negative. Several
  // delays add up.
  state->startedAt += Micros(seconds);
  return *this;
}

Tween& Tween::SetEase(Ease ease) {
  state->ease = ease;
  return *this;
}

Tween& Tween::Loop(int times, LoopKind kind) {
  // 0 counts as one pass. The runner ends when its count of passes equals `loops`, so it does not
  // end at -1.
  state->loops = times == 0 ? 1 : times;
  state->loopKind = kind;
  return *this;
}

bool Tween::IsRunning() const { return state && state->isRunning && state->owner; }

void Tween::Kill() {
  // Only sets a mark, which `RunCalls` checks after each callback. The runner removes the tween in
  // its next `Advance`.
  if (state) state->isRunning = false;
}

void Tween::KillAll(const EngineObject& owner) { internal::TweenRunner::KillAll(owner); }

namespace tween {

TweenStep Move(SceneObject& object, Vec2 to, double seconds, std::optional<Ease> ease) {
  return Between(
      object, TweenStep::X | TweenStep::Y, seconds, ease, [](SceneObject& it) { return it.LocalPosition(); },
      [](SceneObject& it, Vec2 place) { it.SetLocalPosition(place); }, to);
}

TweenStep MoveX(SceneObject& object, float to, double seconds, std::optional<Ease> ease) {
  return Between(
      object, TweenStep::X, seconds, ease, [](SceneObject& it) { return it.LocalPosition().x; },
      [](SceneObject& it, float x) {
        // The other coordinate is read afresh each time, so that another tween can change y
        // meanwhile.
        it.SetLocalPosition({x, it.LocalPosition().y});
      },
      to);
}

TweenStep MoveY(SceneObject& object, float to, double seconds, std::optional<Ease> ease) {
  return Between(
      object, TweenStep::Y, seconds, ease, [](SceneObject& it) { return it.LocalPosition().y; },
      [](SceneObject& it, float y) {
        it.SetLocalPosition({it.LocalPosition().x, y});
      },
      to);
}

TweenStep MoveWorld(SceneObject& object, Vec2 to, double seconds, std::optional<Ease> ease) {
  return Between(
      object, TweenStep::X | TweenStep::Y, seconds, ease, [](SceneObject& it) { return it.Position(); },
      [](SceneObject& it, Vec2 place) { it.SetPosition(place); }, to);
}

TweenStep MoveWorldY(SceneObject& object, float to, double seconds, std::optional<Ease> ease) {
  return Between(
      object, TweenStep::Y, seconds, ease, [](SceneObject& it) { return it.Position().y; },
      [](SceneObject& it, float y) {
        it.SetPosition({it.Position().x, y});
      },
      to);
}

TweenStep Follow(SceneObject& object, CatmullRomPath path, double seconds, std::optional<Ease> ease) {
  TweenStep step{object, TweenStep::X | TweenStep::Y, seconds, ease};
  step.begin = [it = Ref<SceneObject>(object), path = std::move(path)]() -> std::function<void(float)> {
    return [it, path](float share) { it->SetPosition(path.At(share)); };
  };
  return step;
}

TweenStep Scale(SceneObject& object, Vec2 to, double seconds, std::optional<Ease> ease) {
  return Between(
      object, TweenStep::Scale, seconds, ease, [](SceneObject& it) { return it.LocalScale(); },
      [](SceneObject& it, Vec2 scale) { it.SetLocalScale(scale); }, to);
}

TweenStep Scale(SceneObject& object, float to, double seconds, std::optional<Ease> ease) {
  return Scale(object, Vec2{to, to}, seconds, ease);
}

TweenStep Turn(SceneObject& object, float to, double seconds, std::optional<Ease> ease) {
  return Between(
      object, TweenStep::Turn, seconds, ease, [](SceneObject& it) { return it.LocalRotation(); },
      [](SceneObject& it, float degrees) { it.SetLocalRotation(degrees); }, to);
}

TweenStep Fade(SceneObject& object, float to, double seconds, std::optional<Ease> ease) {
  // The clamp is needed because some eases go beyond their target.
  return Between(
      object, TweenStep::Look, seconds, ease, [](SceneObject& it) { return ObjectLook::GetFade(it); },
      [](SceneObject& it, float alpha) { ObjectLook::SetFade(it, Clamp01(alpha)); }, to);
}

TweenStep Value(float from, float to, double seconds, Callback<void(float)> set, std::optional<Ease> ease) {
  TweenStep step{nullptr, 0, seconds, ease};
  // Without an object, the setter tells `Claim` which motions change the same value.
  step.setter = set;
  step.begin = [from, to, set]() -> std::function<void(float)> {
    return [from, to, set](float share) { set(share == 1 ? to : Lerp(from, to, share)); };
  };
  return step;
}

TweenStep Shake(SceneObject& object, double seconds, Vec2 strength, int vibrato, float randomness, bool fadesOut) {
  // Drives nothing and has no `begin`, so it takes no value from other tweens. The runner adds its
  // offset to the object's place.
  TweenStep step{object, 0, seconds, Ease::Linear};
  step.shake = {strength, vibrato, randomness, fadesOut};
  return step;
}

}  // namespace tween

}  // namespace ludo
