/*
 * Builds the objects of the match set-up screen and of a single stake, and hands the references to
 * the components that work with them. Most texts are left empty here, because SelectModeView fills
 * them once it knows the city, the stake and the coins. Objects made later lie in front of earlier
 * ones, so the order of the calls is also the order of drawing.
 */
#include "core/localisation/localize_text.h"
#include "core/theme/lights.h"
#include "screens/setup/select_mode_view.h"
#include "screens/setup/setup_look.h"

namespace ludo {

namespace {

// The layers of a picture, one for each colour of a stake, from the lightest to the darkest. The darkest is drawn first.
std::vector<Ref<Image>> AddStakeLayers(SceneObject& parent, const std::string& picture) {
  std::vector<Ref<Image>> layers(4);
  // Counts 3, 2, 1, 0: the index is compared before it is lowered, so the unsigned value never
  // wraps inside the loop. The layers are created from dark to light, yet layers[i] still belongs
  // to colour i.
  for (size_t i = layers.size(); i-- > 0;) {
    layers[i] = theme::Picture(parent, "Layer", picture + "_" + std::to_string(i) + "_tint");
    layers[i]->Object().Rect().Stretch();
  }
  return layers;
}

Label& AddCoinCounter(SceneObject& head) {
  SceneObject& counter = theme::Picture(head, "Coins", "lobby/pill").Object();
  counter.Rect().Place({1, 0.5F}, {256, 72}, {-40, -4});
  theme::Picture(counter, "Coin", "icons/coin").Object().Rect().Place({0, 0.5F}, {92, 92}, {-18, 2});
  Label& amount = theme::Shrinking(theme::Heading(counter, "Amount", "", 40));
  amount.Object().Rect().Stretch({76, 22, 4, 8});
  return amount;
}

}  // namespace

FeeMultiplierItem& FeeMultiplierItem::Build(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "Stake", {Size, Size});
  return object.Add<FeeMultiplierItem>([&](FeeMultiplierItem& item) {
    theme::Picture(object, "Socket", "setup/socket", {Size, Size}).takesTaps = true;
    item.button = object.Add<Button>();
    item.socketText = theme::Heading(object, "SocketText", "", 36);
    item.socketText->color = Color::Hex(0xD5DEFF);
    // Holds what belongs to a lit stake, namely the glow, the tinted icon and the coefficient. The
    // socket and its text lie outside it and remain when it is hidden.
    item.background = theme::Fill(object, "Lit");
    lights::Glow(*item.background, Color::Hex(0xFFE9A8, 0.55F), {230, 230});
    item.iconLayers = AddStakeLayers(*item.background, "setup/stake");
    item.coefficientArea = theme::Fill(*item.background, "Coefficient");
    item.textAnimator = setup_look::Resting(*item.coefficientArea, "setup/coefficient");
    item.coefficientText = theme::Heading(*item.coefficientArea, "Text", "", 62);
    item.coefficientText->Object().Rect().SetAnchoredPosition({0, 4});
    item.lockContainer = theme::Picture(object, "Lock", "ui/lock", {70, 70}).Object();
    item.prizeProgressItemEffects = PrizeProgressItemEffects::Build(object);
  });
}

SelectModeView& SelectModeView::Build(SceneObject& parent) {
  SceneObject& object = theme::Fill(parent, "SelectModeView");
  const setup_look::Page page = setup_look::Page::Build(object, 390);
  // OnCreate binds the start, minus and plus buttons, so the two builders that make them have to
  // run before it.
  return object.Add<SelectModeView>([&](SelectModeView& view) {
    view.coinsText = AddCoinCounter(page.head);
    view.BuildModePickers(page);
    view.BuildStakePicker(page.body);
    view.BuildFeeAndStart(page.body);
  });
}

