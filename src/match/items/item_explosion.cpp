/*
 * Places a burst on the canvas, schedules its end and recolours its four particle systems by the
 * kind of item. Each Init looks its kind up in a table and leaves the rest to Burst.
 */
#include "match/items/item_explosion.h"

namespace ludo {

void ItemExplosion::Burst(Vec2 localPosition, const ItemExplosionColors* colors) {
  Object().SetLocalPosition(localPosition);
  Object().DestroyAfter(lifetime);
  if (!colors) return;
  main->SetStartColor(colors->StartColor, colors->EndColor);
  dotFlash->SetStartColor(colors->DotFlashColor);
  stars->SetStartColor(colors->StarsColor);
  bigStar->SetStartColor(colors->BigStarColor);
}

void BoardRewardItemExplosion::Init(Vec2 localPosition, RewardType rewardType) {
  Burst(localPosition, FindRecord(rewardsColorsMap, &BoardRewardItemExplosionColorData::RewardType, rewardType));
}

void BoardRewardItemExplosion::Init(Vec2 localPosition, BoardBonusType bonusType) {
  const auto* colors = FindRecord(bonusesColorsMap, &BoardBonusItemExplosionColorData::BoardBonusType, bonusType);
  Burst(localPosition, colors);
  // With the tables of item_look, a silver die has a colour record and gets only the recoloured
  // burst. A rocket has none, so its own particles are added to the burst's object.
  if (const EffectTemplate own = EffectOf(bonusesExplosions, bonusType); own && !colors) own.Instantiate(Object());
}

void LBGameBoardItemExplosion::Init(Vec2 localPosition, EObjectiveType objectiveType) {
  Burst(localPosition, FindRecord(colorsMap, &LBGameBoardItemExplosionColorData::ObjectiveType, objectiveType));
}

}  // namespace ludo
