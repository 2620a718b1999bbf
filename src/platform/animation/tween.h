#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>

#include "platform/animation/animation_curve.h"
#include "platform/animation/ease.h"
#include "platform/animation/flight_path.h"
#include "platform/base/callback.h"
#include "platform/object/scene_object.h"

namespace ludo {

namespace internal {
struct TweenState;
}

// One motion of a tween: made by the functions in `tween`, put into order by a `Tween`.
struct TweenStep {
  // Which values of its object it drives. Where two tweens drive the same one, the tween that was made later goes on alone.
  enum Drives : uint8_t { X = 1, Y = 2, Scale = 4, Turn = 8, Look = 16 };
  struct Shake {
    Vec2 strength;
    int vibrato = 0;
    float randomness = 0;
    bool fadesOut = true;
  };

  Ref<SceneObject> object;
  uint8_t drives = 0;
  double seconds = 0;
  std::optional<Ease> ease;  // none: out quad, or linear when the whole tween has an ease of its own
  // Called when its turn comes; gives what puts the value at a share (usually 0..1) of the way.
  std::function<std::function<void(float)>()> begin;
  Callback<void(float)> setter;  // of a motion without object
  std::optional<Shake> shake;
};

// Motions computed in code, in sequence or together, in game time. It begins when it is made, runs on hidden objects too, and ends with
// its owner; a motion whose own object is gone is skipped. The object is only a handle: letting go of it changes nothing.
//
//   Tween(*this).Append(tween::MoveX(header, 0, 0.4, Ease::OutBack)).Join(tween::Fade(header, 1, 0.2)).Call({this, &Dialog::OnShown});
class Tween {
 public:
  enum class LoopKind { Restart, BackAndForth };

  // A handle of no tween.
  Tween() = default;
  // Begins a tween that belongs to a component or scene object.
  explicit Tween(EngineObject& owner);

  // --- putting it together, in the frame in which it begins ---
  // A motion after everything so far.
  Tween& Append(TweenStep step);
  // A motion that begins together with the one added last.
  Tween& Join(TweenStep step);
  // A motion at so many seconds from the start.
  Tween& Insert(double at, TweenStep step);
  // A pause after everything so far.
  Tween& Wait(double seconds);
  // Calls back when everything so far is done, in each loop.
  Tween& Call(Callback<void()> call);
  // Calls back at the very end.
  Tween& OnEnd(Callback<void()> call);
  // Waits before the start; loops do not repeat it.
  Tween& Delay(double seconds);
  // Bends the time of the whole tween.
  Tween& SetEase(Ease ease);
  // Plays it so many times; -1 is for ever.
  Tween& Loop(int times, LoopKind kind = LoopKind::Restart);

  bool IsRunning() const;
  // Stops it where it is, without calling back. A shaken object returns to its place.
  void Kill();
  // Stops all tweens of an owner.
  static void KillAll(const EngineObject& owner);

 private:
  std::shared_ptr<internal::TweenState> state;
};

// The motions. Each starts from the value that it finds when its turn comes.
namespace tween {

// Local place.
TweenStep Move(SceneObject& object, Vec2 to, double seconds, std::optional<Ease> ease = {});
TweenStep MoveX(SceneObject& object, float to, double seconds, std::optional<Ease> ease = {});
TweenStep MoveY(SceneObject& object, float to, double seconds, std::optional<Ease> ease = {});
// Place in the world.
TweenStep MoveWorld(SceneObject& object, Vec2 to, double seconds, std::optional<Ease> ease = {});
TweenStep MoveWorldY(SceneObject& object, float to, double seconds, std::optional<Ease> ease = {});
// Along a way given in world points.
TweenStep Follow(SceneObject& object, CatmullRomPath path, double seconds, std::optional<Ease> ease = {});
TweenStep Scale(SceneObject& object, Vec2 to, double seconds, std::optional<Ease> ease = {});
TweenStep Scale(SceneObject& object, float to, double seconds, std::optional<Ease> ease = {});
// To an angle in degrees, the way the numbers run.
TweenStep Turn(SceneObject& object, float to, double seconds, std::optional<Ease> ease = {});
// Opacity of its canvas group, or of its picture or text when it has none.
TweenStep Fade(SceneObject& object, float to, double seconds, std::optional<Ease> ease = {});
// Hands the numbers between `from` and `to` to a setter.
TweenStep Value(float from, float to, double seconds, Callback<void(float)> set, std::optional<Ease> ease = {});
// Throws an object to and fro around its place, `vibrato` times a second, at most `strength` away, each time turned by up to `randomness`
// degrees. It ends exactly where it would be without, also when several shakes overlap.
TweenStep Shake(SceneObject& object, double seconds, Vec2 strength, int vibrato = 20, float randomness = 0, bool fadesOut = true);

}  // namespace tween

}  // namespace ludo
