/*
 * Presents rewards that the player has received: one kind appears and then flies to a counter, the
 * other appears in place after a level-up. Both share the parts and the entrance from
 * ACollectedRewardItem. Init must come before the rest, because it stores the reward that the
 * later steps read; InitEffects then plays the entrance. For the flying kind, MoveToTarget starts
 * the Fly routine, which ends either in Land or, when there is no place to fly to, in
 * `onTargetMissed`.
 */
#include "lobby/rewards/collected_reward_item.h"

#include <algorithm>

#include "core/theme/theme.h"
#include "data/data_manager.h"
#include "data/enums/rewards.h"
#include "data/records/user_data.h"
#include "lobby/rewards/reward_pictures.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/animation/flight_path.h"
#include "platform/loop/time.h"
#include "race/race_theme.h"
#include "screens/collections/collection_parts.h"
#include "services/sound/sound_manager.h"
#include "services/startup/scene_controller.h"
#include "services/util/util.h"

namespace ludo {

// Returns the light behind the icon, so that a caller can switch it off on its own, as the flying
// item does.
SceneObject& ACollectedRewardItem::BuildParts(SceneObject& parent) {
  using namespace theme;
  // The trail is a child of `parent` and not of the container. Landing hides the container, and
  // particles inside it would vanish at once instead of fading.
  rewardEffect = CollectedRewardEffect::Build(parent);
  rewardEffect->Object().SetActive(false);
  container = Box(parent, "Container", Size);
  SceneObject& light = Box(*container, "Light");
  Picture(light, "Rays", "ui/rays_tint", {400, 400}).color = Color::Hex(0xFFE9A0).WithAlpha(0.75F);
  Picture(light, "Glow", "fx/glow_tint", {330, 330}).color = Color::Hex(0xFFD46A).WithAlpha(0.7F);
  Animate(light, "lobby/reward_light");
  icon = Icon(*container, "Icon", "icons/coin", 184);
  shardMark = Icon(icon->Object(), "Shard", "cards/shard_common", 84);
  shardMark->Object().Rect().SetAnchoredPosition({76, -46});
  shardMark->Object().SetActive(false);
  iconAnimator = Animate(icon->Object(), "lobby/reward_icon");
  fXRewardExplosion = BuildEffect(*container, "lobby/reward_burst");
  fXRewardExplosion->SetActive(false);
  return light;
}

void ACollectedRewardItem::ShowIcon(const RewardData& reward) {
  ShowRewardIcon(*icon, reward);
  // A collectible counts as shards when it takes a positive number of them to acquire it. Other
  // rewards have the mark switched off, which also clears it when the item is reused.
  const bool isShards = reward.collectionItem && reward.collectionItem->shardsAmountToAcquire > 0;
  shardMark->Object().SetActive(isShards);
  if (isShards) shardMark->SetSprite(collections::ByRarity(&collections::RarityLook::shard).Get(reward.collectionItem->itemRarity));
}

void ACollectedRewardItem::Appear(const std::string& trigger) {
  // Off until the delayed call, so a repeated entrance doesn't begin with the burst of the last
  // one.
  fXRewardExplosion->SetActive(false);
  CallLater(RewardExplosionInvokWaitTime, {this, &ACollectedRewardItem::RewardExplosionShow});
  iconAnimator->SetTrigger(trigger);
}

CollectedRewardItem& CollectedRewardItem::Build(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "CollectedReward", Size);
  return object.Add<CollectedRewardItem>([&](CollectedRewardItem& item) {
    // The flyer moves while the outer object stays put. Fly relies on this, as it measures the
    // target in the outer object's space and sets the flyer's local position in the same space.
    item.flyer = theme::Box(object, "Flyer", Size);
    item.fXIdle = item.BuildParts(*item.flyer);
    item.fXTrail = item.rewardEffect->Object();
    item.amount = theme::Heading(*item.container, "Amount", "", 60);
    item.amount->Object().Rect().Place({0.5F, 0}, {Size.x, 80}, {0, -14});
    item.amountAnimator = theme::Animate(item.amount->Object(), "lobby/reward_amount");
  });
}

void CollectedRewardItem::Init(std::shared_ptr<RewardData> reward) {
  data = std::move(reward);
  amount->SetText("+" + Util::NumberToFormattedTextWithSpace(data->rewardValue));
  // Event currency takes its picture from the race's theme and leaves early. The trail has no
  // colours for this type, so none are looked up.
  if (data->rewardType == RewardType::EventCurrency) return UpdateLeaderBoardCurrencyIcon(PreferenceManager::GetLeaderBoardType());
  ShowIcon(*data);
  // A collection reward without an item falls through to the lookup by type, which leaves the
  // trail's colours alone.
  if (data->rewardType == RewardType::Collection && data->collectionItem)
    rewardEffect->Init(data->collectionItem->itemRarity);
  else
    rewardEffect->Init(data->rewardType);
}

void CollectedRewardItem::UpdateLeaderBoardCurrencyIcon(ELeaderBoardType type) { icon->SetSprite(RaceTheme::Of(type).Item()); }

