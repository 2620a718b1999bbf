#pragma once

#include "data/records/rewards.h"
#include "platform/animation/animator.h"
#include "platform/scene/particles.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"

namespace ludo {

class ChestRewardOpenDialog;
enum class Rarity;

// A reward on a card that flies out of the chest, the more splendid the rarer it is. A bonus card hides its reward until the user has
// watched a video, and then gives it to them. Other cards only show rewards, which are given elsewhere.
class PostMatchCardWithItem : public Component {
 public:
  static constexpr const char *ShowScaleAnimation = "ShowScale", *BonusCardStartCTATrigger = "BonusCardCTA",
                              *BonusCardFlippingAnimation = "BonusCardFlipping";

  static PostMatchCardWithItem& Build(SceneObject& parent);

  // The visible part of the card, hidden until the card flies out of the chest. Only this part flies, so the card itself keeps its place in
  // the grid.
  Ref<SceneObject> container;
  Ref<Label> RewardCount;
  Ref<Image> background, shardImage, rewardImage, CollectionRewardImage, ShardRewardImage, cardFullGlareAlpha, cardFullGlareAdd;
  Ref<SceneObject> cardPresentExplosion, cardSummaryExplosion, fXCardIdleGoldBack, fXCardIdleGoldFront, fXCardPerimeter,
      fXCardIdleSilverFront, bonusCardLandingFX;
  // Its clips raise the events `OnChestRewardCardPresentExplosion`, `BonusCardFlipped` and `BonusCardLanded`.
  Ref<Animator> cardContainerAnimator;
  OrderedMap<Rarity, SpritePtr> backgrounds, shardImages;
  OrderedMap<Rarity, Color> fullGlareAlphaColors, fullGlareAddColors;
  Ref<SceneObject> newLabel;
  Color bonusCardFullGlareAlphaColor, bonusCardFullGlareAddColor;
  // The parts of a bonus card's face, and the parts that this face covers.
  Ref<SceneObject> adElements, getPrizeBackground, adIcon, cardItems, countItems;
  Ref<Button> adButton;
  Ref<ParticleSystem> stars, glareSquare, glareRectAdd, glareRectAlpha;

  std::shared_ptr<RewardData> Data;

  SceneObject& Container() const { return *container; }

  void OnCreate() override;
  void Init(const std::shared_ptr<RewardData>& data);
  void InitAdCard(const std::shared_ptr<RewardData>& data, ChestRewardOpenDialog& parentDialog);
  void AddRewardCount(int count) { UpdateRewardCount(rewardValue += count); }
  void UpdateRewardCount(int newCount);
  // Swells the card and, `time` seconds later, shows its last effects.
  void PlayCardSummaryExplosionOnEffect(float time);

 private:
  void InitCollectionItem(const CollectionItemData& item);
  void CardPresentExplosionOn();
  void CardSummaryExplosionOn();
  // Shows what belongs to the rarity of a collectible; the frame of light follows `perimeterDelay` seconds later.
  void ShowRarityEffects(double perimeterDelay);
  bool HasGoldenItem() const;
  void ShowLater(double seconds, const Ref<SceneObject>& effect);
  void OnAdRewardTap();
  static Routine GiveBonus(std::shared_ptr<RewardData> reward, Ref<PostMatchCardWithItem> card);
  void AdDismissed();
  void AdRewardReceived();
  void RevealReward();
  void BonusCardLandingFX();

  int rewardValue = 0;
  bool isAdCard = false, isNewItem = false;
  bool isAdRequested = false;                                       // true while the video runs, and for ever once its reward was given
  std::shared_ptr<bool> isGranted = std::make_shared<bool>(false);  // whether the reward was given; shared with the running video
  Ref<ChestRewardOpenDialog> chestRewardOpenDialog;
};

}  // namespace ludo
