#pragma once

#include "match/items/item_explosion.h"
#include "match/items/item_floating.h"
#include "match/items/item_fly.h"

namespace ludo {

enum class BoardTileActionType;
enum class EObjectiveType;
enum class RewardType;

// The effects of an item on the board: it floats and glitters on its tile. When a token takes it, it bursts and flies to the token's seat.
// Burst and flight are objects of their own on the canvas, so the item can be removed at once.
class ItemEffect : public Component {
 public:
  Ref<ItemFloating> animator;
  Ref<ParticleSystem> main, glow;

  // Lets the item float. Each item begins at a random point of the motion, so that they don't move in step.
  void PlayIdleAnimation();

 protected:
  template <class ColorData>
  void SetColors(const ColorData* colors) {
    if (!colors) return;
    main->SetStartColor(colors->StartColor, colors->EndColor);
    glow->SetStartColor(colors->GlowColor);
  }
};

// The effects of a reward, a rocket or a silver die.
class BoardRewardItemEffect : public ItemEffect {
 public:
  Template<BoardRewardItemExplosion> removalExplosion;
  Template<BoardRewardItemFly> ownerFly, opponentFly;
  Template<BoardRewardItemReceived> receivedEffect;
  std::vector<EffectTemplate> receivedExplosions;  // the index is the value of the `RewardType`
  std::vector<BoardBonusItemEffectPair> bonusExplosions;
  std::vector<BoardRewardItemEffectColorData> colorsMap;

  void Init(RewardType type);
  void Init(BoardBonusType type, SpritePtr icon);
  static BoardTileActionType GetBoardTileActionType(BoardBonusType type);

  // Called when a token takes the item. A bonus is passed to `pickedItemCallback` when it arrives at the seat, or at once in a scene
  // without a canvas.
  void PlayPrepareToFlyAnimation(const ItemGain& gain, SceneObject* targetTransform, Animator* targetAnimator,
                                 Callback<void(BoardBonusType)> pickedItemCallback);

 private:
  std::string_view PickUpSound(bool takenByOpponent) const;

  RewardType rewardType{};
  BoardBonusType bonusType{};
  BoardTileActionType actionType{};
  SpritePtr bonusIcon;
};

// The effects of an item of the leaderboard race.
class LBGameBoardItemEffect : public ItemEffect {
 public:
  Template<LBGameBoardItemExplosion> removalExplosion;
  Template<LBGameBoardItemFly> ownerFly, opponentFly;
  Template<LBGameBoardItemReceived> receivedEffect;
  std::vector<EffectTemplate> receivedExplosions;  // the index is the value of the `EObjectiveType`
  std::vector<LBGameBoardItemEffectColorData> colorsMap;

  void Init(EObjectiveType type, SpritePtr sprite);
  // Called when a token takes the item.
  void PlayPrepareToFlyAnimation(const ItemGain& gain, SceneObject* targetTransform, Animator* targetAnimator);

 private:
  EObjectiveType objectiveType{};
  SpritePtr iconSprite;
};

}  // namespace ludo
