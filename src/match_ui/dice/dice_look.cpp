/*
 * Assembles the scene objects of the dice and hands references to them to the components that run
 * them. `BuildDiceStrip` makes the tray, its effects and the roll button, but no dice: it leaves a
 * template that calls `BuildDie` once the strip learns how many dice it has. The order in which
 * child objects are added to a parent is therefore settled here, while sizes that depend on the
 * number of dice are set later by `PlayerDiceContainer`.
 */
#include "match_ui/dice/dice_look.h"

#include "core/theme/theme.h"
#include "match_ui/dice/dice_fx_launcher.h"
#include "platform/scene/particles.h"

namespace ludo {
namespace {

// A light that runs along an edge of the tray.
Animator& BuildEdgeLight(SceneObject& parent, const char* name, float y, float turn) {
  using namespace theme;
  SceneObject& edge = Box(parent, name, {10, 10});
  edge.Rect().SetAnchoredPosition({0, y});
  edge.SetLocalRotation(turn);
  Image& light = Picture(edge, "Light", "fx/streak_tint", {90, 24});
  light.look.blend = Blend::Additive;
  light.color = Color::Hex(0xFFF3B0);
  return Animate(edge, "match/roll_pointing");
}

SceneObject& BuildSilverDieNote(SceneObject& strip) {
  using namespace theme;
  SceneObject& tooltip = Box(strip, "SilverDie", {150, 92});
  tooltip.Rect().Place({0.5F, 1}, {150, 92}, {0, 60});
  // The note must not catch taps, since it appears next to dice that the user may want to tap.
  Backing(tooltip, "ui/tooltip").takesTaps = false;
  Picture(tooltip, "Die", "dice/silver_6", {66, 66}).Object().Rect().Place({0, 0.5F}, {66, 66}, {10, 2});
  Label& more = Text(tooltip, "More", "+1", 48);
  more.Object().Rect().Stretch({74, 6, 0, 4});
  return tooltip;
}

}  // namespace

// `size` is the width of the die's cell.
DiceItem& BuildDie(SceneObject& parent, float size) {
  using namespace theme;
  SceneObject& object = Box(parent, "Die", {size, size});
  SceneObject& body = Box(object, "Body", {size, size});
  Animator& animator = Animate(body, "dice/die");
  SceneObject& figure = Box(body, "Figure", {size, size});
  // The figure is scaled in proportion to the cell: about 0.82 for a cell of 140 and 0.61 for one
  // of 104.
  figure.SetLocalScale(size / 170);
  Skeleton& skeleton = figure.Add<Skeleton>([](Skeleton& one) { one.SetData("die"); });
  DiceFXLauncher::Build(skeleton);
  return object.Add<DiceItem>([&](DiceItem& die) {
    die.diceAnimator = animator;
    die.diceSpineImage = skeleton;
  });
}

PlayerDiceContainer& BuildDiceStrip(SceneObject& parent, DiceStripKind kind) {
  using namespace theme;
  const bool isRolled = kind == DiceStripKind::Rolled;
  const float cell = isRolled ? 140.0F : 104.0F, height = isRolled ? 178.0F : 140.0F;
  // A width of 1.4 cells is what `InitDiceItems` works out for a single die: one cell and a margin
  // of 0.2 on each side, so 196 for a cell of 140.
  SceneObject& object = Box(parent, isRolled ? "OwnDice" : "OthersDice", {cell * 1.4F, height});
  object.Rect().SetAnchoredPosition({isRolled ? 172.0F : 80.0F, 0});

  // The tray begins at a fixed left edge, so that with more dice it grows away from the avatar.
  SceneObject& tray = Box(object, "Tray");
  tray.Rect().Place({0, 0.5F}, {cell * 1.4F, height});
  Image& glow = Picture(tray, "PenaltyGlow", "fx/glow_tint");
  glow.Object().Rect().Stretch({-110, -110, -100, -100});
  glow.look.blend = Blend::Additive;
  glow.color = Color::Hex(0xFF3B30);
  Animate(glow.Object(), "match/tray_glow");
  Image& slot = Backing(tray, "dice/slot_tint");
  // Both kinds of strip get the roll button below, but only the tray of the user's own dice takes
  // taps on its slot.
  slot.takesTaps = isRolled;

  SceneObject& grid = Box(tray, "Dice");
  grid.Rect().Stretch({0, 0, 0, 6});
  grid.Add<GridLayoutGroup>([&](GridLayoutGroup& group) {
    group.SetCellSize({cell, cell});
    group.SetSpacing({6, 0});
    group.SetRows(1);
    group.SetChildAlignment(TextAnchor::MiddleCenter);
  });

  // The note hangs on the strip and not on the tray, so `FlipHorizontal` can undo the mirroring of
  // the strip by scaling the note alone.
  SceneObject& tooltip = BuildSilverDieNote(object);
  SceneObject& burst = BuildEffect(object, "dice/silver_received");

  return object.Add<PlayerDiceContainer>([&](PlayerDiceContainer& strip) {
    strip.diceGrid = grid.Get<GridLayoutGroup>();
    // `cell` is captured by value because the template runs after this function has returned.
    strip.diceTemplate = {[cell](SceneObject& where) -> DiceItem& { return BuildDie(where, cell); }};
    strip.diceContainer = tray;
    strip.diceRollButton = tray.Add<Button>([](Button& button) {
      // The button is disabled whenever no roll is due, and the tray should look the same then.
      button.dimsWhenDisabled = false;
      button.soundsByItself = true;
    });
    strip.DicePanelRedGlow = glow.Object();
    strip.silverDiceTooltipTransform = tooltip;
    // The tooltip is also listed as an effect, so it is hidden by `Init` and shown and hidden
    // together with the burst.
    strip.silverDiceReceivedEffects = {tooltip, burst};
    strip.playerDistinctiveColorItems = {slot};
    // A watched strip keeps `diceButtonPointing` null. `EnableClick` checks that before it touches
    // the two animators, which stay null as well.
    if (!isRolled) return;
    SceneObject& pointing = Box(tray, "Pointing", {10, 10});
    strip.diceButtonPointing = pointing;
    strip.diceButtonPointingAnimatorTop = BuildEdgeLight(pointing, "Top", height / 2 - 6, 0);
    strip.diceButtonPointingAnimatorBottom = BuildEdgeLight(pointing, "Bottom", 10 - height / 2, 180);
  });
}

DiceResultItem& BuildDiceResult(SceneObject& parent) {
  using namespace theme;
  constexpr Vec2 size{DiceResultItem::Size, DiceResultItem::Size};
  SceneObject& object = Box(parent, "DiceResult", size);
  SceneObject& body = Box(object, "Body", size);
  Animate(body, "match/result");
  Image& face = Picture(body, "Face", "dice/face_tint", {66, 66});
  return object.Add<DiceResultItem>([&](DiceResultItem& item) {
    item.diceImage = face;
    for (int value = 1; value <= 6; value++) {
      Image& dots = Picture(body, std::to_string(value), "dice/pips_" + std::to_string(value) + "_tint", {66, 66});
      dots.color = Ink;
      // The order matters: `DiceResultItem::Init` expects the dots of a value at index value - 1.
      item.diceSides.push_back(dots.Object());
    }
  });
}

}  // namespace ludo
