/*
 * Moves the picture of a taken item across the canvas with routines that run side by side. Init
 * stores what the arrival will need, then Begin puts the item in place and starts Expire, and
 * after that the hop and the delayed flight begin. Arrive is reached only from FlyToTarget, so an
 * item that merely rises shows no label and no arrival burst. The flag isUnderWay links the flight
 * to Expire, which must not destroy the object before the arrival.
 */
#include "match/items/item_fly.h"

#include <array>

#include "core/util/geometry.h"
#include "match/items/vfx_manager.h"
#include "platform/loop/time.h"

namespace ludo {

ItemWay ItemWay::Between(const SceneObject& source, const SceneObject* target, Animator* targetAnimator) {
  const VFXManager& effects = *VFXManager::Instance();
  const Vec2 start = effects.GetLocalPositionOnCanvas(source.Position());
  return {start, target ? effects.GetPositionOnCanvas(*target) : start, targetAnimator};
}

// --- every flight ---

void ItemFly::Begin(SpritePtr picture, const ItemWay& itemWay, const EffectTemplate& trail, EffectTemplate arrivalExplosion) {
  way = itemWay;
  explosion = std::move(arrivalExplosion);
  upPosition = way.localPosition + Vec2{0, flyUpDistance};
  icon->SetSprite(std::move(picture));
  Object().SetLocalPosition(way.localPosition);
  if (trail) trail.Instantiate(*trailHolder);
  StartRoutine(Expire());
}

// Only this method sets flyingToAvatar. A bonus does not pass through here, so its arrival leaves
// the target's animator alone.
void ItemFly::Launch(const ItemGain& itemGain, const EffectTemplate& accent) {
  gain = itemGain;
  flyingToAvatar = true;
  if (accent) accent.Instantiate(*accentHolder);
  ActivateAccent();
  MoveToUp();
  MoveToTarget(gain.takenByOpponent);
}

void ItemFly::MoveToTarget(bool takenByOpponent) {
  if (takenByOpponent) return;
  // Set before the routine starts, so that Expire also waits through moveTargetDelay.
  isUnderWay = true;
  Restart(moveTargetRoutine, FlyToTarget());
}

void ItemFly::Restart(RoutineHandle& handle, Routine routine) {
  // Without this stop, two runs of Rise or FlyToTarget would both set the position.
  StopRoutine(handle);
  handle = StartRoutine(std::move(routine));
}

Routine ItemFly::ShowAccentAfterDelay() {
  co_yield Seconds(accentActivationDelay);
  accentHolder->SetActive(true);
}

Routine ItemFly::Rise() {
  // The middle point lies above the end, so the item overshoots and sinks back. With the default
  // lengths, the points are at heights 0, 156 and 80, and the hop peaks at about 105 before it
  // settles at 80.
  const std::array points{Object().LocalPosition(), upPosition + Vec2{0, receivedEffectOffset}, upPosition};
  for (float t = 0; t < 1;) {
    t += Time::Delta() / moveUpDuration;
    // A long frame can push t past 1, for example from 0.95 to 1.05. The clamp then holds the item
    // at the end of the curve.
    Object().SetLocalPosition(PointOnBezier(points, Clamp01(t)));
    co_yield NextFrame();
  }
  Object().SetLocalPosition(upPosition);
}

Routine ItemFly::FlyToTarget() {
  // This wait has to be longer than moveUpDuration, because Rise sets the position too. The start
  // of the path is read after it, where the hop has ended.
  co_yield Seconds(moveTargetDelay);
  const Vec2 start = Object().LocalPosition(), target = way.targetPosition;
  // With the default values, the item leaves towards a point 171 to the right and 95 up, and comes
  // in from 190 below the target.
  const BezierPath path{start, start + flyControlPointDirection * flyRandomPathOffset, target - Vec2{0, flyRandomPathOffset}, target};
  // By default the pace goes from 1.1 seconds for the whole path to 0.35. The change is complete
  // after 1 / 2.2 = 0.45 seconds, with about 0.69 of the path done, so the flight takes about 0.56
  // seconds.
  const float slow = accelerationRangeMax * moveTargetDuration, fast = accelerationRangeMin * moveTargetDuration;
  for (float t = 0, acceleration = 0; t < 1;) {
    acceleration = std::min(acceleration + accelerationSpeed * Time::Delta(), 1.F);
    t += Time::Delta() / Lerp(slow, fast, acceleration);
    Object().SetLocalPosition(path.At(Clamp01(t)));
    co_yield NextFrame();
  }
  Arrive();
}

void ItemFly::Arrive() {
  isUnderWay = false;
  Object().SetLocalPosition(way.targetPosition);
  if (flyingToAvatar && way.targetAnimator) {
    way.targetAnimator->SetEnabled(true);
    way.targetAnimator->Play(AvatarBounceState);
  }
  PlayReceivedRewardAnimation();
  if (SceneObject* burst = explosion ? VFXManager::Instance()->CreateEffectOnCanvas(explosion) : nullptr) {
    burst->SetLocalPosition(way.targetPosition);
    burst->DestroyAfter(explosionLifetime);
  }
  // The icon and the accent vanish at once. The trail's systems are stopped, but their objects
  // stay until Expire destroys the whole item.
  icon->Object().SetActive(false);
  accentHolder->SetActive(false);
  for (ParticleSystem* particles : trailHolder->GetAllInChildren<ParticleSystem>()) particles->Stop();
}

Routine ItemFly::Expire() {
  co_yield Seconds(lifetime);
  while (isUnderWay) co_yield NextFrame();
  Object().Destroy();
}

// --- rewards and bonuses ---

void BoardRewardItemFly::Init(const ItemGain& itemGain, Template<BoardRewardItemReceived> received, EffectTemplate explosion,
                              const ItemWay& way, RewardType type) {
  rewardType = type;
  receivedEffect = std::move(received);
  Begin(PictureOnBoard(type), way, EffectAt(trails, type), std::move(explosion));
  Launch(itemGain, EffectAt(accents, type));
}

void BoardRewardItemFly::Init(SpritePtr bonusIcon, EffectTemplate explosion, const ItemWay& way, BoardBonusType type,
                              Callback<void(BoardBonusType)> pickedItemCallback) {
  bonusType = type;
  bonusReceived = std::move(pickedItemCallback);
  // For a target above the start, the hop is turned downwards, so 96 becomes -96. This must come
  // before Begin, which computes upPosition from it.
  if (way.localPosition.y < way.targetPosition.y) flyUpDistance = -flyUpDistance;
  Begin(std::move(bonusIcon), way, EffectOf(bonusTrails, type), std::move(explosion));
  MoveToUp();
  MoveToTarget(false);
}

void BoardRewardItemFly::PlayReceivedRewardAnimation() {
  // A bonus flight has no receivedEffect, because only the Init for rewards sets it, so no label
  // follows the callback.
  bonusReceived(bonusType);
  if (auto* label = receivedEffect ? VFXManager::Instance()->CreateEffectOnCanvas(receivedEffect) : nullptr)
    label->Init(LabelPosition(), gain.value, gain.multiplierCoef, rewardType);
}

// --- the race ---

void LBGameBoardItemFly::Init(const ItemGain& itemGain, Template<LBGameBoardItemReceived> received, EffectTemplate explosion,
                              const ItemWay& way, EObjectiveType objectiveType, SpritePtr iconSprite) {
  receivedEffect = std::move(received);
  Begin(std::move(iconSprite), way, EffectAt(trails, objectiveType), std::move(explosion));
  Launch(itemGain, EffectAt(accents, objectiveType));
}

void LBGameBoardItemFly::PlayReceivedRewardAnimation() {
  if (auto* label = VFXManager::Instance()->CreateEffectOnCanvas(receivedEffect))
    label->Init(LabelPosition(), gain.value, gain.multiplierCoef);
}

}  // namespace ludo
