#pragma once

#include <memory>
#include <vector>

#include "platform/animation/tween.h"

namespace ludo::internal {

// A tween under way. Times are microseconds of game time, counted from its start.
struct TweenState {
  struct Motion {
    TweenStep step;
    int64_t at = 0, end = 0;
    std::function<void(float)> show;  // set once the motion has begun
    bool isDropped = false;           // a later tween has taken its value over
  };
  struct Call {
    int64_t at = 0;
    Callback<void()> call;
    bool isDone = false;
  };

  Ref<EngineObject> owner;
  uint64_t number = 0;
  int64_t startedAt = 0, length = 0, lastAt = 0;
  std::vector<Motion> motions;
  std::vector<Call> calls;
  Callback<void()> onEnd;
  std::optional<Ease> ease;
  int loops = 1, loop = 0;
  Tween::LoopKind loopKind = Tween::LoopKind::Restart;
  double position = 0;  // where the motions stand, after the ease
  bool isRunning = true;
};

// Advances all tweens of the app.
class TweenRunner {
 public:
  static std::shared_ptr<TweenState> Start(EngineObject& owner);
  static void KillAll(const EngineObject& owner);
  static void Advance();

 private:
  static void Advance(TweenState& tween);
  static void MoveTo(TweenState& tween, double position);
  static void Show(TweenState& tween, TweenState::Motion& motion, double position);
  static bool RunCalls(TweenState& tween, double position, bool isBackward);
  static bool Claim(const TweenState& tween, const TweenStep& step);
  static void Rewind(TweenState& tween);
};

}  // namespace ludo::internal
