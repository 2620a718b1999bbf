#pragma once

#include "match/items/item_records.h"
#include "platform/scene/particles.h"

namespace ludo {

enum class EObjectiveType;
enum class RewardType;

// The burst on the canvas where a token has taken an item from the board. It removes itself.
class ItemExplosion : public Component {
 public:
  float lifetime = 1.2F;
  Ref<ParticleSystem> main, dotFlash, stars, bigStar;

 protected:
  // Without `colors`, the burst keeps the colours with which it was built.
  void Burst(Vec2 localPosition, const ItemExplosionColors* colors);
};

// The burst of a reward or a bonus, in the colours of its kind.
class BoardRewardItemExplosion : public ItemExplosion {
 public:
  std::vector<BoardRewardItemExplosionColorData> rewardsColorsMap;
  std::vector<BoardBonusItemExplosionColorData> bonusesColorsMap;
  std::vector<BoardBonusItemEffectPair> bonusesExplosions;  // for bonuses that `bonusesColorsMap` lacks

  void Init(Vec2 localPosition, RewardType rewardType);
  void Init(Vec2 localPosition, BoardBonusType bonusType);
};

// The burst of a race's item, in the colours of its objective.
class LBGameBoardItemExplosion : public ItemExplosion {
 public:
  std::vector<LBGameBoardItemExplosionColorData> colorsMap;

  void Init(Vec2 localPosition, EObjectiveType objectiveType);
};

}  // namespace ludo
