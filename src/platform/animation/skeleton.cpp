/*
 * Plays the animations of a jointed figure and draws its parts. `Begin` starts every animation,
 * `AdvanceAnimation` moves `time` on and raises events through `RaiseUntil`, and `Draw` works out
 * the pose for `time` afresh. `skin` and `animation` point into `data`, so a change of data must
 * set them anew, as `SetData` does through `Initialize`. Listeners may start animations in the
 * middle of an advance; the counter `begun` reveals that.
 */
#include "platform/animation/skeleton.h"

#include <algorithm>
#include <cmath>

#include "platform/base/guard.h"
#include "platform/base/log.h"
#include "platform/draw/sprite_library.h"
#include "platform/loop/time.h"

namespace ludo {

void Skeleton::SetData(std::string_view name) {
  data = SkeletonData::Get(name);
  animation = nullptr;
  Initialize();
}

void Skeleton::OnCreate() { Initialize(); }

// Without a chosen skin the first one counts. If the chosen one is missing, `skin` stays null and
// `FindPicture` uses the parts' picture names as they are.
void Skeleton::Initialize() {
  skin = nullptr;
  skinPictures.clear();
  if (!initialSkin.empty())
    SetSkin(initialSkin);
  else if (!data->Skins().empty())
    skin = &data->Skins().front();
  const SkeletonData::Animation* first = data->FindAnimation(startingAnimation);
  if (!first && !startingAnimation.empty()) Log::Error("The skeleton " + data->Name() + " has no animation \"" + startingAnimation + "\"");
  Begin(first, startingLoop, 1);
}

// An unknown name leaves the current animation running. Naming the current one starts it again
// from 0.
bool Skeleton::SetAnimation(std::string_view name, bool loop, float animationTimeScale) {
  const SkeletonData::Animation* found = data->FindAnimation(name);
  if (!found) return false;
  Begin(found, loop, animationTimeScale);
  return true;
}

const std::string& Skeleton::CurrentAnimation() const {
  static const std::string none;
  return animation ? animation->name : none;
}

void Skeleton::SetSkin(std::string_view name) {
  const SkeletonData::Skin* found = data->FindSkin(name);
  if (!found) return Log::Error("The skeleton " + data->Name() + " has no skin \"" + std::string(name) + "\"");
  skin = found;
  // The cache is keyed by the name before the skin translates it, so it would go on showing the
  // old skin's pictures.
  skinPictures.clear();
}

void Skeleton::SetPicture(std::string_view name, SpritePtr picture) {
  if (picture)
    ownPictures[std::string(name)] = std::move(picture);
  else if (auto found = ownPictures.find(name); found != ownPictures.end())
    ownPictures.erase(found);
}

void Skeleton::SetPartColor(std::string_view part, Color partColor) { partColors[std::string(part)] = partColor; }

void Skeleton::OnEnable() {
  AnimationLoop::Add(*this);
  // The time spent disabled must not count as playing time.
  updatedAt = Time::ScaledMicros();
}

void Skeleton::OnDisable() { AnimationLoop::Remove(*this); }

void Skeleton::Begin(const SkeletonData::Animation* newAnimation, bool loop, float newTimeScale) {
  animation = newAnimation;
  isLooped = loop;
  trackTimeScale = newTimeScale;
  time = 0;
  nextEvent = 0;
  updatedAt = Time::ScaledMicros();
  // Counts even a restart of the same animation, which comparing pointers would miss.
  begun++;
}

void Skeleton::AdvanceAnimation() {
  int64_t now = Time::ScaledMicros();
  double left = static_cast<double>(now - std::exchange(updatedAt, now)) * timeScale;
  // A listener may set the next animation, which then gets the rest of the frame's time. Otherwise every animation of a chain would lose
  // part of a frame. A listener could set further animations without end. So after 100 of them, the chain goes on in the next frame.
  for (int ends = 0; animation && ends < 100;) {
    const int64_t length = animation->clip.micros;
    // An animation that doesn't loop rests at its end, and `onComplete` isn't raised again.
    if (time >= length && !isLooped) return;
    const int64_t target = time + std::llround(left * trackTimeScale);
    uint32_t before = begun;
    if (!RaiseUntil(std::min(target, length))) return;
    time = std::min(target, length);
    if (target < length) return;
    // Turns the overshoot back into time before the track's own scale: at scale 2, a target 100000
    // behind the end leaves 50000 for what follows.
    left = trackTimeScale > 0 ? static_cast<double>(target - length) / trackTimeScale : 0;
    if (isLooped) time = 0, nextEvent = 0;
    ends++;
    // A copy, because a listener may replace `data`, in which the original name lives.
    std::string name = animation->name;
    Guarded("Skeleton " + data->Name(), [&] { onComplete.Raise(name); });
    if (!IsActive() || (begun == before && !isLooped)) return;
  }
}

// Raises the events up to and including `end`; needs an animation. False means that a listener
// started another one or made the skeleton inactive, so the caller must not touch `time` any more.
// `figure` keeps the data alive if a listener replaces it.
bool Skeleton::RaiseUntil(int64_t end) {
  uint32_t before = begun;
  std::shared_ptr<const SkeletonData> figure = data;
  const SkeletonData::Animation& now = *animation;
  while (nextEvent < now.clip.events.size() && now.clip.events[nextEvent].micros <= end) {
    time = now.clip.events[nextEvent].micros;
    // Moves on before the listeners run, so an event isn't raised twice when they stop the loop.
    const SkeletonEvent* event = now.events[nextEvent++];
    Guarded("Skeleton " + figure->Name(), [&] { onEvent.Raise(event); });
    if (begun != before || !IsActive()) return false;
  }
  return true;
}

// Pictures set by `SetPicture` go before those of the skin and survive a change of skin or data.
const SpritePtr& Skeleton::FindPicture(const std::string& name) {
  if (auto own = ownPictures.find(name); own != ownPictures.end()) return own->second;
  auto [place, isNew] = skinPictures.try_emplace(name);
  if (!isNew) return place->second;
  return place->second = SpriteLibrary::Packaged().Get(skin ? skin->PictureOf(name) : name);
}

void Skeleton::Draw(DrawContext& context) {
  const auto& parts = data->Parts();
  poses.assign(parts.size(), {});
  if (animation) {
    const Clip& clip = animation->clip;
    float seconds = static_cast<float>(time) / 1e6F;
    for (size_t i = 0; i < clip.tracks.size(); i++) clip.tracks[i].Apply(seconds, poses[static_cast<size_t>(animation->trackParts[i])]);
  }
  bool isInterface = Object().RectOrNone() != nullptr;
  float unit = isInterface ? 1 : 1 / Sprite::UnitsPerWorldUnit;
  // The mirroring sits in the root, so all parts follow it.
  Affine root = context.ToScreen(Object()) * Affine::From({}, 0, {flipX ? -unit : unit, unit});
  placed.resize(parts.size());
  // Parents must come before their children here, since a child reads its parent's entry in
  // `placed`. The drawing below keeps the order of `parts` instead.
  for (int index : data->FromRoot()) {
    size_t i = static_cast<size_t>(index);
    const SkeletonData::Part& part = parts[i];
    const PartPose& pose = poses[i];
    const Placed* parent = part.parent >= 0 ? &placed[static_cast<size_t>(part.parent)] : nullptr;
    placed[i].place =
        (parent ? parent->place : root) * Affine::From(part.place + pose.move, part.turn + pose.turn, part.scale * pose.scale);
    // A hidden parent hides everything below it, even a child that a track switches on.
    placed[i].isShown = (!parent || parent->isShown) && pose.active.value_or(part.isShown);
  }
  const DrawList::SortingScope sorting(context.list);
  if (!isInterface) context.list.SetSorting(layer, order);
  for (size_t i = 0; i < parts.size(); i++) {
    const std::string& picture = poses[i].picture ? *poses[i].picture : parts[i].picture;
    if (picture.empty() || !placed[i].isShown) continue;
    auto own = partColors.find(parts[i].name);
    // A track's colour goes before one from `SetPartColor`, and that before the part's own; tint
    // and the skeleton's colour multiply the result.
    Color drawn = poses[i].color.value_or(own != partColors.end() ? own->second : parts[i].color) * poses[i].tint * color;
    drawn.a *= context.alpha * poses[i].fade.value_or(1);
    // Leaves before `FindPicture`, so an invisible part doesn't fetch its picture.
    if (drawn.a <= 0) continue;
    context.list.Picture(placed[i].place * Affine::From(parts[i].pictureOffset, 0, {1, 1}), *FindPicture(picture), drawn, parts[i].blend);
  }
}

}  // namespace ludo
