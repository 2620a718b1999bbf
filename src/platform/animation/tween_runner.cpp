/*
 * Plays the running tweens in scaled game time. For each tween, `Advance` turns the time since its
 * start into a position, `MoveTo` shows the motions passed on the way there, and `RunCalls` makes
 * the calls that are due. Shakes only collect offsets meanwhile; `ShowShakes` writes them to the
 * objects after the tweens had their turn. Stopping a tween clears `isRunning`, and the list is
 * tidied after the loop.
 */
#include "platform/animation/tween_runner.h"

#include <algorithm>
#include <limits>

#include "platform/base/app_static.h"
#include "platform/base/guard.h"
#include "platform/loop/time.h"
#include "platform/ui/rect_transform.h"

namespace ludo::internal {
namespace {

using Motion = TweenState::Motion;

struct Running {
  std::vector<std::shared_ptr<TweenState>> tweens;
  uint64_t last = 0;
};
AppStatic<Running> running;

// An object that one or more shakes move: its place without them, and what they add in this frame.
struct Shaken {
  Ref<SceneObject> object;
  Vec2 rest, written, offset;
  int count = 0;
};
AppStatic<std::vector<Shaken>> shaken;

Vec2 PlaceOf(const SceneObject& object) { return object.RectOrNone() ? object.RectOrNone()->AnchoredPosition() : object.LocalPosition(); }
void SetPlace(SceneObject& object, Vec2 place) {
  object.RectOrNone() ? object.RectOrNone()->SetAnchoredPosition(place) : object.SetLocalPosition(place);
}

// A value from 0 to 1 that looks random but is always the same for the same number.
float Noise(uint64_t number) {
  number = (number + 0x9E3779B97F4A7C15U) * 0xBF58476D1CE4E5B9U;
  number = (number ^ (number >> 27)) * 0x94D049BB133111EBU;
  return static_cast<float>(number >> 40) / static_cast<float>(1 << 24);
}

Vec2 ShakeOffset(const TweenStep& step, uint64_t seed, float share) {
  const TweenStep::Shake& shake = *step.shake;
  // The turning points at both ends are zero, so fewer than two swings would show nothing. With 20
  // a second for 0.5 seconds there are 10; share 0.25 is swing 2.5, between point 2 at -0.8 and
  // point 3 at 0.7 of a fading strength.
  int swings = std::max(2, static_cast<int>(shake.vibrato * step.seconds));
  auto turningPoint = [&](int i) -> Vec2 {
    if (i <= 0 || i >= swings) return {};
    float left = shake.fadesOut ? 1 - static_cast<float>(i) / static_cast<float>(swings) : 1;
    // Depends only on the seed and `i`, because the turning points are computed anew in each frame
    // and must not jump.
    float turn = shake.randomness * (2 * Noise(seed * 1000 + static_cast<uint64_t>(i)) - 1);
    return Affine::From({}, turn, {1, 1}).Apply(shake.strength) * (i % 2 == 0 ? -left : left);
  };
  float swing = share * static_cast<float>(swings);
  int i = static_cast<int>(swing);
  return Lerp(turningPoint(i), turningPoint(i + 1), Evaluate(Ease::Smooth, swing - static_cast<float>(i)));
}

void AddShake(SceneObject& object, Vec2 offset) {
  auto found = std::find_if(shaken->begin(), shaken->end(), [&](const Shaken& one) { return one.object == &object; });
  if (found == shaken->end()) found = shaken->insert(found, {object, PlaceOf(object), PlaceOf(object)});
  found->offset += offset;
  found->count++;
}

void ShowShakes() {
  for (Shaken& one : *shaken) {
    if (!one.object) continue;
    // If other code has moved the object meanwhile, its new place becomes `rest`.
    if (Vec2 place = PlaceOf(*one.object); !(place == one.written)) one.rest = place;
    // Adding to `rest` keeps offsets from piling up: with rest 100, offset 5 gives 105, and offset
    // -3 in the next frame gives 97. Without a shake the object returns to `rest` before its entry
    // is erased.
    one.written = one.count > 0 ? one.rest + one.offset : one.rest;
    SetPlace(*one.object, one.written);
  }
  std::erase_if(*shaken, [](const Shaken& one) { return !one.object || one.count == 0; });
  for (Shaken& one : *shaken) one.offset = {}, one.count = 0;
}

}  // namespace

std::shared_ptr<TweenState> TweenRunner::Start(EngineObject& owner) {
  auto tween = std::make_shared<TweenState>();
  tween->owner = owner;
  tween->number = ++running->last;
  tween->startedAt = Time::ScaledMicros();
  running->tweens.push_back(tween);
  return tween;
}

void TweenRunner::KillAll(const EngineObject& owner) {
  for (auto& tween : running->tweens)
    if (tween->owner == &owner) tween->isRunning = false;
}

void TweenRunner::Advance() {
  auto& tweens = running->tweens;
  // The count is taken beforehand, so tweens that callbacks start wait for the next call. The
  // copied pointer keeps the state alive if the list reallocates.
  for (size_t i = 0, count = tweens.size(); i < count; i++) {
    std::shared_ptr<TweenState> tween = tweens[i];
    if (tween->isRunning && !Guarded("Tween", [&] { Advance(*tween); })) tween->isRunning = false;
  }
  std::erase_if(tweens, [](const auto& tween) { return !tween->isRunning; });
  ShowShakes();
}

void TweenRunner::Advance(TweenState& tween) {
  int64_t elapsed = Time::ScaledMicros() - tween.startedAt;
  if (!tween.owner) {
    tween.isRunning = false;
    return;
  }
  if (elapsed < 0) return;
  // Runs once for each loop that the elapsed time reaches. With length 400000, `elapsed` 900000
  // and three restarting loops, two are finished and the third shows position 100000.
  while (true) {
    bool isBackward = tween.loopKind == Tween::LoopKind::BackAndForth && tween.loop % 2 == 1;
    bool isOver = elapsed >= tween.length;
    double share = isOver ? 1 : static_cast<double>(elapsed) / static_cast<double>(tween.length);
    if (isBackward) share = 1 - share;
    double position = share * static_cast<double>(tween.length);
    if (tween.ease && share > 0 && share < 1)
      position = Evaluate(*tween.ease, static_cast<float>(share)) * static_cast<double>(tween.length);
    MoveTo(tween, position);
    // When a loop is over, the limit lies beyond its end, so each call still waiting is made.
    if (!RunCalls(tween, isOver ? (isBackward ? -1 : std::numeric_limits<double>::max()) : position, isBackward)) return;
    if (!isOver) return;

    tween.loop++;
    // Without a length `elapsed` would not go down, so such a tween ends after one pass, even if
    // it should loop for ever.
    if (tween.loop == tween.loops || tween.length == 0) {
      tween.isRunning = false;
      tween.onEnd();
      return;
    }
    elapsed -= tween.length;
    // The start moves by one length, not to the present, so the time left over counts for the next
    // loop.
    tween.startedAt += tween.length;
    for (TweenState::Call& one : tween.calls) one.isDone = false;
    if (tween.loopKind == Tween::LoopKind::Restart) Rewind(tween);
  }
}

// Shows every motion between the old and the new position, in the order in which the tween passes them. When several motions change the
// same value, each one starts where the one before it ended, and the last one decides.
void TweenRunner::MoveTo(TweenState& tween, double position) {
  double from = std::exchange(tween.position, position);
  bool isBackward = position < from;
  double low = std::min(from, position), high = std::max(from, position);
  for (size_t i = 0; i < tween.motions.size(); i++) {
    Motion& motion = tween.motions[isBackward ? tween.motions.size() - 1 - i : i];
    // The ease of a whole tween may go beyond both ends. The first and the last motion then go beyond theirs, too.
    bool isFirst = tween.ease && motion.at == 0, isLast = tween.ease && motion.end == tween.length;
    // This also catches motions that fit between two frames: from 100000 to 400000, one that lasts
    // from 200000 to 300000 is shown.
    if ((static_cast<double>(motion.at) <= high || isFirst) && (static_cast<double>(motion.end) >= low || isLast))
      Show(tween, motion, position);
  }
}

void TweenRunner::Show(TweenState& tween, Motion& motion, double position) {
  const TweenStep& step = motion.step;
  if (motion.isDropped || (!step.setter && !step.object)) return;
  double length = static_cast<double>(motion.end - motion.at), into = position - static_cast<double>(motion.at);
  float share = length > 0 ? static_cast<float>(into / length) : into >= 0 ? 1.F : 0.F;
  if (step.shake) {
    // Outside its time a shake adds nothing, and `ShowShakes` then puts the object back.
    if (share >= 0 && share < 1) AddShake(*step.object, ShakeOffset(step, tween.number, share));
    return;
  }
  if (!motion.show) {
    // Happens at the first showing only. `begin` then reads the start value, and later loops reuse
    // it because `show` stays set.
    if (!Claim(tween, step)) {
      motion.isDropped = true;
      return;
    }
    motion.show = step.begin();
  }
  // If the ease of the tween gives 1.05 of the length, a motion over the whole length gets share
  // 1.05, unless it has its own ease.
  bool mayGoBeyond = tween.ease && !step.ease && (share < 0 ? motion.at == 0 : motion.end == tween.length);
  if (!mayGoBeyond) share = Evaluate(step.ease.value_or(tween.ease ? Ease::Linear : Ease::OutQuad), share);
  motion.show(share);
}

// Stops older tweens from changing the values of this motion. Returns false when a newer tween is changing them.
bool TweenRunner::Claim(const TweenState& tween, const TweenStep& step) {
  bool isFree = true;
  for (auto& other : running->tweens) {
    if (other.get() == &tween || !other->isRunning) continue;
    for (Motion& motion : other->motions) {
      // `Move` drives 3 and `MoveX` 1. They share a bit, so a newer `MoveX` drops an older `Move`
      // that has begun, with its y.
      bool isSame = step.object ? motion.step.object == step.object && (motion.step.drives & step.drives)
                                : !motion.step.object && motion.step.setter == step.setter;
      if (!isSame || !motion.show || motion.isDropped) continue;
      if (other->number < tween.number)
        motion.isDropped = true;
      else if (other->position < static_cast<double>(motion.end) || other->loops != 1)
        isFree = false;
    }
  }
  return isFree;
}

bool TweenRunner::RunCalls(TweenState& tween, double position, bool isBackward) {
  for (size_t i = 0; i < tween.calls.size(); i++) {
    TweenState::Call& one = tween.calls[isBackward ? tween.calls.size() - 1 - i : i];
    double at = static_cast<double>(one.at);
    if (one.isDone || (isBackward ? position > at : position < at)) continue;
    one.isDone = true;
    // A copy, because the callback may add calls to this tween and so move the list.
    Callback<void()> call = one.call;
    Guarded("Tween", [&] { call(); });
    if (!tween.isRunning || !tween.owner) {
      tween.isRunning = false;
      return false;
    }
  }
  return true;
}

void TweenRunner::Rewind(TweenState& tween) {
  // Goes backwards so that the earliest motion writes last: after 0 to 10 and 10 to 20, the value
  // becomes 10 and then 0.
  for (size_t i = tween.motions.size(); i-- > 0;) {
    Motion& motion = tween.motions[i];
    if (motion.show && !motion.isDropped && (motion.step.setter || motion.step.object)) motion.show(0);
  }
  tween.position = 0;
}

}  // namespace ludo::internal
