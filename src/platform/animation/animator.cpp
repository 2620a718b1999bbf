/*
 * Moves a clip forward in game time, raises its events on the way and shows the resulting pose on
 * the parts. In each frame `AdvanceAnimation` lets `PassTime` use up the time, then
 * `TakeTransition` looks at triggers and bools, then `ShowPose` draws the result. States begin
 * through `Enter`, which increases `begun`. Code that has run listeners compares this counter with
 * its earlier value and stops if it differs, because its state and pose are then out of date.
 */
#include "platform/animation/animator.h"

#include <algorithm>
#include <cmath>

#include "platform/animation/animation_events.h"
#include "platform/base/app_static.h"
#include "platform/base/log.h"
#include "platform/loop/time.h"
#include "platform/scene/particles.h"

namespace ludo {

// Messages that were already logged, so that a mistake met in every frame fills only one line of
// the log.
static AppStatic<std::set<std::string>> told;

static void LogOnce(const std::string& text) {
  if (told->insert(text).second) Log::Error(text);
}

void Animator::SetController(std::string_view name) {
  controller = AnimatorController::Get(name);
  pulled.clear();
  bools.clear();
  Enter(controller->Entry());
  if (IsActive()) ShowPose();
}

void Animator::Play(std::string_view name, float normalizedTime) {
  int wanted = controller->Find(name);
  if (wanted < 0) return LogOnce("The animator " + controller->Name() + " has no state \"" + std::string(name) + "\"");
  // Without this, `OnEnable` would replace the wanted state with the entry state when a hidden
  // object is shown.
  beginsAnew = false;
  Enter(wanted);
  time = static_cast<int64_t>(Clamp01(normalizedTime) * static_cast<double>(Current().clip->micros));
  // Events before the starting point are skipped, but one exactly on it is still raised. Starting
  // at 0.5 of a clip of 2000000 microseconds skips those below 1000000.
  const auto& events = Current().clip->events;
  while (nextEvent < events.size() && events[nextEvent].micros < time) nextEvent++;
  if (IsActive()) ShowPose();
}

void Animator::Replay(float normalizedTime) {
  SetEnabled(true);
  Play(State(), normalizedTime);
}

void Animator::Rebind() {
  pulled.clear();
  bools.clear();
  Enter(controller->Entry());
  if (IsActive()) ShowPose();
}

const std::string& Animator::State() const { return Current().name; }

float Animator::NormalizedTime() const {
  // A clip of 2 s that has looped once and stands at 0.5 s gives 1 + 0.25 = 1.25.
  return static_cast<float>(passes) + static_cast<float>(time) / static_cast<float>(Current().clip->micros);
}

void Animator::SetTrigger(std::string_view trigger) {
  const auto& known = controller->Triggers();
  // A lost controller accepts any name, because its triggers couldn't be read. `TakeTransition`
  // then restarts its only state.
  if (!controller->IsLost() && std::none_of(known.begin(), known.end(), [&](auto& one) { return one.name == trigger; }))
    return LogOnce("The animator " + controller->Name() + " has no trigger \"" + std::string(trigger) + "\"");
  if (std::find(pulled.begin(), pulled.end(), trigger) == pulled.end()) pulled.emplace_back(trigger);
}

void Animator::ResetTrigger(std::string_view trigger) { std::erase(pulled, trigger); }

void Animator::SetBool(std::string_view name, bool on) {
  const auto& known = controller->Switches();
  if (!controller->IsLost() && std::none_of(known.begin(), known.end(), [&](auto& one) { return one.name == name; }))
    return LogOnce("The animator " + controller->Name() + " has no bool \"" + std::string(name) + "\"");
  if (on)
    bools.emplace(name);
  else if (auto found = bools.find(name); found != bools.end())
    bools.erase(found);
}

void Animator::OnEnable() {
  AnimationLoop::Add(*this);
  // Game time that passed while the animator was off must not count for the clip.
  updatedAt = Time::ScaledMicros();
  if (std::exchange(beginsAnew, false)) Enter(controller->Entry());
  ShowPose();
}

void Animator::OnDisable() {
  AnimationLoop::Remove(*this);
  // The entry state is due again only if the object itself is hidden. If just the animator is
  // switched off, state and time are kept, and empty poses give the parts their own look.
  beginsAnew = !Object().IsActive();
  if (beginsAnew) return;
  // Showing a part can run game code that begins a state. The remaining empty poses must not
  // overwrite the pose of that state.
  uint32_t before = begun;
  for (size_t i = 0; i < parts.size() && begun == before; i++) parts[i].part.Show({});
}

void Animator::AdvanceAnimation() {
  hasAdvanced = true;
  int64_t now = Time::ScaledMicros();
  double passed = static_cast<double>(now - std::exchange(updatedAt, now)) * speed;
  if (!PassTime(passed)) return;
  // Passing 0 microseconds raises the events at the very start of the new state in this same
  // frame.
  if (TakeTransition() && !PassTime(0)) return;
  ShowPose();
}

void Animator::Enter(int newState, int64_t at) {
  state = newState;
  time = at;
  nextEvent = 0;
  passes = 0;
  begun++;
  isBound = false;
  updatedAt = Time::ScaledMicros();
}

bool Animator::PassTime(double micros) {
  while (true) {
    const AnimatorController::State& now = Current();
    int64_t length = now.clip->micros;
    // With a length of 1000, `time` 900, 300 microseconds to pass and a state speed of 2, the
    // target is 1500. Events up to 1000 are raised, and (1500 - 1000) / 2 = 250 microseconds
    // remain for the next round.
    int64_t target = time + std::llround(micros * now.speed);
    if (!RaiseUntil(std::min(target, length))) return false;
    // A clip that neither loops nor has a successor rests at its end. Its events aren't repeated
    // there, because `nextEvent` isn't set back.
    if (target < length || (!now.clip->loop && now.next < 0)) {
      time = std::min(target, length);
      return true;
    }
    // The rest of the frame's time goes to the next pass or state. Otherwise every clip of a chain would lose part of a frame.
    micros = static_cast<double>(target - length) / now.speed;
    if (now.clip->loop) {
      time = 0;
      nextEvent = 0;
      passes++;
    } else {
      Enter(now.next);
    }
  }
}

bool Animator::RaiseUntil(int64_t end) {
  // Its own pointer keeps the clip alive while listeners change the state or the controller.
  const ClipPtr clip = Current().clip;
  if (clip->isLost && end == clip->micros && nextEvent == 0) return RaiseLost();
  while (nextEvent < clip->events.size() && clip->events[nextEvent].micros <= end) {
    // The event counts as raised before its listeners run. If one of them switches the animator
    // off, the event doesn't come again when the clip continues.
    const ClipEvent& event = clip->events[nextEvent++];
    time = event.micros;
    // Listeners must find the parts as they are at the moment of the event.
    if (!ShowPose() || !Raise(event)) return false;
  }
  return true;
}

bool Animator::Raise(const ClipEvent& event) {
  uint32_t before = begun;
  // For every other kind, the name is the path of a child to show, and an empty name means this
  // object.
  if (event.kind == ClipEvent::Kind::Call) {
    if (auto* events = Object().Get<AnimationEvents>()) events->Raise(event.name);
  } else if (SceneObject* child = event.name.empty() ? &Object() : Object().Find(event.name)) {
    // Particles start by themselves when they are shown.
    if (!child->IsActiveSelf())
      child->SetActive(true);
    else
      for (ParticleSystem* particles : child->GetAllInChildren<ParticleSystem>()) particles->Play();
  }
  return begun == before && IsActive();
}

// Stands in for the events of a clip that could not be read. Code that waits for one of them would wait for ever, so every event that has a
// listener and that no other clip raises is raised once.
bool Animator::RaiseLost() {
  // Set before the listeners run, so that `RaiseUntil` doesn't start this again if one of them
  // ends the loop early.
  nextEvent = 1;
  auto* events = Object().Get<AnimationEvents>();
  if (!events) return true;
  for (const std::string& name : events->Names())
    if (!controller->Calls(name) && !Raise({0, name})) return false;
  return true;
}

bool Animator::TakeTransition() {
  // Triggers are tried in the order in which they were set, and at most one transition is taken
  // per call. A trigger that has no move from the present state stays set for later.
  for (const std::string& name : pulled) {
    if (controller->IsLost()) {
      pulled.clear();
      Enter(0);
      return true;
    }
    for (const AnimatorController::Trigger& trigger : controller->Triggers()) {
      if (trigger.name != name) continue;
      for (auto [from, to] : trigger.moves) {
        // A negative `from` fits every state. The first move that fits is taken.
        if (from >= 0 && from != state) continue;
        // This erases from `pulled`, where `name` lies and over which the outer loop runs. So it
        // passes the controller's own string, and the function returns straight after.
        ResetTrigger(trigger.name);
        Enter(to);
        return true;
      }
    }
  }
  for (const AnimatorController::Switch& one : controller->Switches()) {
    bool on = bools.contains(one.name);
    // A switch acts only from its opposite end: with the bool set, `off` goes to `on`, otherwise
    // `on` goes to `off`. Any other state is left alone.
    if (state != (on ? one.off : one.on)) continue;
    Enter(on ? one.on : one.off);
    return true;
  }
  return false;
}

void Animator::Bind() {
  isBound = true;
  trackParts.clear();
  for (const Track& track : Current().clip->tracks) {
    auto found = std::find_if(parts.begin(), parts.end(), [&](const Part& one) { return one.path == track.part; });
    // If the path is new, this equals the size of `parts`, which is the index that the part gets
    // when it is added below.
    size_t index = static_cast<size_t>(found - parts.begin());
    // A known part whose object exists is kept together with its `rest` values. A fresh one would
    // take the animated look for the object's own.
    if (found == parts.end() || !found->part.Object()) {
      SceneObject* object = track.part.empty() ? &Object() : Object().Find(track.part);
      // While a screen is being built, the animated child may not exist yet. So it counts as missing only after the first frame.
      if (!object && hasAdvanced)
        LogOnce("The animator " + controller->Name() + " finds no \"" + track.part + "\" below " + Object().Name());
      // Leaves the clip unbound, so that the next `ShowPose` searches again.
      if (!object && !hasAdvanced) isBound = false;
      if (found == parts.end())
        parts.push_back({track.part, AnimatedPart(object)});
      else if (object)
        found->part = AnimatedPart(object);
    }
    trackParts.push_back(index);
  }
}

bool Animator::ShowPose() {
  if (!isBound) Bind();
  uint32_t before = begun;
  // Each known part starts with a neutral pose, also those without a track in this clip. Several
  // tracks can then fill in the same part's pose before it is shown.
  poses.assign(parts.size(), {});
  const ClipPtr clip = Current().clip;
  float seconds = static_cast<float>(time) / 1e6F;
  for (size_t i = 0; i < clip->tracks.size(); i++) clip->tracks[i].Apply(seconds, poses[trackParts[i]]);
  for (size_t i = 0; i < parts.size(); i++) {
    for (auto [name, value] : poses[i].values)
      if (SceneObject* object = parts[i].part.Object())
        if (auto* events = object->Get<AnimationEvents>()) events->SetValue(*name, value);
    // The callback of a value may have begun another state, whose pose may already be on show.
    if (begun != before) return false;
    parts[i].part.Show(poses[i]);
    // Showing or hiding a part runs game code, which may have begun another state.
    if (begun != before) return false;
  }
  return IsActive();
}

}  // namespace ludo
