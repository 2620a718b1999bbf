/*
 * Builds the layers of the chest's view from back to front: the rays, dust behind the chest, the
 * chest itself, light and dust before it, the counter card, and the effects of the explosion and
 * the vanishing. The component gets references to these parts, so that its animation steps can
 * reach them. The effects are siblings of the chest in the view, not its children, so they keep
 * their places when the chest moves.
 */
#include "core/theme/lights.h"
#include "match_ui/finish/post_match_chest.h"
#include "platform/animation/animator.h"
#include "platform/scene/particles.h"

namespace ludo {
namespace {

SceneObject& AddEffect(SceneObject& parent, std::string name, std::string_view effect, Vec2 at) {
  SceneObject& object = BuildEffect(parent, effect);
  object.SetName(std::move(name));
  object.Rect().SetAnchoredPosition(at);
  return object;
}

}  // namespace

PostMatchChest& PostMatchChest::Build(SceneObject& parent) {
  SceneObject& view = theme::Box(parent, "ChestView", {600, 600});
  constexpr Vec2 mouth{0, 60}, floor{0, -200};
  return view.Add<PostMatchChest>([&](PostMatchChest& shown) {
    SceneObject& raysBack = theme::Box(view, "RaysBack");
    raysBack.Rect().SetAnchoredPosition(mouth);
    theme::Animate(raysBack, "result/burst");
    lights::Glow(raysBack, Color::Hex(0xFFC83A).WithAlpha(0.7F), {1100, 1100});
    lights::Rays(raysBack, Color::Hex(0xFFE27A).WithAlpha(0.8F), 1500);

    // The dust behind the chest lies 30 units higher than the dust in front, at (0, -170) instead
    // of (0, -200).
    shown.fXChestDustBack = AddEffect(view, "DustBack", "chest/dust", floor + Vec2{0, 30});
    SceneObject& chest = theme::Box(view, "Chest");
    Image& ground = theme::Picture(chest, "Ground", "ui/glow_tint", {1000, 220});
    ground.color = Color::Hex(0x150E45).WithAlpha(0.9F);
    ground.Object().Rect().SetAnchoredPosition(floor + Vec2{0, 6});
    SceneObject& figure = theme::Box(chest, "Figure");
    figure.SetLocalScale(1.55F);
    shown.chestSkeleton = figure.Add<Skeleton>([](Skeleton& one) { one.SetData("chest"); });
    shown.fXChestRaysFront = AddEffect(view, "RaysFront", "chest/light", mouth);
    shown.fXChestDustFront = AddEffect(view, "DustFront", "chest/dust", floor);

    // A card that shows how many reward cards the chest holds.
    SceneObject& counter = theme::Box(view, "CounterCard", {120, 160});
    // The outer box holds the card's place and tilt, and the box inside it carries the animation.
    counter.Rect().SetAnchoredPosition({270, 60});
    counter.SetLocalRotation(-8);
    SceneObject& card = theme::Box(counter, "Card", {120, 160});
    theme::Animate(card, "cards/counter");
    theme::Picture(card, "Back", "cards/back", {126, 168});
    theme::Heading(card, "Count", "", 76).Object().Rect().SetAnchoredPosition({0, 4});

    shown.fXChestExplosion = AddEffect(view, "Explosion", "chest/explosion", mouth);
    // This is also the place of the counter card. If one of them moves, the other must move too.
    shown.fXCounterCardDissapear = AddEffect(view, "CounterCardVanish", "chest/card_vanish", {270, 60});
    shown.fXChestDissapear = AddEffect(view, "ChestVanish", "chest/vanish", {0, -30});

    shown.chest = chest;
    shown.fXChestRaysBack = raysBack;
    shown.chestCounterCard = counter;
  });
}

}  // namespace ludo