void SelectModeView::BuildStakePicker(SceneObject& body) {
  SceneObject& area = theme::Box(body, "Stakes", {1080, 700});
  // Show switches this whole area off for a player who is to see only the start button, so
  // everything about the stake except the fee belongs inside it.
  multiplierArea = area;
  SceneObject& light = theme::Box(area, "Light");
  light.Rect().SetAnchoredPosition({0, -40});
  theme::Picture(light, "Shade", "ui/shadow_round", {1200, 960}).color = colors::White.WithAlpha(0.8F);
  lights::Rays(light, Color::Hex(0xFFE9A8, 0.42F), 800);
  lights::Glow(light, Color::Hex(0xFFD75E, 0.55F), {640, 640});
  BuildEffect(light, "setup/glitter");
  theme::Picture(area, "Pedestal", "setup/pedestal").Object().Rect().SetAnchoredPosition({0, -212});

  // RadialGrid builds its arc downwards and begins on the right. Turned upside down, the arc spans the chest and begins on the left.
  SceneObject& arc = theme::Box(area, "Arc", {0, 0});
  arc.Rect().SetAnchoredPosition({FeeMultiplierItem::Size / 2, -260});
  arc.SetLocalRotation(180);
  multiplierGrid = arc.Add<RadialGrid>([](RadialGrid& grid) {
    grid.radius = 460;
    grid.startRotationAngle = 180;
  });
  // At a radius of 460, a step of 21 degrees puts neighbours about 169 units apart along the arc.
  // InitFeeMultiplierItems works out the full angle once it knows the number of stakes.
  degreesBetweenStakes = 21;
  prizeProgressEffects = PrizeProgressEffects::Build(arc);

  multiplierChestEffects = MultiplierChestEffects::Build(area);
  multiplierChestEffects->Object().Rect().SetAnchoredPosition({0, -40});
  BuildBadge(area);
  minusButton = theme::RoundButton(area, "Minus", Tone::Blue, "minus", 140);
  minusButton->Object().Rect().SetAnchoredPosition({-390, -110});
  plusButton = theme::RoundButton(area, "Plus", Tone::Gold, "plus", 140);
  plusButton->Object().Rect().SetAnchoredPosition({390, -110});
}

void SelectModeView::BuildBadge(SceneObject& area) {
  SceneObject& badge = theme::Box(area, "Badge", {600, 104});
  badge.Rect().SetAnchoredPosition({0, -292});
  // The four layers are recoloured for each selected stake by UpdateMultiplierDetails. They are
  // made before the name, which has to lie on top of them.
  multiplierTypeColorImages = AddStakeLayers(badge, "setup/badge");
  chestName = theme::Shrinking(theme::Heading(badge, "ChestName", "", 44));
  chestName->Object().Rect().Stretch({76, 76, 6, 18});
  multiplierTypeEffects = MultiplierTypeEffects::Build(badge);
}

void SelectModeView::BuildFeeAndStart(SceneObject& body) {
  SceneObject& block = theme::Box(body, "Entry", {1080, 300});
  SceneObject& plate = theme::Picture(block, "Plate", "ui/toast").Object();
  plate.Rect().Place({0.5F, 1}, {600, 104}, {0, -8});

  // This area and the locked one below fill the same plate. UpdateMultiplierDetails shows exactly
  // one of them, depending on the lock.
  entryFeeArea = theme::Fill(plate, "EntryFee");
  entryFeeText = theme::Shrinking(theme::Heading(*entryFeeArea, "Fee", "", 52));
  entryFeeText->SetAnchor(TextAnchor::MiddleLeft);
  // The margins share out the plate of 600: the caption runs from 36 to 308, the coin from 318 to
  // 394 and the fee from 404 to 580. Moving one of them means adjusting its neighbours.
  entryFeeText->Object().Rect().Stretch({404, 20, 4, 10});
  theme::Picture(*entryFeeArea, "Coin", "icons/coin").Object().Rect().Place({0, 0.5F}, {76, 76}, {318, 3});
  Label& caption = Localized(theme::Shrinking(theme::Text(*entryFeeArea, "Caption", "", 42)), "entryFee");
  caption.color = Color::Hex(0xD5DEFF);
  caption.Object().Rect().Stretch({36, 292, 4, 10});

  lockedArea = theme::Fill(plate, "Locked");
  theme::Picture(*lockedArea, "Lock", "ui/lock").Object().Rect().Place({0, 0.5F}, {72, 72}, {28, 3});
  unlockText = theme::Shrinking(theme::Heading(*lockedArea, "UnlockText", "", 40));
  unlockText->color = theme::Gold;
  unlockText->Object().Rect().Stretch({104, 28, 4, 10});
  unlockTextAnimator = setup_look::Resting(unlockText->Object(), "setup/unlock_text");

  // This has to come before the lines below, which use startButton and startButtonText.
  BuildStartButton(block);
  startButton->Object().Rect().SetAnchoredPosition({0, -62});
  Localized(*startButtonText, "start");
  activeOutlineColor = Color::Hex(0x0B5A2E);
  inactiveOutlineColor = Color::Hex(0x4A5168);
}

}  // namespace ludo
