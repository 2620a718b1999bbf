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
  // The values of its object that the motion changes. When two tweens change the same value, the newer tween takes it over.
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
  // Called when the motion begins. Returns the function that sets the value for a share (usually 0..1) of the motion.
  std::function<std::function<void(float)>()> begin;
  Callback<void(float)> setter;  // sets the value of a motion that has no object
  std::optional<Shake> shake;
};

// Motions computed in code, one after the other or together, in game time. A tween begins when it is made, also runs on hidden objects, and
// ends with its owner. Motions of destroyed objects are skipped. This class is only a handle: the tween goes on without it.
//
//   Tween(*this).Append(tween::MoveX(header, 0, 0.4, Ease::OutBack)).Join(tween::Fade(header, 1, 0.2)).Call({this, &Dialog::OnShown});
class Tween {
 public:
  enum class LoopKind { Restart, BackAndForth };

  // An empty handle, without a tween.
  Tween() = default;
  // Begins a tween that belongs to a component or scene object.
  explicit Tween(EngineObject& owner);

  // --- putting it together, in the frame in which it begins ---
  // Adds a motion that begins after everything added so far.
  Tween& Append(TweenStep step);
  // Adds a motion that begins together with the one added last.
  Tween& Join(TweenStep step);
  // Adds a motion that begins this many seconds after the start.
  Tween& Insert(double at, TweenStep step);
  // Adds a pause after everything added so far.
  Tween& Wait(double seconds);
  // Calls back in each loop when everything added so far is done.
  Tween& Call(Callback<void()> call);
  // Calls back once, after the last loop.
  Tween& OnEnd(Callback<void()> call);
  // Waits before the start; loops do not repeat it.
  Tween& Delay(double seconds);
  // Applies an ease to the time of the whole tween.
  Tween& SetEase(Ease ease);
  // Plays the tween this many times; -1 is for ever.
  Tween& Loop(int times, LoopKind kind = LoopKind::Restart);

  bool IsRunning() const;
  // Stops the tween where it is, without calling back. A shaken object returns to its place.
  void Kill();
  // Stops all tweens of an owner.
  static void KillAll(const EngineObject& owner);

 private:
  std::shared_ptr<internal::TweenState> state;
};

// Each motion starts from the value that its object has when the motion begins.
namespace tween {

// Moves an object to a place relative to its parent.
TweenStep Move(SceneObject& object, Vec2 to, double seconds, std::optional<Ease> ease = {});
TweenStep MoveX(SceneObject& object, float to, double seconds, std::optional<Ease> ease = {});
TweenStep MoveY(SceneObject& object, float to, double seconds, std::optional<Ease> ease = {});
// Moves an object to a place in the world.
TweenStep MoveWorld(SceneObject& object, Vec2 to, double seconds, std::optional<Ease> ease = {});
TweenStep MoveWorldY(SceneObject& object, float to, double seconds, std::optional<Ease> ease = {});
// Moves an object along a path of points in the world.
TweenStep Follow(SceneObject& object, CatmullRomPath path, double seconds, std::optional<Ease> ease = {});
TweenStep Scale(SceneObject& object, Vec2 to, double seconds, std::optional<Ease> ease = {});
TweenStep Scale(SceneObject& object, float to, double seconds, std::optional<Ease> ease = {});
// Turns an object to an angle in degrees. From 10 to 350 it turns by 340 degrees, not by 20 the other way.
TweenStep Turn(SceneObject& object, float to, double seconds, std::optional<Ease> ease = {});
// Changes the opacity of the object's canvas group or, if it has none, of its picture or text.
TweenStep Fade(SceneObject& object, float to, double seconds, std::optional<Ease> ease = {});
// Hands the numbers between `from` and `to` to a setter.
TweenStep Value(float from, float to, double seconds, Callback<void(float)> set, std::optional<Ease> ease = {});
// Shakes an object to and fro around its place, `vibrato` times a second and at most `strength` away. Each time the direction differs by up
// to `randomness` degrees. The object ends exactly where it would be without the shake, also when several shakes overlap.
TweenStep Shake(SceneObject& object, double seconds, Vec2 strength, int vibrato = 20, float randomness = 0, bool fadesOut = true);

}  // namespace tween

}  // namespace ludo
