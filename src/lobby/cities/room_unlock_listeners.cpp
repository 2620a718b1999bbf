/*
 * Turns named animation events into callbacks. Each OnCreate registers its handlers with the
 * AnimationEvents of its own object, so a listener has to sit on the object that receives the
 * events. The token's listener also takes an animated value, "flight", and moves its object along
 * the line between two stored points.
 */
#include "lobby/cities/room_unlock_listeners.h"

#include "data/records/rooms.h"
#include "platform/animation/animation_events.h"
#include "services/util/util.h"

namespace ludo {
namespace {

// `action` is a field of the listener, and is read when the event comes.
void ForwardEvent(Component& listener, std::string_view event, const Callback<void()>* action) {
  // A copy of the action taken here would miss one that is set after OnCreate.
  listener.Object().GetOrAdd<AnimationEvents>().On(event, {&listener, [action] { (*action)(); }});
}

}  // namespace

void RoomUnlockRoomIconTooltipAnimationListener::OnCreate() {
  ForwardEvent(*this, "TooltipShowed", &showed);
  ForwardEvent(*this, "TooltipMoved", &moved);
  ForwardEvent(*this, "TooltipCollided", &collided);
  // A share of 0 puts the token at `from`, 0.25 a quarter of the way along, and 1 at `to`.
  Object().Get<AnimationEvents>()->OnValue("flight", {this, [this](float share) { Object().SetPosition(Lerp(from, to, share)); }});
}

void RoomUnlockRoomIconTooltipAnimationListener::Init(const RoomData& nextRoomData, Callback<void()> roomIconTooltipShowed,
                                                      Callback<void()> roomIconTooltipMoved, Callback<void()> roomIconTooltipCollided) {
  showed = std::move(roomIconTooltipShowed);
  moved = std::move(roomIconTooltipMoved);
  collided = std::move(roomIconTooltipCollided);
  Util::ShowPicture(*icon, nextRoomData.iconSmallUrl, nextRoomData.isImageEmbedded);
}

void RoomUnlockRoomIconTooltipAnimationListener::AimAt(Vec2 target) {
  // The flight starts where the token stands at this call, so AimAt has to come just before the
  // animation begins to send "flight" values.
  from = Object().Position();
  to = target;
}

void RoomUnlockLockedContainerAnimationListener::OnCreate() {
  Object().GetOrAdd<AnimationEvents>().On("LockIsUnlocked", {this, &RoomUnlockLockedContainerAnimationListener::LockIsUnlocked});
}

void RoomUnlockLockedContainerAnimationListener::LockIsUnlocked() {
  lockSkeleton->SetActive(true);
  lockImage->SetActive(false);
  unlocked();
}

void RoomUnlockProgressBarAnimationListener::OnCreate() { ForwardEvent(*this, "ProgressBarIsFilled", &progressBarIsFilled); }

void RoomUnlockRoomScrollingAnimationListener::OnCreate() { ForwardEvent(*this, "ScrollFinished", &scrollFinished); }

void FTUECityUnlockAnimationListener::OnCreate() { ForwardEvent(*this, "KeyCollided", &keyCollided); }

}  // namespace ludo
