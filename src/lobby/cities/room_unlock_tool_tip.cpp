/*
 * Runs the presentation as a chain of short steps, from Init over the bar, the carousel and the
 * lock to Restore. Each step starts its successor through a timer, a callback of the carousel or
 * an event that a listener passes on, so a link that is never called halts the whole chain. The
 * steps share nextRoom and nextItem, which Init sets. What they hide or move in the lobby is put
 * back in Restore.
 */
#include "lobby/cities/room_unlock_tool_tip.h"

#include "core/ui/view_manager.h"
#include "lobby/cities/lobby_main_view_city_skeleton_controller.h"
#include "lobby/cities/lock_skeleton_controller.h"
#include "lobby/cities/room_selection.h"
#include "lobby/cities/room_selection_item.h"
#include "lobby/cities/room_unlock_listeners.h"
#include "lobby/main/lobby_main_view.h"
#include "match_ui/finish/chest_reward_open_dialog.h"
#include "platform/base/errors.h"
#include "platform/loop/time.h"
#include "platform/scene/particles.h"
#include "platform/ui/slider.h"
#include "services/sound/sound_manager.h"
#include "services/util/util.h"

namespace ludo {

void RoomUnlockToolTip::Init(std::shared_ptr<RoomData> current, std::shared_ptr<RoomData> next, Callback<void()> open,
                             Callback<void()> animationComplete, Callback<void()> finish) {
  // The cell is looked up first, so that an unknown city throws before any callback is stored or
  // any part is switched off. `next` is moved from only after the message has used it.
  nextItem = roomSelection->GetRoomUnlockItem(*next);
  if (!nextItem) throw MissingKeyError("The carousel has no city " + next->id);
  room = std::move(current);
  nextRoom = std::move(next);
  onRoomSelectionOpen = std::move(open);
  onUnlockAnimationComplete = std::move(animationComplete);
  onFinish = std::move(finish);
  for (const auto& part :
       {progressIconTooltip, fXTooltipShow, fXRoomUnlokedExplosion, fXRoomUnlokedFireworks, chestTooltip, keysTooltops, roomName})
    part->SetActive(false);
  lobbyMainView->Object().SetActive(true);
  StartRoutine(FillBar());
}

void RoomUnlockToolTip::BounceProgressBar() {
  // The bounces come at 0, 0.2 and 0.4 seconds.
  progressBarBounce->SetTrigger("Bounce1");
  After(eachBounceDelay, [this] { progressBarBounce->SetTrigger("Bounce2"); });
  After(2 * eachBounceDelay, [this] { progressBarBounce->SetTrigger("Bounce3"); });
}

Routine RoomUnlockToolTip::SlidePanelsOut() {
  // Restore puts the panels back to the positions recorded here, so the slide has to begin while
  // they stand in their usual places.
  for (Panel& panel : panels) panel.start = panel.object->LocalPosition();
  for (float moveTime = 0; moveTime < uIHidingMoveDuration;) {
    moveTime += Time::Delta();
    const float share = Clamp01(uIHidingMoveCurve.Evaluate(moveTime / uIHidingMoveDuration));
    // The lerp starts from where the panel is now, not from its start, so the shares build on each
    // other: two frames with a share of 0.5 cover three quarters of the way. A share of 1 lands on
    // the target exactly.
    for (const Panel& panel : panels) panel.object->SetLocalPosition(Lerp(panel.object->LocalPosition(), panel.start + panel.way, share));
    co_yield NextFrame();
  }
}

// --- out of the bar ---

Routine RoomUnlockToolTip::FillBar() {
  co_yield Seconds(progressDelay);
  progressBarText->SetActive(false);
  BounceProgressBar();
  for (float elapsed = 0; elapsed < progressDelay; elapsed += Time::Delta()) {
    // This too starts from the value reached so far. At 0.3 of 0.6 seconds the share is 0.5, which
    // takes a bar at 0.4 to 0.7 in one frame.
    progressBarSlider->SetValue(Lerp(progressBarSlider->Value(), 1, Clamp01(elapsed / progressDelay)));
    co_yield NextFrame();
  }
  ShowTooltip();
}

void RoomUnlockToolTip::ShowTooltip() {
  for (const auto& part : {fXTooltipShow, progressIconTooltip}) {
    part->SetPosition(progressBarIcon->Position());
    part->SetActive(true);
  }
  // The middle event gets no action, because the token's flight waits for the carousel to arrive
  // and not for the end of its own move.
  progressIconTooltip->Get<RoomUnlockRoomIconTooltipAnimationListener>()->Init(
      *nextRoom,
      {this,
       [this] {
         After(delayTooltipMove, {this, &RoomUnlockToolTip::StartMove});
       }},
      nullptr, {this, &RoomUnlockToolTip::HitLock});
}

void RoomUnlockToolTip::StartMove() {
  progressBarIcon->SetActive(false);
  progressIconTooltip->Get<Animator>()->SetTrigger("TooltipStartMove");
  HidePanels();
  Util::SetActiveWithFade(*progressBar, false, fadeDuration);
  // The carousel opens after 0.4 seconds, while the panels still slide for 1 second and the bar
  // fades for 0.5.
  After(delayScrolling, {this, &RoomUnlockToolTip::OpenCarousel});
}

// --- to the next city ---

void RoomUnlockToolTip::OpenCarousel() {
  onRoomSelectionOpen();
  nextItem->CitySkeletonAnimator().SetEnabled(true);
  nextItem->LockExplosion().SetActive(true);
  nextItem->ShowPanels(false);
  findButton->SetActive(false);
  roomSelection->NavigateToNext(nextRoom, {this, &RoomUnlockToolTip::CarouselArrived}, delayTooltipMove);
}

void RoomUnlockToolTip::CarouselArrived() {
  roomNameText->SetText(nextRoom->roomDisplayName);
  roomNameTails->color = nextRoom->themeColorPassive;
  roomNameCloth->color = nextRoom->themeColorActive;
  roomSelection->Object().Get<Animator>()->SetEnabled(false);
  After(delayTooltipFly, {this, &RoomUnlockToolTip::FlyTooltip});
}

void RoomUnlockToolTip::FlyTooltip() {
  // The target is read only now that the carousel has come to rest, because the lock moves and
  // scales with its cell. It has to be set before the trigger starts the flight.
  progressIconTooltip->Get<RoomUnlockRoomIconTooltipAnimationListener>()->AimAt(nextItem->LockedContainer().Position());
  progressIconTooltip->Get<Animator>()->SetTrigger("TooltipStartFly");
  SoundManager::Instance()->Play(SoundManager::FlyingIconToLockSoundID, false);
}

// --- the lock ---

void RoomUnlockToolTip::HitLock() {
  nextItem->FXLockParticle().Play();
  SceneObject& lock = nextItem->LockedContainer();
  lock.Get<Animator>()->SetTrigger("OpenTheLock");
  // LockOpened follows from the lock's own animation event, after the listener has swapped the
  // still lock for the skeleton.
  lock.Get<RoomUnlockLockedContainerAnimationListener>()->Init({this, &RoomUnlockToolTip::LockOpened});
  nextItem->LockSkeletonController().SetSkeletonState(LockSkeletonController::Unlocking);
  SoundManager::Instance()->Play(SoundManager::Unlocking, false);
}

void RoomUnlockToolTip::LockOpened() {
  // Both delays are 0.4 seconds, so the explosion begins together with the change of pictures. The
  // lock then takes 0.4 seconds to fade, the two city pictures 0.2.
  After(delayBigExlposion, {this, &RoomUnlockToolTip::Explode});
  After(delayLockHide, [this] {
    Util::SetActiveWithFade(nextItem->LockedContainer(), false, 2 * shortFadeDuration);
    Util::SetActiveWithFade(nextItem->LockedImage(), false, shortFadeDuration);
    Util::SetActiveWithFade(nextItem->LockedCity(), true, shortFadeDuration);
  });
}

void RoomUnlockToolTip::Explode() {
  fXRoomUnlokedExplosion->SetActive(true);
  fXRoomUnlokedFireworks->SetActive(true);
  nextItem->CitySkeletonAnimator().SetTrigger("ChangeColor");
  nextItem->CitySkeletonController().SetSkeletonState(LobbyMainViewCitySkeletonController::Idle, true);
  // Two strands run side by side from here: the name, which appears after 0.5 seconds, and
  // GiveChest, which alone leads on to the end.
  After(delayRoomName, {this, &RoomUnlockToolTip::ShowRoomName});
  StartRoutine(GiveChest());
  After(1, [this] { fXRoomUnlokedExplosion->SetActive(false); });
}

// --- the new city ---

void RoomUnlockToolTip::ShowRoomName() {
  lobbyMainView->UnlockAnimationNameDone();
  roomName->SetActive(true);
  roomName->Get<Animator>()->Play("Show100");
}

Routine RoomUnlockToolTip::GiveChest() {
  // Counted from the explosion, the chest shows at 1 second, flies at 2.2 and gives way to the
  // dialog at 3.4. The waits are the same without a chest, so the name has its time on the screen
  // either way.
  const auto chest = nextRoom->unlockReward;
  co_yield Seconds(delayChestShow);
  chestTooltip->SetActive(chest != nullptr);
  co_yield Seconds(delayChestFly);
  if (chest) chestTooltip->Get<Animator>()->SetTrigger("ChestFlyUp");
  co_yield Seconds(delayChestFly);
  onUnlockAnimationComplete();
  if (!chest) co_return Restore();
  DialogManager::Instance()->Show<ChestRewardOpenDialog>(ChestRewardOpenDialog::ConstructParameters(
      "", ChestData::GetRewardsData({chest}), "room_unlock", {this, &RoomUnlockToolTip::Restore}));
}

void RoomUnlockToolTip::Restore() {
  // FillBar hid the text, StartMove the icon and the bar, and OpenCarousel the find button. A step
  // that hides another part of the lobby needs its counterpart here.
  for (const auto& part : {progressBarText, progressBarIcon, progressBar, findButton}) part->SetActive(true);
  for (const Panel& panel : panels) panel.object->SetLocalPosition(panel.start);
  nextItem->ShowPanels(true);
  DialogManager::Instance()->Hide<ChestRewardOpenDialog>();
  ViewManager::Instance()->Change<LobbyMainView>();
  // Comes last, so that the caller finds the lobby's controls back in place.
  onFinish();
}

}  // namespace ludo
