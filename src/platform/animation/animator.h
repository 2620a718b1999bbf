#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "platform/animation/animated_part.h"
#include "platform/animation/animation_loop.h"
#include "platform/animation/animator_controller.h"
#include "platform/object/component.h"

namespace ludo {

// Plays clips on its object and the children below it, and raises their events on the `AnimationEvents` beside it. The controller decides
// which clip follows which; callers only set triggers and bools, or name a state. Nothing advances while the object is hidden.
//
// When the object is shown, the entry state begins. Switching off only the animator gives every part its original look; switched on again,
// the animator continues where it stopped. Parts that the current clip doesn't animate have their original look, too.
class Animator : public Component, public Animated {
 public:
  float speed = 1;

  // Changes to another set of clips: begins its entry state, and clears all triggers and bools. Also sets the first controller while the
  // object is built.
  void SetController(std::string_view name);
  const std::string& Controller() const { return controller->Name(); }

  // Begins a state at `normalizedTime` (0..1) of its length. If the object is hidden, the state begins when it is shown.
  void Play(std::string_view state, float normalizedTime = 0);
  // Switches the animator on and begins the current state anew.
  void Replay(float normalizedTime = 0);
  // Starts over as if the object had just been built, and shows the first picture at once.
  void Rebind();
  // The name of the current state.
  const std::string& State() const;
  // How many times the current state has played: 0.5 is the middle of the first time.
  float NormalizedTime() const;

  // Sets a trigger. It stays set until a change of state uses it, or `ResetTrigger` clears it.
  void SetTrigger(std::string_view trigger);
  void ResetTrigger(std::string_view trigger);
  void SetBool(std::string_view name, bool on);

  void OnEnable() override;
  void OnDisable() override;
  void AdvanceAnimation() override;

 private:
  struct Part {
    std::string path;
    AnimatedPart part;
  };

  const AnimatorController::State& Current() const { return controller->States()[static_cast<size_t>(state)]; }
  void Enter(int newState, int64_t at = 0);
  // All of these but `TakeTransition` return false when a listener of an event has begun another state meanwhile. `TakeTransition` returns
  // whether it has begun one.
  bool PassTime(double micros);
  bool RaiseUntil(int64_t end);
  bool Raise(const ClipEvent& event);
  bool RaiseLost();
  bool ShowPose();
  bool TakeTransition();
  void Bind();

  std::shared_ptr<const AnimatorController> controller = AnimatorController::Get("");
  std::vector<std::string> pulled;  // triggers that are set, in the order of setting
  std::set<std::string, std::less<>> bools;
  int state = 0;
  int64_t time = 0, updatedAt = 0;  // `time`: within this pass of the clip; `updatedAt`: game time of the last update
  size_t nextEvent = 0;
  int passes = 0;
  uint32_t begun = 0;  // grows with each state that begins
  bool beginsAnew = true;

  std::vector<Part> parts;
  std::vector<size_t> trackParts;  // for each track of the current clip, the part it moves
  std::vector<PartPose> poses;
  bool isBound = false, hasAdvanced = false;
};

}  // namespace ludo
