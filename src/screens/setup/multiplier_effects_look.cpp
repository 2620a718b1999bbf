#include "screens/setup/multiplier_effects.h"
#include "screens/setup/setup_look.h"

namespace ludo {

namespace {

// The light of each position: wood, copper, silver, gold, royal.
struct StakeLight {
  Color bright, main, deep;
};
constexpr StakeLight StakeLights[] = {{Color::Hex(0xFFE9C4), Color::Hex(0xFFB765), Color::Hex(0xC07A3F)},
                                      {Color::Hex(0xD8FFF0), Color::Hex(0xFF9A55), Color::Hex(0x2FD0A8)},
                                      {Color::Hex(0xFFFFFF), Color::Hex(0xBFDCFF), Color::Hex(0x5A8FF0)},
                                      {Color::Hex(0xFFF6C0), Color::Hex(0xFFC21A), Color::Hex(0xFF5A3C)},
                                      {Color::Hex(0xFFEF8A), Color::Hex(0xE08CFF), Color::Hex(0x9A3FE0)}};

ParticleSystem& SystemOf(SceneObject& effect, std::string_view name) { return *effect.Find(name)->Get<ParticleSystem>(); }

}  // namespace

MultiplierChestUpgradeEffect& MultiplierChestUpgradeEffect::Build(SceneObject& parent, std::string_view file) {
  SceneObject& object = BuildEffect(parent, file);
  return object.Add<MultiplierChestUpgradeEffect>([&](MultiplierChestUpgradeEffect& effect) {
    effect.buttonFlash = SystemOf(object, "buttonFlash");
    effect.fastParticles = SystemOf(object, "fastParticles");
    effect.motionTrail = SystemOf(object, "motionTrail");
    effect.motionTrailBack = SystemOf(object, "motionTrailBack");
    effect.lightningFlow = SystemOf(object, "lightningFlow");
  });
}

MultiplierTypeUpgradeEffect& MultiplierTypeUpgradeEffect::Build(SceneObject& parent, std::string_view file) {
  SceneObject& object = BuildEffect(parent, file);
  return object.Add<MultiplierTypeUpgradeEffect>([&](MultiplierTypeUpgradeEffect& effect) {
    effect.buttonFlash = SystemOf(object, "buttonFlash");
    effect.stars = SystemOf(object, "stars");
    effect.motionTrail = SystemOf(object, "motionTrail");
    effect.motionTrailBack = SystemOf(object, "motionTrailBack");
  });
}

PrizeProgressItemUpgradeEffect& PrizeProgressItemUpgradeEffect::Build(SceneObject& parent, std::string_view file) {
  SceneObject& object = BuildEffect(parent, file);
  return object.Add<PrizeProgressItemUpgradeEffect>([&](PrizeProgressItemUpgradeEffect& effect) {
    effect.bigFlash = SystemOf(object, "bigFlash");
    effect.motionTrail = SystemOf(object, "motionTrail");
    effect.lightningFlow = SystemOf(object, "lightningFlow");
  });
}

MultiplierChestEffects& MultiplierChestEffects::Build(SceneObject& parent) {
  constexpr float foot = 133;  // distance from the middle of the figure down to its foot
  SceneObject& object = theme::Box(parent, "Chest", {380, 340});
  return object.Add<MultiplierChestEffects>([&](MultiplierChestEffects& effects) {
    object.Add<Image>();  // takes the taps
    effects.chestButton = object.Add<Button>([](Button& button) { button.pressedScale = 1; });
    effects.stand = theme::Box(object, "Stand");
    effects.stand->Rect().SetAnchoredPosition({0, -170});
    theme::Picture(*effects.stand, "Shadow", "ui/shadow_round", {400, 90}).Object().Rect().SetAnchoredPosition({0, 14});
    SceneObject& figure = theme::Box(*effects.stand, "Figure");
    figure.Rect().SetAnchoredPosition({0, foot});
    theme::Animate(figure, "setup/chest_hover");
    effects.chest = figure.Add<Skeleton>([](Skeleton& skeleton) { skeleton.SetData("chest"); });
    effects.upgradeEffect = MultiplierChestUpgradeEffect::Build(object, "setup/chest_up");
    effects.downgradeEffect = MultiplierChestUpgradeEffect::Build(object, "setup/chest_down");
    effects.dustyEffect = BuildEffect(object, "setup/chest_dust");
    effects.growthMap = {1.0F, 1.09F, 1.18F, 1.27F, 1.36F};
    for (const auto& [bright, main, deep] : StakeLights) effects.upgradeColorMap.push_back({main, bright, main, main, deep, bright, deep});
  });
}

MultiplierTypeEffects& MultiplierTypeEffects::Build(SceneObject& badge) {
  return badge.Add<MultiplierTypeEffects>([&](MultiplierTypeEffects& effects) {
    effects.animator = setup_look::Resting(badge, "setup/badge");
    effects.upgradeEffect = MultiplierTypeUpgradeEffect::Build(badge, "setup/badge_up");
    effects.downgradeEffect = MultiplierTypeUpgradeEffect::Build(badge, "setup/badge_down");
    for (const auto& [bright, main, deep] : StakeLights) effects.upgradeColorMap.push_back({main, bright, main, bright, deep});
  });
}

PrizeProgressItemEffects& PrizeProgressItemEffects::Build(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "Effects");
  return object.Add<PrizeProgressItemEffects>([&](PrizeProgressItemEffects& effects) {
    effects.upgradeEffect = PrizeProgressItemUpgradeEffect::Build(object, "setup/stake_up");
    effects.downgradeEffect = PrizeProgressItemUpgradeEffect::Build(object, "setup/stake_down");
  });
}

PrizeProgressEffects& PrizeProgressEffects::Build(SceneObject& row) {
  return row.Add<PrizeProgressEffects>([](PrizeProgressEffects& effects) {
    for (const auto& [bright, main, deep] : StakeLights) effects.upgradeColorMap.push_back({bright, main, bright, deep});
  });
}

}  // namespace ludo
