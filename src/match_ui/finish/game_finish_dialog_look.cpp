/*
 * Builds the result dialog's scene objects and connects them to its fields. The order of building
 * is the order of depth: the fireworks lie behind the header and the seats, confetti and rain in
 * front of them. The clip plays on the stage, while the buttons are children of the area around
 * it, so that the clip doesn't move them. Two formations are prepared, and BuildItems fills the
 * one that suits the number of seats.
 */
#include "core/theme/lights.h"
#include "match_ui/finish/end_buttons.h"
#include "match_ui/finish/game_finish_dialog.h"
#include "platform/scene/particles.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_group.h"

namespace ludo {
namespace {

// The title is a sibling of the ribbon, not its child, so that the ribbon's scale of 1.7 doesn't
// enlarge the text as well.
Label& AddRibbon(SceneObject& parent, std::string_view picture) {
  Image& ribbon = theme::Picture(parent, "Ribbon", picture);
  ribbon.Object().Rect().SetSize({480, 116});
  ribbon.Object().SetLocalScale(1.7F);
  Label& title = theme::Shrinking(theme::Heading(parent, "Title", "", 92), 48);
  title.Object().Rect().Place({0.5F, 0.5F}, {560, 140}, {0, 14});
  return title;
}

GameFinishEffect AddEffect(SceneObject& parent, int place, std::string_view effect, Vec2 at, float delay = 0) {
  SceneObject& object = BuildEffect(parent, effect);
  object.Rect().SetAnchoredPosition(at);
  // Adds to the delay instead of replacing it, so that the systems within one effect keep their
  // timing to each other: delays of 0 and 0.2 become 0.7 and 0.9 for the first firework.
  for (ParticleSystem* system : object.GetAllInChildren<ParticleSystem>()) system->settings.delay += delay;
  return {place, object};
}

}  // namespace

GameFinishDialog& GameFinishDialog::Build(SceneObject& parent) {
  SceneObject& object = theme::Fill(parent, "GameFinishDialog");
  SceneObject& container = theme::Fill(object, "Container");
  theme::Darken(container, "ui/vignette_deep");

  return object.Add<GameFinishDialog>([&](GameFinishDialog& dialog) {
    dialog.container = container;
    // Everything that the dialog's clip moves lies on this `stage`, which has the reference size and stands in the middle of the screen.
    SceneObject& area = theme::Fill(container, "ButtonArea");
    SceneObject& stage = theme::Box(area, "Stage", Canvas::ReferenceSize);
    stage.Add<CanvasGroup>();
    SceneObject& effects = theme::Box(stage, "Effects", Canvas::ReferenceSize);
    dialog.BuildHeader(stage);

    dialog.duel = BuildFormation(theme::Row(stage, "Duel", {920, 860}, 36), GameFinishPlayerItem::Card, 0.88F);
    dialog.rows = BuildFormation(theme::Column(stage, "Rows", {920, 860}, 42), GameFinishPlayerItem::Row, 1);
    SceneObject& frontEffects = theme::Box(stage, "FrontEffects", Canvas::ReferenceSize);
    const EndButtons buttons = EndButtons::Build(area);

    dialog.gameFinishAnimator = theme::Animate(stage, "result/finish");
    dialog.ctaContinueButton = buttons.single;
    dialog.buttonsContiner = buttons.pair;
    dialog.continueBtn = buttons.goOn;
    dialog.playAgainBtn = buttons.playAgain;
    dialog.playAgainPrice = buttons.price;
    // The first number is the place that SetEffects compares: 1 for the winner alone, 0 for every
    // rewarded place. The growing delays let the three fireworks go off one after another.
    dialog.gameFinishEffects = {
        AddEffect(effects, 1, "result/firework", {-390, 700}, 0.7F), AddEffect(effects, 1, "result/firework", {400, 640}, 1.5F),
        AddEffect(effects, 1, "result/firework", {330, 850}, 2.2F),  AddEffect(frontEffects, 0, "result/confetti", {0, 380}, 0.6F),
        AddEffect(frontEffects, 0, "result/rain", {0, 1250}),
    };
  });
}

GameFinishDialog::Formation GameFinishDialog::BuildFormation(LinearLayoutGroup& group, const GameFinishPlayerItem::Form& form,
                                                             float scaleOfOthers) {
  // BuildItems makes the last rank first, so the reversed order puts the first rank back at the
  // beginning of the row or column.
  group.SetReversed(true);
  group.SetScaled(Sides::Both);
  group.Object().Rect().SetAnchoredPosition({0, -40});
  // The templates keep a reference to the form and use it whenever an item is made, so the form
  // must outlive the dialog. Card and Row do, as static members.
  return {{[&form](SceneObject& parent) -> GameFinishPlayerItem& { return GameFinishPlayerItem::Build(parent, form); }},
          {[&form](SceneObject& parent) -> GameFinishPlayerItem& { return GameFinishPlayerItem::BuildTutorial(parent, form); }},
          group.Object(),
          scaleOfOthers};
}

void GameFinishDialog::BuildHeader(SceneObject& stage) {
  SceneObject& header = theme::Box(stage, "Header", {900, 200});
  header.Rect().SetAnchoredPosition({0, 560});
  // Win and Lose share one place, and ShowHeader switches on one of them. In both, the rays are
  // made before the ribbon and so lie behind it.
  winContainer = theme::Box(header, "Win", {900, 200});
  lights::Rays(*winContainer, Color::Hex(0xFFC83A).WithAlpha(0.75F), 1250);
  winText = AddRibbon(*winContainer, "ui/panel_title_gold");
  loseContainer = theme::Box(header, "Lose", {900, 200});
  lights::Rays(*loseContainer, Color::Hex(0x6F8BFF).WithAlpha(0.35F), 950);
  loseText = AddRibbon(*loseContainer, "ui/panel_title_purple");
  theme::Picture(*loseContainer, "Tear", "collection/emoji_cry", {170, 170}).Object().Rect().SetAnchoredPosition({0, 165});

  crownContainer = theme::Box(stage, "CrownPlace");
  crownContainer->Rect().SetAnchoredPosition({0, 742});
  theme::Picture(*crownContainer, "Crown", "ui/crown_gold_large", {230, 230});
}

}  // namespace ludo
