/*
 * Animates something won on the board, from its tile to the winner's panel. Launch makes a burst,
 * lets the icon rise and rest, and then sends it along a bent path. At the end Arrive bounces the
 * avatar, shows a second burst and perhaps a label, and calls `delivered`. Without an effect
 * layer, Launch goes straight to Arrive. An item that only rises never gets there, so its
 * `delivered` is not called.
 */
#include "match/board/item_flight.h"

#include "core/managers/asset_manager.h"
#include "core/managers/vfx_manager.h"
#include "core/theme/theme.h"
#include "platform/animation/tween.h"
#include "platform/scene/particles.h"

namespace ludo {
namespace {

// Together these make 1.02 seconds from launch to arrival.
constexpr double riseSeconds = 0.34, restSeconds = 0.16, flightSeconds = 0.52;
constexpr float riseHeight = 1.25F, bend = 2.4F;  // in the world
constexpr float labelOffset = 250;                // on the canvas
constexpr double labelSeconds = 1.7, labelChangeDelay = 0.6;

// Where the effects of the scene fly, in front of its panels; none in a scene without an interface.
SceneObject* EffectLayer() {
  VFXManager* effects = VFXManager::Instance();
  return effects ? effects->VFXParent() : nullptr;
}

// Goes by object name: a particle system called "glow" gets the single glow colour, and the others
// get the range from start to end. Renaming that object in an effect changes its colours.
void Tint(SceneObject& effect, const ItemColors& colors) {
  for (ParticleSystem* particles : effect.GetAllInChildren<ParticleSystem>()) {
    const bool isGlow = particles->Object().Name() == "glow";
    isGlow ? particles->SetStartColor(colors.glow) : particles->SetStartColor(colors.start, colors.end);
  }
}

void Burst(SceneObject& layer, Vec2 place, std::string_view effect, const ItemColors& colors) {
  SceneObject& burst = BuildEffect(layer, effect);
  burst.SetPosition(place);
  Tint(burst, colors);
  burst.DestroyAfter(1.5);
}

// Tests the highest step first, so a multiplier of 7 gets the colour for 5 and more, and 1 stays
// white.
Color MultiplierColor(int multiplier) {
  if (multiplier >= 10) return Color::Hex(0xFF8A24);
  if (multiplier >= 5) return Color::Hex(0xFFB81C);
  if (multiplier >= 3) return Color::Hex(0x72BEFF);
  return multiplier >= 2 ? Color::Hex(0x86E56B) : colors::White;
}

// What the flight brought, beside the target: first the plain value, then what the stake makes of it.
void ShowLabel(SceneObject& layer, Vec2 place, const ItemFlight& flight) {
  SceneObject& box = theme::Box(layer, "Received", {300, 90});
  // On the side where there is more room.
  const Vec2 target = layer.ToLocal(place);
  // Measured in the layer's own coordinates, with 0 as the dividing line: a target at x = -300
  // gets its label at -50, one at 300 gets it at 50.
  box.SetLocalPosition(target + Vec2{target.x < 0 ? labelOffset : -labelOffset, 0});
  Image& icon = theme::Picture(box, "Icon", "icons/coin");
  icon.SetSprite(flight.icon);
  icon.preserveAspect = true;
  icon.Object().Rect().Place({0, 0.5F}, {84, 84});
  Label& text = theme::Heading(box, "Value", "+" + std::to_string(flight.value), 64);
  text.SetAnchor(TextAnchor::MiddleLeft);
  text.Object().Rect().Place({1, 0.5F}, {206, 90});

  // A value of 50 with multiplier 3 first reads +50 and then +150. With multiplier 1 the text
  // swells too, but the number stays the same.
  const int total = flight.value * flight.multiplier;
  Ref<Label> label = text;
  box.SetLocalScale(0.01F);
  Tween(box)
      .Append(tween::Scale(box, 1, 0.22, Ease::OutBack))
      .Insert(labelChangeDelay, tween::Scale(text.Object(), 1.3F, 0.1, Ease::OutQuad))
      .Call([label, total, color = MultiplierColor(flight.multiplier)] {
        // The label may have been destroyed before this step runs, so it is held as a Ref and
        // tested.
        if (!label) return;
        label->SetText("+" + std::to_string(total));
        label->color = color;
      })
      .Append(tween::Scale(text.Object(), 1, 0.2, Ease::OutBack))
      .Insert(labelSeconds - 0.25, tween::Scale(box, 0.01F, 0.2, Ease::InBack));
  // The shrinking starts at 1.45 seconds and takes 0.2, so it is over shortly before the box is
  // removed at 1.7.
  box.DestroyAfter(labelSeconds);
}

// The middle of the target, or where it began when there is none left.
Vec2 Goal(const ItemFlight& flight) { return flight.target ? flight.target->ToWorld(flight.target->Rect().Local().Center()) : flight.from; }

void Arrive(const ItemFlight& flight) {
  // Asks for the target's place again, because the panel may have moved or gone since the launch.
  const Vec2 place = Goal(flight);
  if (flight.targetAnimator) {
    // Around what the animator shows, which goes on: the turn may have ended since, or not.
    SceneObject& avatar = flight.targetAnimator->Object();
    Tween(avatar).Append(tween::Scale(avatar, 1.2F, 0.1, Ease::OutQuad)).Append(tween::Scale(avatar, 1, 0.3, Ease::OutBack));
  }
  SceneObject* layer = EffectLayer();
  if (layer) Burst(*layer, place, "board/item_arrival", flight.colors);
  if (layer && flight.value > 0) ShowLabel(*layer, place, flight);
  // Runs whether or not there is a layer, an animator or a value, so whoever waits for the
  // delivery does not depend on what can be drawn.
  flight.delivered();
}

}  // namespace

// The colours stand in the order start, end, glow. Types without a case of their own share the
// green set.
ItemColors ColorsOf(RewardType type) {
  switch (type) {
    case RewardType::Coin:
      return {Color::Hex(0xFFF3B0), Color::Hex(0xFFB81C), Color::Hex(0xFFD766)};
    case RewardType::Gem:
      return {Color::Hex(0xD8FBFF), Color::Hex(0x34D3EA), Color::Hex(0x7DE9F7)};
    case RewardType::Exp:
      return {Color::Hex(0xE9D9FF), Color::Hex(0x8B4EF2), Color::Hex(0xB48CFF)};
    case RewardType::EventCurrency:
      return {Color::Hex(0xFFE2C2), Color::Hex(0xFF8A24), Color::Hex(0xFFB470)};
    default:
      return {Color::Hex(0xDDF8D4), Color::Hex(0x35B84B), Color::Hex(0x86E56B)};
  }
}

ItemColors ColorsOf(BoardBonusType type) {
  if (type == BoardBonusType::Rocket) return {Color::Hex(0xFFE96F), Color::Hex(0xFF5A36), Color::Hex(0xFF8A24)};
  return {Color::Hex(0xFFFFFF), Color::Hex(0xA9C4F5), Color::Hex(0xD7E4FF)};
}

SpritePtr RewardBag(RewardType type) {
  const auto& bags = AssetManager::Instance()->BagRewardIcons();
  SpritePtr bag = bags.Get(type);  // one of no kind has none
  // A type without a bag of its own gets the Collection bag.
  return bag ? bag : bags.Get(RewardType::Collection);
}

void Launch(ItemFlight flight) {
  SceneObject* layer = EffectLayer();
  // Here `delivered` is called before Launch returns, not about a second later. Callers must cope
  // with both.
  if (!layer) return flight.isOnlyRising ? void() : Arrive(flight);
  Burst(*layer, flight.from, "board/item_burst", flight.colors);

  const Vec2 from = flight.from, to = Goal(flight);
  // Only a target higher up makes the item dip first: from y = 0 to a target at y = 4, a start
  // that turns away leads to -1.25. If the target is lower, rising already leads away from it.
  const float height = flight.isTurningAway && from.y < to.y ? -riseHeight : riseHeight;
  const Vec2 top = from + Vec2{0, height};
  SceneObject& object = theme::Box(*layer, "Item");
  object.SetPosition(from);
  object.SetLocalScale(0.55F);
  // A child of the flying object, so the trail moves with it and is removed with it.
  Tint(BuildEffect(object, "board/item_trail"), flight.colors);
  Image& icon = theme::Picture(object, "Icon", "icons/coin", {96, 96});
  icon.SetSprite(flight.icon);
  icon.preserveAspect = true;

  Tween tween(object);
  tween.Append(tween::MoveWorld(object, top, riseSeconds, Ease::OutBack)).Join(tween::Scale(object, 1.25F, riseSeconds, Ease::OutBack));
  if (flight.isOnlyRising) {
    tween.Wait(restSeconds).Append(tween::Fade(icon.Object(), 0, 0.25));
    // Rising, resting and fading take 0.75 seconds, so the object is already invisible when it is
    // removed.
    return object.DestroyAfter(1);
  }
  // The path first swings to the side opposite the target. From top (0, 0) to (-5, 4), side is 1
  // and the control points are (2.4, 0.96) and (-4.28, 1.6), so the item heads right, turns and
  // reaches the target from below.
  const float side = to.x < top.x ? 1.F : -1.F;
  const BezierPath way{top, top + Vec2{side * bend, 0.4F * bend}, to + Vec2{side * 0.3F * bend, to.y < top.y ? bend : -bend}, to};
  // `flight` is moved into the last step of this chain, so nothing after it may read `flight`.
  tween.Wait(restSeconds)
      .Append(tween::Follow(object, way, flightSeconds, Ease::InQuad))
      .Join(tween::Scale(object, 0.7F, flightSeconds, Ease::InQuad))
      .Call([flight = std::move(flight), own = Ref<SceneObject>(object)] {
        if (own) own->Destroy();
        Arrive(flight);
      });
}

}  // namespace ludo
