/*
 * Takes a chest through its drop, its opening and its disappearance, led by the events of its
 * skeleton. InitChestOpening starts the drop, the end of the drop starts the opening, and the open
 * event calls the first callback. HideChest then removes the counter card and the chest and calls
 * the second one. Delayed steps remember the `sequence` in which they were planned, so Reset
 * cancels them by raising it.
 */
#include "match_ui/finish/post_match_chest.h"

#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "services/util/util.h"

namespace ludo {

namespace {
constexpr float ChestFadeTime = 0.15F, RaysFadeTime = 0.3F;
}

void PostMatchChest::OnCreate() {
  // Looked up once, so that ChestEvents can compare pointers instead of names.
  chestLandEvent = chestSkeleton->Data().FindEvent(ChestLanded);
  chestOpenEvent = chestSkeleton->Data().FindEvent(ChestOpened);
  chestSkeleton->onEvent.Add({this, &PostMatchChest::ChestEvents});
  chestSkeleton->onComplete.Add({this, &PostMatchChest::AnimationCompleted});
  Reset();
}

void PostMatchChest::Reset() {
  for (const auto* part : {&fXChestRaysBack, &fXChestRaysFront, &fXChestExplosion, &fXChestDustBack, &fXChestDustFront,
                           &fXCounterCardDissapear, &fXChestDissapear, &chestCounterCard})
    (*part)->SetActive(false);
  chest->SetActive(true);
  // SetAnimation ignores the animation that it played last, so without this a second chest might
  // not drop.
  currentAnimation.clear();
  // A step planned at sequence 4 does nothing once this has made it 5.
  sequence++;
}

void PostMatchChest::InitChestOpening(const std::string& feeMultiplierId, Callback<void()> onChestOpen, Callback<void()> onHide) {
  Reset();
  // Both callbacks are called without a check, so this method must run, with both of them given,
  // before the chest opens or hides.
  onChestOpenningComplete = std::move(onChestOpen);
  onChestHide = std::move(onHide);
  const auto& skins = DataManager::Instance()->configData->chestSkeletalSkinMap;
  // A stake without an entry leaves the chest with the skin it has.
  if (const std::string* skin = skins.Find(feeMultiplierId)) chestSkeleton->SetSkin(*skin);
  currentState = ChestDropping;
  SetCharacterState(currentState);
}

void PostMatchChest::After(double seconds, void (PostMatchChest::*step)()) {
  CallLater(seconds, {this, [this, step, mine = sequence] {
                        if (mine == sequence) (this->*step)();
                      }});
}

void PostMatchChest::HideChest() {
  // Both delays count from this call and do not add up.
  After(chestCounterCardDelay, &PostMatchChest::ChestCardHide);
  After(chestHideDelay, &PostMatchChest::ChestHide);
}

void PostMatchChest::SetCharacterState(std::string_view state) {
  if (state == IdleClosed)
    SetAnimation(idleClosed, true, 1);
  else if (state == ChestDropping)
    SetAnimation(droping, false, 1);
  else if (state == ChestOpening)
    SetAnimation(opening, false, 1);
  else if (state == ChestShooting)
    SetAnimation(shooting, false, 1);
  else if (state == IdleOpened)
    SetAnimation(idleOpened, true, 1);
}

void PostMatchChest::SetAnimation(const std::string& animation, bool loop, float timeScale) {
  // Setting the same animation again would start it from the beginning.
  if (animation == currentAnimation) return;
  chestSkeleton->SetAnimation(animation, loop, timeScale);
  currentAnimation = animation;
}

void PostMatchChest::ChestEvents(const SkeletonEvent* event) {
  if (event == chestLandEvent) {
    fXChestDustBack->SetActive(true);
    fXChestDustFront->SetActive(true);
    After(ChestCardShowDelay, &PostMatchChest::ChestCardShow);
  } else if (event == chestOpenEvent) {
    Util::SetActiveWithFade(*fXChestRaysBack, true, RaysFadeTime);
    fXChestRaysFront->SetActive(true);
    fXChestExplosion->SetActive(true);
    onChestOpenningComplete();
  }
}

void PostMatchChest::AnimationCompleted(std::string) {
  // Only the end of the drop leads on. The state changes before the opening starts, so the end of
  // the opening is ignored here.
  if (currentState != ChestDropping) return;
  currentState = ChestOpening;
  SetCharacterState(currentState);
}

void PostMatchChest::ChestCardShow() { chestCounterCard->SetActive(true); }

void PostMatchChest::ChestCardHide() {
  chestCounterCard->SetActive(false);
  fXCounterCardDissapear->SetActive(true);
}

void PostMatchChest::ChestHide() {
  // The vanishing effect is switched on below, so if it is active, the fades have already begun
  // and are not started again.
  if (!fXChestDissapear->IsActiveSelf()) {
    Util::SetActiveWithFade(*chest, false, ChestFadeTime);
    Util::SetActiveWithFade(*fXChestRaysBack, false, RaysFadeTime);
  }
  fXChestRaysFront->SetActive(false);
  fXChestDissapear->SetActive(true);
  onChestHide();
}

}  // namespace ludo
