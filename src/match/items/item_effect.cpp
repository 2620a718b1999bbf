/*
 * Starts what is seen and heard when a token takes an item from the board. Init must run first,
 * because it stores the kind of item that later selects the sound, the burst and the flight.
 * PlayPrepareToFlyAnimation then plays the sound, computes the way on the canvas once and hands it
 * to both the burst and the flight.
 */
#include "match/items/item_effect.h"

#include "data/enums/race.h"
#include "data/enums/rewards.h"
#include "data/enums/tiles.h"
#include "match/board/board_look.h"
#include "match/board/board_surroundings.h"
#include "match/items/vfx_manager.h"

namespace ludo {
namespace {

constexpr std::string_view pickedSound = "board_reward_picked", coinsSound = "claiming_game_board_reward_coins",
                           gemsSound = "claiming_game_board_reward_crystals", experienceSound = "claiming_game_board_reward_experience";

}  // namespace

// The phase counts in whole swings, so 0..1 covers the full motion.
void ItemEffect::PlayIdleAnimation() { animator->phase = ChanceOfLook(0, 1); }

// --- rewards and bonuses ---

void BoardRewardItemEffect::Init(RewardType type) {
  rewardType = type;
  actionType = BoardTileActionType::BoardReward;
  // A type without a record leaves the particles in the colours with which they were built.
  SetColors(FindRecord(colorsMap, &BoardRewardItemEffectColorData::RewardType, type));
}

void BoardRewardItemEffect::Init(BoardBonusType type, SpritePtr icon) {
  bonusType = type;
  bonusIcon = std::move(icon);
  actionType = GetBoardTileActionType(type);
}

// A type other than these two becomes None, and PlayPrepareToFlyAnimation then stops after the
// sound.
BoardTileActionType BoardRewardItemEffect::GetBoardTileActionType(BoardBonusType type) {
  if (type == BoardBonusType::SilverDice) return BoardTileActionType::SilverDice;
  return type == BoardBonusType::Rocket ? BoardTileActionType::Rocket : BoardTileActionType::None;
}

// An empty result means silence. A rocket that the user takes gets no sound here, while one taken
// by an opponent gets the plain pick-up sound.
std::string_view BoardRewardItemEffect::PickUpSound(bool takenByOpponent) const {
  if (takenByOpponent || actionType == BoardTileActionType::SilverDice) return pickedSound;
  if (actionType != BoardTileActionType::BoardReward) return {};
  if (rewardType == RewardType::Coin) return coinsSound;
  if (rewardType == RewardType::Gem) return gemsSound;
  return rewardType == RewardType::Exp ? experienceSound : pickedSound;
}

void BoardRewardItemEffect::PlayPrepareToFlyAnimation(const ItemGain& gain, SceneObject* targetTransform, Animator* targetAnimator,
                                                      Callback<void(BoardBonusType)> pickedItemCallback) {
  // The sound comes before the checks below, so it is also heard in a scene without a canvas.
  if (const std::string_view sound = PickUpSound(gain.takenByOpponent); !sound.empty()) BoardSurroundings::PlaySound(sound);
  if (actionType == BoardTileActionType::None) return;
  const bool isReward = actionType == BoardTileActionType::BoardReward;
  const VFXManager& effects = *VFXManager::Instance();
  // The bonus must take effect even if nothing can be shown. A reward makes no use of the
  // callback, so it just ends here.
  if (!effects.VFXParent()) return isReward ? void() : pickedItemCallback(bonusType);

  const ItemWay way = ItemWay::Between(Object(), targetTransform, targetAnimator);
  BoardRewardItemExplosion& explosion = *effects.CreateEffectOnCanvas(removalExplosion);
  BoardRewardItemFly& fly = *effects.CreateEffectOnCanvas(gain.takenByOpponent ? opponentFly : ownerFly);
  if (isReward) {
    explosion.Init(way.localPosition, rewardType);
    // A reward passes on its gain and its label, for the amount shown at the seat. A bonus has no
    // amount and passes the callback instead.
    fly.Init(gain, receivedEffect, EffectAt(receivedExplosions, rewardType), way, rewardType);
  } else {
    explosion.Init(way.localPosition, bonusType);
    fly.Init(bonusIcon, EffectOf(bonusExplosions, bonusType), way, bonusType, std::move(pickedItemCallback));
  }
}

// --- the race ---

void LBGameBoardItemEffect::Init(EObjectiveType type, SpritePtr sprite) {
  objectiveType = type;
  iconSprite = std::move(sprite);
  SetColors(FindRecord(colorsMap, &LBGameBoardItemEffectColorData::ObjectiveType, type));
}

void LBGameBoardItemEffect::PlayPrepareToFlyAnimation(const ItemGain& gain, SceneObject* targetTransform, Animator* targetAnimator) {
  BoardSurroundings::PlaySound(!gain.takenByOpponent && objectiveType == EObjectiveType::LeaderBoardReward ? coinsSound : pickedSound);
  const VFXManager& effects = *VFXManager::Instance();
  if (!effects.VFXParent()) return;
  const ItemWay way = ItemWay::Between(Object(), targetTransform, targetAnimator);
  effects.CreateEffectOnCanvas(removalExplosion)->Init(way.localPosition, objectiveType);
  // The gain is used twice: here it selects the look of the flight, and in Init it decides whether
  // the item flies to the seat or only rises.
  effects.CreateEffectOnCanvas(gain.takenByOpponent ? opponentFly : ownerFly)
      ->Init(gain, receivedEffect, EffectAt(receivedExplosions, objectiveType), way, objectiveType, iconSprite);
}

}  // namespace ludo