void CollectedRewardItem::InitEffects() {
  fXTrail->SetActive(false);
  fXIdle->SetActive(true);
  Appear(showPlusRotationEventTrigger);
  amountAnimator->SetTrigger(showEventTrigger);
  SoundManager::Instance()->Play(SoundManager::RewardAppearSoundID, false);
}

void CollectedRewardItem::MoveToTarget(GetRewardEffect& target) {
  targetEffect = target;
  StartRoutine(Fly());
}

Routine CollectedRewardItem::Fly() {
  fXTrail->SetActive(true);
  fXIdle->SetActive(false);
  amount->Object().SetActive(false);
  co_yield NextFrame();  // until then, a target that has just been built has no place yet
  std::optional<Vec2> end;
  if (targetEffect)
    end = Object().Rect().ScreenToLocal(SceneController::Instance()->UICamera()->WorldToScreen(targetEffect->CenterObject()->Position()));
  if (!end) {
    container->SetActive(false);
    onTargetMissed(targetEffect.Get());
    co_return;
  }
  const Vec2 start = flyer->LocalPosition();
  // The path leaves in the direction of `flyControlPointDirection`. Its last control point lies
  // straight below the end, so the picture rises into the target from underneath.
  const BezierPath way{start, start + flyControlPointDirection * flyRandomPathOffset, *end - Vec2{0, flyRandomPathOffset}, *end};
  for (float acceleration = 0, t = 0; t < 1;) {
    acceleration = std::min(acceleration + accelerationSpeed * Time::Delta(), 1.0F);
    // The factor on the duration moves from the range's maximum to its minimum as `acceleration`
    // grows, which speeds the flight up. If the duration were 1 second, a frame of 0.02 would add
    // 0.01 at a factor of 2 and 0.04 at 0.5. The cap at 1 makes the last step end exactly on the
    // target.
    t = std::min(t + Time::Delta() / (Lerp(accelerationRangeMax, accelerationRangeMin, acceleration) * moveTargetDuration), 1.0F);
    flyer->SetLocalPosition(way.At(t));
    // Squaring `t` keeps the picture large for longer: halfway along, the scale is still 0.875.
    container->SetLocalScale(Lerp(1.0F, 0.5F, t * t));  // shrinks to the size of the counter's icon
    co_yield NextFrame();
  }
  Land();
}

void CollectedRewardItem::Land() {
  const bool isCollectible = data->rewardType == RewardType::Collection;
  SoundManager::Instance()->Play(isCollectible ? SoundManager::KeyPlacedSoundID : SoundManager::RewardPlaceSoundID, false);
  container->SetActive(false);
  rewardEffect->Stop();
  // Checked again because the target may have gone during the flight.
  if (targetEffect)
    targetEffect->Show(GetRewardCurrentValue(), data->rewardValue);
  else
    onTargetMissed(nullptr);
}

int CollectedRewardItem::GetRewardCurrentValue() const {
  const UserData& user = *DataManager::Instance()->userData;
  if (data->rewardType != RewardType::Collection) return user.GetUserRewards(data->rewardType);
  // A collection reward without an item has no count to look up, so it reports 0.
  return data->collectionItem ? user.GetUserCollectionKeyItemsCount(*data->collectionItem) : 0;
}

// Has no flyer: the parts sit directly in the object, and the returned light isn't kept because it
// stays on.
LevelUpCollectedRewardItem& LevelUpCollectedRewardItem::Build(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "LevelUpReward", Size);
  return object.Add<LevelUpCollectedRewardItem>([&](LevelUpCollectedRewardItem& item) {
    item.BuildParts(object);
    item.rewardCountText = theme::Heading(*item.container, "Amount", "", 60);
    item.rewardCountText->Object().Rect().Place({0.5F, 0}, {Size.x, 80}, {0, -14});
    item.rewardAnimator = theme::Animate(item.rewardCountText->Object(), "lobby/reward_amount");
  });
}

void LevelUpCollectedRewardItem::Init(std::shared_ptr<RewardData> reward) {
  data = std::move(reward);
  rewardCountText->SetText("+" + std::to_string(data->rewardValue));
  ShowIcon(*data);
  // Rewinds to that state, so the amount remains unseen until RewardTextShow sets the trigger.
  rewardAnimator->Rebind();  // the animator's first state has the size 0
  rewardEffect->Init(data->rewardType);
}

// The icon starts at once and the amount follows after `rewardTextInvokWaitTime`. Init has to run
// first, since it rewinds the amount's animator.
void LevelUpCollectedRewardItem::InitEffects() {
  SoundManager::Instance()->Play(SoundManager::RewardsGivenSoundID, false);
  Appear(showEventTrigger);
  CallLater(rewardTextInvokWaitTime, {this, &LevelUpCollectedRewardItem::RewardTextShow});
}

void LevelUpCollectedRewardItem::RewardTextShow() { rewardAnimator->SetTrigger(showEventTrigger); }

}  // namespace ludo
