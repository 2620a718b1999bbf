/*
 * Runs a reward card from the moment it gets its reward until its last effects, including the
 * video that unlocks a bonus card. Init or InitAdCard fills the face, and events from the
 * animator's clips then switch on the effects and turn a bonus card over. A tap on a bonus card
 * requests a video, GiveBonus stores the reward, and the flipping clip leads to RevealReward.
 * `isAdRequested` blocks further taps, while the shared `isGranted` keeps one card from giving its
 * reward twice.
 */
#include "match_ui/finish/post_match_card_with_item.h"

#include "core/localisation/localization_service.h"
#include "core/ui/toast_message_manager.h"
#include "data/data_manager.h"
#include "data/enums/items.h"
#include "data/enums/rewards.h"
#include "data/records/user_data.h"
#include "match_ui/finish/chest_reward_open_dialog.h"
#include "platform/animation/animation_events.h"
#include "platform/base/guid.h"
#include "services/ads/ads_manager.h"
#include "services/ads/video_ad_service.h"
#include "services/analytics/analytic_events.h"
#include "services/util/util.h"

namespace ludo {
namespace {

// Shows the reward's picture. Rewards such as keys and emojis contain no picture, so it is loaded by its address.
void ShowIcon(Image& image, const RewardData& reward) {
  image.Object().SetActive(true);
  if (reward.icon) return image.SetSprite(reward.icon);
  if (reward.collectionItem) Util::ShowPicture(image, reward.collectionItem->ImageUrl, reward.collectionItem->IsEmbedded);
}

}  // namespace

void PostMatchCardWithItem::OnCreate() {
  // The gold light behind the card and the perimeter are built visible, so they would shine from
  // the start if they were not hidden here.
  for (const auto* effect : {&fXCardIdleGoldBack, &fXCardIdleGoldFront, &fXCardPerimeter, &fXCardIdleSilverFront})
    (*effect)->SetActive(false);
  // The handlers are attached to the animator's own object. Their names must match the events in
  // the clips exactly, or the effects and the reveal never come.
  auto& events = cardContainerAnimator->Object().GetOrAdd<AnimationEvents>();
  events.On("OnChestRewardCardPresentExplosion", {this, &PostMatchCardWithItem::CardPresentExplosionOn});
  events.On("BonusCardFlipped", {this, &PostMatchCardWithItem::RevealReward});
  events.On("BonusCardLanded", {this, &PostMatchCardWithItem::BonusCardLandingFX});
}

void PostMatchCardWithItem::Init(const std::shared_ptr<RewardData>& data) {
  Data = data;
  const RewardType type = data->rewardType;
  // Other types show no picture, only their count. A collection reward must have its
  // `collectionItem`, which is used without a check.
  if (type == RewardType::Coin || type == RewardType::Gem || type == RewardType::Exp)
    ShowIcon(*rewardImage, *data);
  else if (type == RewardType::Collection)
    InitCollectionItem(*data->collectionItem);
  // Kept as a running total for AddRewardCount: a card of 5 that gets 3 more shows "+8".
  rewardValue = data->rewardValue;
  UpdateRewardCount(rewardValue);
}

void PostMatchCardWithItem::InitCollectionItem(const CollectionItemData& item) {
  const Rarity rarity = item.itemRarity;
  // The current sprite is the fallback for a rarity that has no background of its own.
  background->SetSprite(backgrounds.Get(rarity, background->Sprite()));
  const Color alphaColor = fullGlareAlphaColors.Get(rarity), addColor = fullGlareAddColors.Get(rarity);
  stars->SetStartColor(alphaColor, colors::White);
  glareSquare->SetStartColor(addColor);
  glareRectAdd->SetStartColor(addColor);
  glareRectAlpha->SetStartColor(alphaColor);
  // InitAdCard gives the full glare of a bonus card one colour for all rarities, so the rarity's
  // colour is set only on other cards.
  if (!isAdCard) {
    cardFullGlareAlpha->color = alphaColor;
    cardFullGlareAdd->color = addColor;
  }
  if (auto userItem = DataManager::Instance()->userData->GetUserCollectionItem(item, item.type)) {
    // Must be read before the item is marked as seen, or no item would ever count as new. The
    // result is kept in a field because a bonus card shows its label only in RevealReward.
    isNewItem = !userItem->isSeen;
    userItem->SetItemSeen();
  }
  newLabel->SetActive(isNewItem && !isAdCard);
  // A key has a picture of its own. Any other collectible is shown as a shard, with a small shard
  // in the colour of its rarity beside it.
  if (item.type == CollectionItemType::Key) return ShowIcon(*CollectionRewardImage, *Data);
  ShowIcon(*ShardRewardImage, *Data);
  shardImage->SetSprite(shardImages.Get(rarity));
  shardImage->Object().SetActive(true);
}

void PostMatchCardWithItem::InitAdCard(const std::shared_ptr<RewardData>& data, ChestRewardOpenDialog& parentDialog) {
  // Must be set before Init, because InitCollectionItem reads it to choose the glare and to hold
  // back the "new" label.
  isAdCard = true;
  chestRewardOpenDialog = parentDialog;
  Init(data);
  background->Object().SetActive(false);
  cardItems->SetActive(false);
  countItems->SetActive(false);
  newLabel->SetActive(false);
  adElements->SetActive(true);
  adIcon->SetActive(false);
  adButton->onClick.Add({this, &PostMatchCardWithItem::OnAdRewardTap});
  cardFullGlareAlpha->color = bonusCardFullGlareAlphaColor;
  cardFullGlareAdd->color = bonusCardFullGlareAddColor;
}

void PostMatchCardWithItem::UpdateRewardCount(int newCount) { RewardCount->SetText("+" + std::to_string(newCount)); }

void PostMatchCardWithItem::PlayCardSummaryExplosionOnEffect(float time) {
  cardContainerAnimator->Play(ShowScaleAnimation);
  CallLater(time, {this, &PostMatchCardWithItem::CardSummaryExplosionOn});
}

// Compares by the order of the enum, so Epic and whatever ranks above it count as golden.
bool PostMatchCardWithItem::HasGoldenItem() const {
  return Data && Data->rewardType == RewardType::Collection && Data->collectionItem->itemRarity >= Rarity::Epic;
}

void PostMatchCardWithItem::ShowLater(double seconds, const Ref<SceneObject>& effect) {
  // The callback holds its own copy of the Ref, since the parameter is only a reference and the
  // callback runs after this method has returned.
  CallLater(seconds, {this, [effect] { effect->SetActive(true); }});
}

void PostMatchCardWithItem::ShowRarityEffects(double perimeterDelay) {
  // Golden collectibles get both gold layers at once and the perimeter later, and Rare ones get
  // silver. Lower rarities and other rewards get no light here.
  if (HasGoldenItem()) {
    fXCardIdleGoldBack->SetActive(true);
    fXCardIdleGoldFront->SetActive(true);
    ShowLater(perimeterDelay, fXCardPerimeter);
  } else if (Data && Data->rewardType == RewardType::Collection && Data->collectionItem->itemRarity == Rarity::Rare) {
    fXCardIdleSilverFront->SetActive(true);
  }
}

void PostMatchCardWithItem::CardPresentExplosionOn() {
  cardPresentExplosion->SetActive(true);
  // A bonus card takes the silver light whatever it holds, so this light does not give away the
  // rarity. RevealReward switches it off again.
  if (!isAdCard) return ShowRarityEffects(1);
  adIcon->SetActive(true);
  fXCardIdleSilverFront->SetActive(true);
  cardContainerAnimator->SetTrigger(BonusCardStartCTATrigger);
}

void PostMatchCardWithItem::CardSummaryExplosionOn() {
  cardSummaryExplosion->SetActive(true);
  ShowRarityEffects(0.5);
}

void PostMatchCardWithItem::OnAdRewardTap() {
  if (isAdRequested) return;
  // The card may be removed while the video still plays. The player must get the reward even then, so its callback belongs to no scene
  // object.
  const Ref<PostMatchCardWithItem> card = this;
  // The reward and the flag are shared pointers and stay alive without the card. The card is held
  // by a Ref, which is checked before each use because the card may be gone.
  const auto onReward = [card, reward = Data, wasGranted = isGranted] {
    // `exchange` returns the old value, so a second call ends here. The flag is set before
    // GiveBonus starts, so a dismissal that arrives while the routine still waits already finds
    // the reward granted.
    if (std::exchange(*wasGranted, true)) return;
    AnalyticEvents::SendEvent(AnalyticEvents::MonAdCompleted);
    // Started on the service and not on the card, because removing the card must not stop the
    // routine.
    VideoAdService::Instance()->StartRoutine(GiveBonus(reward, card));
  };
  const auto onDisplay = [] { AnalyticEvents::SendEvent(AnalyticEvents::MonAdStarted); };
  const auto onDismiss = [card] {
    AnalyticEvents::SendEvent(AnalyticEvents::MonAdClosed);
    if (card) card->AdDismissed();
  };
  const auto onFailure = [card] {
    if (!card) return;
    card->AdDismissed();
    ToastMessageManager::Instance()->ShowToastMassage(LocalizationService::NoAdsAvailable);
  };
  // False means that no video was started, which leaves the button open for another try.
  isAdRequested = VideoAdService::Instance()->ShowAd(true, {onDisplay, onDismiss, onReward, onFailure}, AdPlacements::PostMatchRewarded,
                                                     &AdsManager::OnAdRevenuePaid);
  if (!isAdRequested) ToastMessageManager::Instance()->ShowToastMassage(LocalizationService::NoAdsAvailable);
}

// Gives the reward once the player's record is loaded. After a long break, the app restarts while the video still runs, and a reward that
// is given before the record is loaded again would be lost.
Routine PostMatchCardWithItem::GiveBonus(std::shared_ptr<RewardData> reward, Ref<PostMatchCardWithItem> card) {
  while (!DataManager::Instance()->IsLoadingSceneCompleted) co_yield NextFrame();
  DataManager& data = *DataManager::Instance();
  data.Receive("bonus-" + NewGuid(), {reward});
  data.ShowInLobby({reward});
  // Comes last and only if the card still exists. When it has been removed, the reward is stored
  // all the same and only the animation is missing.
  if (card) card->AdRewardReceived();
}

// Closing the video without a reward makes the button usable again. Once the reward is granted,
// the card stays locked.
void PostMatchCardWithItem::AdDismissed() { isAdRequested = *isGranted; }

void PostMatchCardWithItem::AdRewardReceived() {
  // Locks the card again in case the dismissal came before the reward and had opened it.
  isAdRequested = true;
  cardContainerAnimator->Play(BonusCardFlippingAnimation);
  adIcon->SetActive(false);
  getPrizeBackground->SetActive(false);
}

// Runs when the flipping clip raises its event, and brings back what InitAdCard had hidden. The
// dialog is told last, when the face is complete.
void PostMatchCardWithItem::RevealReward() {
  adElements->SetActive(false);
  fXCardIdleSilverFront->SetActive(false);
  background->Object().SetActive(true);
  newLabel->SetActive(isNewItem);
  countItems->SetActive(true);
  cardItems->SetActive(true);
  if (chestRewardOpenDialog) chestRewardOpenDialog->AdRewardShown();
}

void PostMatchCardWithItem::BonusCardLandingFX() {
  bonusCardLandingFX->SetActive(true);
  fXCardIdleGoldBack->SetActive(true);
  fXCardIdleGoldFront->SetActive(true);
  // The gold light appears on landing for any reward, but the perimeter still needs a golden item.
  if (HasGoldenItem()) ShowLater(0.5, fXCardPerimeter);
}

}  // namespace ludo
