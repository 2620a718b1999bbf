/*
 * Plays the effects for a change of the stake on the chest, on its badge and along the row of
 * stakes. The three work alike: a step first hides what the last one left, then colours the
 * upgrade or downgrade effect for the new stake, and then shows it if that stake is unlocked. The
 * chest and the badge add a movement of their own. Colours and sizes come from lists that are read
 * by the position of the stake.
 */
#include "screens/setup/multiplier_effects.h"

#include <algorithm>

#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "screens/setup/fee_multiplier_item.h"

namespace ludo {

namespace {

// A configuration may have more stakes than the maps have entries. The further stakes use the last entry.
template <class T>
const T& AtPosition(const std::vector<T>& map, size_t position) {
  // With three entries, position 1 gives the second entry and position 5 the third. The list must
  // not be empty, because size() - 1 would then wrap round to a huge number and no longer limit
  // the position.
  return map[std::min(position, map.size() - 1)];
}

// The name must be that of a child in the effect file which carries a particle system, since the
// result is used without a check.
ParticleSystem& SystemOf(const Component& effect, std::string_view name) { return *effect.Object().Find(name)->Get<ParticleSystem>(); }

}  // namespace

// Colours the parts before the effect is switched on, so that its first particles already have the
// new colours.
void MultiplierChestUpgradeEffect::SetColors(const MultiplierChestColorData& colorData) {
  SystemOf(*this, "buttonFlash").SetStartColor(colorData.ButtonFlash);
  SystemOf(*this, "fastParticles").SetStartColor(colorData.FastParticlesStart, colorData.FastParticlesEnd);
  SystemOf(*this, "motionTrail").SetStartColor(colorData.MotionTrail);
  SystemOf(*this, "motionTrailBack").SetStartColor(colorData.MotionTrailBack);
  SystemOf(*this, "lightningFlow").SetStartColor(colorData.LightningFlowStart, colorData.LightningFlowEnd);
}

void MultiplierTypeUpgradeEffect::SetColors(const MultiplierTypeColorData& colorData) {
  SystemOf(*this, "buttonFlash").SetStartColor(colorData.ButtonFlash);
  SystemOf(*this, "stars").SetStartColor(colorData.StarsStart, colorData.StarsEnd);
  SystemOf(*this, "motionTrail").SetStartColor(colorData.MotionTrail);
  SystemOf(*this, "motionTrailBack").SetStartColor(colorData.MotionTrailBack);
}

void PrizeProgressItemUpgradeEffect::SetColors(const PrizeProgressItemColorData& colorData) {
  // The flash has another name in this effect, but takes its colour from the same field as in the
  // others.
  SystemOf(*this, "bigFlash").SetStartColor(colorData.ButtonFlash);
  SystemOf(*this, "motionTrail").SetStartColor(colorData.MotionTrail);
  SystemOf(*this, "lightningFlow").SetStartColor(colorData.LightningFlowStart, colorData.LightningFlowEnd);
}

// --- the chest ---

void MultiplierChestEffects::OnCreate() {
  // A tap on the chest makes it bounce, whatever the stake.
  chestButton->onClick.Add({this, [this] { PlaySpineAnimation(bounceAnimatorParameter); }});
}

void MultiplierChestEffects::Show() {
  dustyEffect->SetActive(false);
  upgradeEffect->Object().SetActive(false);
  downgradeEffect->Object().SetActive(false);
}

// The common part of raising and lowering the stake. The caller picks the effect and the chest's
// animation.
void MultiplierChestEffects::PlayStep(MultiplierChestUpgradeEffect& effect, const std::string& animation, size_t colorIndex,
                                      bool unlocked) {
  // Clears the last step first. An effect that is still active is thereby switched off and on
  // again, and dust doesn't stay behind when an unlocked stake follows a locked one.
  Show();
  effect.SetColors(AtPosition(upgradeColorMap, colorIndex));
  // For a locked stake the chest itself keeps still.
  if (!unlocked) return dustyEffect->SetActive(true);
  effect.Object().SetActive(true);
  PlaySpineAnimation(animation);
}

void MultiplierChestEffects::SetSpineSkin(const std::string& feeMultiplierId) {
  const ConfigData& config = *DataManager::Instance()->configData;
  const std::string* skin = config.chestSkeletalSkinMap.Find(feeMultiplierId);
  // A stake without an entry in the configuration gets the default skin.
  chest->initialSkin = skin ? *skin : config.defaultChestSkinName;
  chest->startingAnimation = idleAnimatorParameter;
  // Comes after the skin and the animation have been set, since it starts the skeleton from these
  // fields.
  chest->Initialize();
}

// Scales the stand and not the chest, so the chest grows from its foot. Stakes beyond the end of
// the list get the last size.
void MultiplierChestEffects::SetGrowth(size_t position) { stand->SetLocalScale(AtPosition(growthMap, position)); }

void MultiplierChestEffects::PlaySpineAnimation(const std::string& animatorName) {
  chest->startingAnimation = animatorName;
  // The animation plays through once.
  chest->startingLoop = false;
  chest->Initialize();
}

// --- the badge ---

void MultiplierTypeEffects::Show() {
  upgradeEffect->Object().SetActive(false);
  downgradeEffect->Object().SetActive(false);
  animator->SetEnabled(false);
}

// Unlike the chest, the badge has no dust, so a locked stake just leaves both effects hidden.
void MultiplierTypeEffects::PlayStep(MultiplierTypeUpgradeEffect& effect, size_t colorIndex, bool unlocked) {
  Show();
  effect.SetColors(AtPosition(upgradeColorMap, colorIndex));
  effect.Object().SetActive(unlocked);
}

void MultiplierTypeEffects::PlayForwardAnimation(size_t colorIndex, bool unlocked) {
  PlayStep(*upgradeEffect, colorIndex, unlocked);
  // Must follow PlayStep, whose call of Show disables the animator. Lowering the stake has no such
  // movement.
  if (unlocked) animator->Replay();
}

void MultiplierTypeEffects::PlayBackwardAnimation(size_t colorIndex, bool unlocked) { PlayStep(*downgradeEffect, colorIndex, unlocked); }

// --- the row of stakes ---

void PrizeProgressItemEffects::Show() {
  upgradeEffect->Object().SetActive(false);
  downgradeEffect->Object().SetActive(false);
}

// Gets its colours ready-made from the row, so an item needs no list of its own.
void PrizeProgressItemEffects::PlayStep(PrizeProgressItemUpgradeEffect& effect, const PrizeProgressItemColorData& colorData,
                                        bool unlocked) {
  Show();
  effect.SetColors(colorData);
  effect.Object().SetActive(unlocked);
}

void PrizeProgressEffects::Show(const Items& items) {
  for (const auto& item : items) item->Show();
}

void PrizeProgressEffects::PlayForwardAnimation(const Items& items, size_t colorIndex, bool unlocked) const {
  // The whole row gets the colours of the new stake, not each item those of its own. The index
  // goes along so that an item can compare its own position with it.
  for (const auto& item : items) item->PlayForwardAnimation(AtPosition(upgradeColorMap, colorIndex), colorIndex, unlocked);
}

void PrizeProgressEffects::PlayBackwardAnimation(const Items& items, size_t colorIndex, bool unlocked) const {
  for (const auto& item : items) item->PlayBackwardAnimation(AtPosition(upgradeColorMap, colorIndex), colorIndex, unlocked);
}

}  // namespace ludo
