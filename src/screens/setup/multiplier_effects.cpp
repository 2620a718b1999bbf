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
  return map[std::min(position, map.size() - 1)];
}

}  // namespace

void MultiplierChestUpgradeEffect::SetColors(const MultiplierChestColorData& colorData) {
  buttonFlash->SetStartColor(colorData.ButtonFlash);
  fastParticles->SetStartColor(colorData.FastParticlesStart, colorData.FastParticlesEnd);
  motionTrail->SetStartColor(colorData.MotionTrail);
  motionTrailBack->SetStartColor(colorData.MotionTrailBack);
  lightningFlow->SetStartColor(colorData.LightningFlowStart, colorData.LightningFlowEnd);
}

void MultiplierTypeUpgradeEffect::SetColors(const MultiplierTypeColorData& colorData) {
  buttonFlash->SetStartColor(colorData.ButtonFlash);
  stars->SetStartColor(colorData.StarsStart, colorData.StarsEnd);
  motionTrail->SetStartColor(colorData.MotionTrail);
  motionTrailBack->SetStartColor(colorData.MotionTrailBack);
}

void PrizeProgressItemUpgradeEffect::SetColors(const PrizeProgressItemColorData& colorData) {
  bigFlash->SetStartColor(colorData.ButtonFlash);
  motionTrail->SetStartColor(colorData.MotionTrail);
  lightningFlow->SetStartColor(colorData.LightningFlowStart, colorData.LightningFlowEnd);
}

// --- the chest ---

void MultiplierChestEffects::OnCreate() {
  chestButton->onClick.Add({this, [this] { PlaySpineAnimation(bounceAnimatorParameter); }});
}

void MultiplierChestEffects::Show() {
  dustyEffect->SetActive(false);
  upgradeEffect->Object().SetActive(false);
  downgradeEffect->Object().SetActive(false);
}

void MultiplierChestEffects::PlayStep(MultiplierChestUpgradeEffect& effect, const std::string& animation, size_t colorIndex,
                                      bool unlocked) {
  Show();
  effect.SetColors(AtPosition(upgradeColorMap, colorIndex));
  if (!unlocked) return dustyEffect->SetActive(true);
  effect.Object().SetActive(true);
  PlaySpineAnimation(animation);
}

void MultiplierChestEffects::SetSpineSkin(const std::string& feeMultiplierId) {
  const ConfigData& config = *DataManager::Instance()->configData;
  const std::string* skin = config.chestSkeletalSkinMap.Find(feeMultiplierId);
  chest->initialSkin = skin ? *skin : config.defaultChestSkinName;
  chest->startingAnimation = idleAnimatorParameter;
  chest->Initialize();
}

void MultiplierChestEffects::SetGrowth(size_t position) { stand->SetLocalScale(AtPosition(growthMap, position)); }

void MultiplierChestEffects::PlaySpineAnimation(const std::string& animatorName) {
  chest->startingAnimation = animatorName;
  chest->startingLoop = false;
  chest->Initialize();
}

// --- the badge ---

void MultiplierTypeEffects::Show() {
  upgradeEffect->Object().SetActive(false);
  downgradeEffect->Object().SetActive(false);
  animator->SetEnabled(false);
}

void MultiplierTypeEffects::PlayStep(MultiplierTypeUpgradeEffect& effect, size_t colorIndex, bool unlocked) {
  Show();
  effect.SetColors(AtPosition(upgradeColorMap, colorIndex));
  effect.Object().SetActive(unlocked);
}

void MultiplierTypeEffects::PlayForwardAnimation(size_t colorIndex, bool unlocked) {
  PlayStep(*upgradeEffect, colorIndex, unlocked);
  if (unlocked) animator->Replay();
}

void MultiplierTypeEffects::PlayBackwardAnimation(size_t colorIndex, bool unlocked) { PlayStep(*downgradeEffect, colorIndex, unlocked); }

// --- the row of stakes ---

void PrizeProgressItemEffects::Show() {
  upgradeEffect->Object().SetActive(false);
  downgradeEffect->Object().SetActive(false);
}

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
  for (const auto& item : items) item->PlayForwardAnimation(AtPosition(upgradeColorMap, colorIndex), colorIndex, unlocked);
}

void PrizeProgressEffects::PlayBackwardAnimation(const Items& items, size_t colorIndex, bool unlocked) const {
  for (const auto& item : items) item->PlayBackwardAnimation(AtPosition(upgradeColorMap, colorIndex), colorIndex, unlocked);
}

}  // namespace ludo
