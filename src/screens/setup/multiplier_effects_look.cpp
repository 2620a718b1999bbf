/*
 * Attaches the effects that play on the chest, the badge and the stakes when the player steps to a
 * higher or a lower stake. Each Build adds its component to a scene object and fills it inside the
 * callback of Add. The colours come from one shared table, StakeLights, which the chest, the badge
 * and the row each turn into their own list with one entry for each position.
 */
#include "screens/setup/multiplier_effects.h"
#include "screens/setup/setup_look.h"

namespace ludo {

namespace {

// The light of each position: wood, copper, silver, gold, royal.
struct StakeLight {
  Color bright, main, deep;
};
// The index is the position of the stake, lowest first. The growth map of the chest below has the
// same five positions, so a sixth stake would need an entry in both.
constexpr StakeLight StakeLights[] = {{Color::Hex(0xFFE9C4), Color::Hex(0xFFB765), Color::Hex(0xC07A3F)},
                                      {Color::Hex(0xD8FFF0), Color::Hex(0xFF9A55), Color::Hex(0x2FD0A8)},
                                      {Color::Hex(0xFFFFFF), Color::Hex(0xBFDCFF), Color::Hex(0x5A8FF0)},
                                      {Color::Hex(0xFFF6C0), Color::Hex(0xFFC21A), Color::Hex(0xFF5A3C)},
                                      {Color::Hex(0xFFEF8A), Color::Hex(0xE08CFF), Color::Hex(0x9A3FE0)}};

}  // namespace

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
    // Raising the middle of the figure by 133 puts its foot exactly at the origin of the stand.
    // With the stand at -170, the middle ends up at -37 in the box.
    figure.Rect().SetAnchoredPosition({0, foot});
    theme::Animate(figure, "setup/chest_hover");
    effects.chest = figure.Add<Skeleton>([](Skeleton& skeleton) { skeleton.SetData("chest"); });
    effects.upgradeEffect = BuildEffect(object, "setup/chest_up").Add<MultiplierChestUpgradeEffect>();
    effects.downgradeEffect = BuildEffect(object, "setup/chest_down").Add<MultiplierChestUpgradeEffect>();
    effects.dustyEffect = BuildEffect(object, "setup/chest_dust");
    effects.growthMap = {1.0F, 1.09F, 1.18F, 1.27F, 1.36F};
    // Adds one inner list for each position, in which a colour may appear several times. For
    // position 3 it begins with 0xFFC21A, 0xFFF6C0, 0xFFC21A. The badge and the row use lists of
    // five and four colours in other orders, so the three cannot be exchanged.
    for (const auto& [bright, main, deep] : StakeLights) effects.upgradeColorMap.push_back({main, bright, main, main, deep, bright, deep});
  });
}

MultiplierTypeEffects& MultiplierTypeEffects::Build(SceneObject& badge) {
  return badge.Add<MultiplierTypeEffects>([&](MultiplierTypeEffects& effects) {
    effects.animator = setup_look::Resting(badge, "setup/badge");
    effects.upgradeEffect = BuildEffect(badge, "setup/badge_up").Add<MultiplierTypeUpgradeEffect>();
    effects.downgradeEffect = BuildEffect(badge, "setup/badge_down").Add<MultiplierTypeUpgradeEffect>();
    for (const auto& [bright, main, deep] : StakeLights) effects.upgradeColorMap.push_back({main, bright, main, bright, deep});
  });
}

PrizeProgressItemEffects& PrizeProgressItemEffects::Build(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "Effects");
  return object.Add<PrizeProgressItemEffects>([&](PrizeProgressItemEffects& effects) {
    effects.upgradeEffect = BuildEffect(object, "setup/stake_up").Add<PrizeProgressItemUpgradeEffect>();
    effects.downgradeEffect = BuildEffect(object, "setup/stake_down").Add<PrizeProgressItemUpgradeEffect>();
  });
}

PrizeProgressEffects& PrizeProgressEffects::Build(SceneObject& row) {
  return row.Add<PrizeProgressEffects>([](PrizeProgressEffects& effects) {
    for (const auto& [bright, main, deep] : StakeLights) effects.upgradeColorMap.push_back({bright, main, bright, deep});
  });
}

}  // namespace ludo
