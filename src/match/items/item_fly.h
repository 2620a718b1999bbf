#pragma once

#include "match/items/item_received.h"
#include "platform/animation/animator.h"
#include "platform/loop/routine.h"

namespace ludo {

enum class EObjectiveType;
enum class RewardType;

// What an item brings, and whether another player gets it.
struct ItemGain {
  bool takenByOpponent = false;
  int value = 0, multiplierCoef = 1;
};

// From where to where an item flies, on the canvas.
struct ItemWay {
  Vec2 localPosition, targetPosition;
  Ref<Animator> targetAnimator;

  // The way from an object of the board to a widget. Without a target, it ends where it begins.
  static ItemWay Between(const SceneObject& source, const SceneObject* target, Animator* targetAnimator);
};

// The picture of an item on its way from the board to the seat that took it, over everything else on the screen. It hops up from its tile
// and then flies to its target, faster and faster. It removes itself, but only after it has arrived, because its arrival starts the effects
// at the target.
class ItemFly : public Component {
 public:
  static constexpr std::string_view AvatarBounceState = "PlayerAvatarBounce";

  // Times in seconds.
  float lifetime = 1.9F, explosionLifetime = 2;
  float moveUpDuration = 0.44F, moveTargetDelay = 0.5F, moveTargetDuration = 0.5F, accentActivationDelay = 0.14F;
  // The flight gets faster. At first it moves as if it took `accelerationRangeMax` times its duration, in the end as if it took
  // `accelerationRangeMin` times. `accelerationSpeed` is the share of this change that happens in a second.
  float accelerationSpeed = 2.2F, accelerationRangeMax = 2.2F, accelerationRangeMin = 0.7F;
  // Lengths in units of the canvas.
  float flyUpDistance = 80, flyRandomPathOffset = 190;
  float receivedEffectOffset = 76;  // from the target to the label beside it; also how far the hop swings up
  Vec2 flyControlPointDirection{0.9F, 0.5F};

  Ref<Image> icon;
  Ref<SceneObject> trailHolder, accentHolder;
  std::vector<EffectTemplate> trails, accents;  // the index is the value of the reward or objective type

  // Each of these starts its part of the motion from the beginning.
  void ActivateAccent() { Restart(accentRoutine, ShowAccentAfterDelay()); }
  void MoveToUp() { Restart(moveUpRoutine, Rise()); }
  // Does nothing for an item that an opponent has taken, because such an item only rises.
  void MoveToTarget(bool takenByOpponent);

 protected:
  // Puts the item at the start of its way, with its trail.
  void Begin(SpritePtr picture, const ItemWay& itemWay, const EffectTemplate& trail, EffectTemplate arrivalExplosion);
  // Lets a reward or an item of the race hop, with its accent effect. It then flies to its target if the user has taken it.
  void Launch(const ItemGain& itemGain, const EffectTemplate& accent);
  Vec2 LabelPosition() const { return way.targetPosition + Vec2{receivedEffectOffset, 0}; }
  // Called when the item has arrived.
  virtual void PlayReceivedRewardAnimation() = 0;

  ItemGain gain;

 private:
  void Restart(RoutineHandle& handle, Routine routine);
  Routine ShowAccentAfterDelay();
  Routine Rise();
  Routine FlyToTarget();
  Routine Expire();
  void Arrive();

  ItemWay way;
  Vec2 upPosition;
  EffectTemplate explosion;
  RoutineHandle accentRoutine, moveUpRoutine, moveTargetRoutine;
  bool flyingToAvatar = false, isUnderWay = false;
};

// The flight of a reward or a bonus.
class BoardRewardItemFly : public ItemFly {
 public:
  std::vector<BoardBonusItemEffectPair> bonusTrails;

  // A reward that the user takes flies to their avatar and shows its amount there. A reward that an opponent takes only rises.
  void Init(const ItemGain& itemGain, Template<BoardRewardItemReceived> received, EffectTemplate explosion, const ItemWay& way,
            RewardType type);
  // A bonus first backs away from its target. Then it flies there, also when an opponent has taken it, and is passed to
  // `pickedItemCallback`.
  void Init(SpritePtr bonusIcon, EffectTemplate explosion, const ItemWay& way, BoardBonusType type,
            Callback<void(BoardBonusType)> pickedItemCallback);

 private:
  void PlayReceivedRewardAnimation() override;

  RewardType rewardType{};
  BoardBonusType bonusType{};
  Template<BoardRewardItemReceived> receivedEffect;
  Callback<void(BoardBonusType)> bonusReceived;
};

// The flight of a race's item.
class LBGameBoardItemFly : public ItemFly {
 public:
  void Init(const ItemGain& itemGain, Template<LBGameBoardItemReceived> received, EffectTemplate explosion, const ItemWay& way,
            EObjectiveType objectiveType, SpritePtr iconSprite);

 private:
  void PlayReceivedRewardAnimation() override;

  Template<LBGameBoardItemReceived> receivedEffect;
};

}  // namespace ludo
