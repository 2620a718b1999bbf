/*
 * Builds the fixed look of the race's tutorial dialog: a RaceFrame with a name plate, a column
 * with a question and three numbered step cards, and a start button. Build fills the dialog's
 * fields as it goes, since the BuildPlayStep, BuildCollectStep and BuildPrizeStep calls on the
 * same dialog store further pictures in it. AddRaceStep makes the cards, and each of those methods
 * then draws into the stage of its own card. Most labels are created empty and kept in fields, so
 * that their text can be set later.
 */
#include "core/localisation/localize_text.h"
#include "core/theme/lights.h"
#include "core/theme/theme.h"
#include "lobby/race/leader_board_tutorial_dialog.h"

namespace ludo {

namespace {

// The two parts of a card that differ from step to step. Both are references into the scene, so a
// RaceStep is meant for use during Build and not for keeping.
struct RaceStep {
  SceneObject& stage;  // the parent of the step's picture
  Label& description;
};

// The stage starts 20 from the card's left edge and is 430 wide, so it ends at 450. The
// description begins at 474, which leaves a gap of 24. Change these numbers together.
RaceStep AddRaceStep(SceneObject& steps, int number) {
  SceneObject& card = theme::Box(steps, "Step" + std::to_string(number), {880, 268});
  // The card's picture leaves taps alone, so that a tap on a step can still count as a tap to
  // continue.
  theme::Backing(card, "ui/card").takesTaps = false;
  SceneObject& stage = theme::Picture(card, "Stage", "ui/panel_inset_dark").Object();
  stage.Rect().Place({0, 0.5F}, {430, 226}, {20, 3});
  SceneObject& disc = theme::Picture(card, "Number", "ui/place_disc_gold").Object();
  // The negative x and positive y push the disc out over the card's top left corner, by 18 and 16.
  disc.Rect().Place({0, 1}, {84, 84}, {-18, 16});
  theme::Heading(disc, "Text", std::to_string(number), 46);
  Label& description = theme::Shrinking(theme::Text(card, "Description", "", 56));
  description.Object().Rect().Stretch({474, 24, 16, 22});
  return {stage, description};
}

// Returns the image so that a caller can keep it in a field or go on to turn, round or animate it.
Image& PictureAt(SceneObject& stage, std::string name, std::string_view sprite, float size, Vec2 at) {
  Image& image = theme::Icon(stage, std::move(name), sprite, size);
  image.Object().Rect().SetAnchoredPosition(at);
  return image;
}

}  // namespace

LeaderBoardTutorialDialog& LeaderBoardTutorialDialog::Build(SceneObject& parent) {
  SceneObject& object = theme::Fill(parent, "LeaderBoardTutorialDialog");
  return object.Add<LeaderBoardTutorialDialog>([&](LeaderBoardTutorialDialog& dialog) {
    dialog.frame = RaceFrame::Build(object, 1680);
    dialog.container = dialog.frame.container;
    // As the container's own button, it gets every tap that no other button takes.
    dialog.tapToContinue = dialog.container->Add<Button>([](Button& area) {
      // The whole dialog hangs below this button, so a press effect or a dimmed state would show
      // on everything at once.
      area.pressedScale = 1;
      area.dimsWhenDisabled = false;
    });
    SceneObject& panel = *dialog.frame.panel;
    SceneObject& plate = theme::Picture(panel, "Plate", "ui/card").Object();
    // The scenery covers 20 to 360 below the panel's top edge. The plate's top lies at 340 - 20 =
    // 320, so it overlaps the landscape by 40 and ends at 408.
    plate.Rect().Place({0.5F, 1}, {400, 88}, {0, -RaceFrame::SceneryHeight + 20});
    dialog.title = theme::Shrinking(theme::Text(plate, "Name", "", 46));
    dialog.title->Object().Rect().Stretch({24, 24, 4, 10});

    dialog.tutorial = theme::Column(panel, "Page", {}, 26).Object();
    // The page starts at 340 + 70 = 410, just under the plate, and stops 230 above the bottom to
    // leave a strip for the button. That makes it 1680 - 410 - 230 = 1040 high. Three cards of 268
    // and three gaps of 26 take 882 and leave 158 for the question.
    dialog.tutorial->Rect().Stretch({0, 0, RaceFrame::SceneryHeight + 70, 230});
    dialog.questionText = theme::Heading(*dialog.tutorial, "Question", "", 60);
    // The declarations run from left to right, so the cards enter the column in the order of their
    // numbers, after the question.
    const RaceStep play = AddRaceStep(*dialog.tutorial, 1), collect = AddRaceStep(*dialog.tutorial, 2),
                   prize = AddRaceStep(*dialog.tutorial, 3);
    dialog.firstDescription = play.description;
    dialog.secondDescription = collect.description;
    dialog.thirdDescription = prize.description;
    dialog.BuildPlayStep(play.stage);
    dialog.BuildCollectStep(collect.stage);
    dialog.BuildPrizeStep(prize.stage);

    dialog.startButton = theme::TextButton(panel, "JoinRace", Tone::Green, "", {520, 144});
    dialog.startButton->Object().Rect().SetAnchoredPosition({0, -712});
    Localized(theme::Caption(*dialog.startButton), "start").SetFontSize(62);
    lights::Glare(*dialog.startButton);
    dialog.tapToContinueText = theme::Heading(panel, "TapToContinue", "", 48);
    // Same place as the start button, so the two would cover each other if both were shown.
    dialog.tapToContinueText->Object().Rect().SetAnchoredPosition({0, -712});
    theme::Animate(dialog.tapToContinueText->Object(), "result/pulse");
  });
}

// A token hops along the track, onto the race's item.
void LeaderBoardTutorialDialog::BuildPlayStep(SceneObject& stage) {
  // Tiles of 124 at steps of 130 leave gaps of 6. The token starts over the first tile and the
  // item lies over the last, so their x values must follow these.
  for (float x : {-130.0F, 0.0F, 130.0F}) PictureAt(stage, "Tile", "board/tile", 124, {x, -30});
  boardObjectives = PictureAt(stage, "Item", "race/drone_race", 124, {130, -8});
  theme::Animate(PictureAt(stage, "Token", "tokens/red", 140, {-130, 10}).Object(), "race/pawn_hop");
}

void LeaderBoardTutorialDialog::BuildCollectStep(SceneObject& stage) {
  userAvatar = PictureAt(stage, "Avatar", "ui/avatar_placeholder", 144, {-110, 0});
  // Half of the size 144, which turns the square picture into a circle. The frame of 164 then
  // reaches 10 beyond it on each side.
  userAvatar->cornerRadius = 72;
  PictureAt(stage, "Frame", "board/avatar_frame_red", 164, {-110, 0});
  // The second item is added before the first, so that the larger first one lies in front where
  // they overlap.
  secondObjective = PictureAt(stage, "Item", "race/drone_race", 104, {140, 42});
  secondObjective->Object().SetLocalRotation(-14);
  firstObjective = PictureAt(stage, "Item", "race/drone_race", 136, {54, 22});
  objectiveAmountText = theme::Heading(stage, "Amount", "", 68);
  objectiveAmountText->color = theme::Gold;
  objectiveAmountText->Object().Rect().SetAnchoredPosition({128, -62});
  theme::Animate(objectiveAmountText->Object(), "race/points");
}

void LeaderBoardTutorialDialog::BuildPrizeStep(SceneObject& stage) {
  lights::Glow(stage, theme::Gold.WithAlpha(0.7F), {400, 260});
  PictureAt(stage, "Coins", "shop/coins_2", 130, {-138, -36});
  PictureAt(stage, "Gems", "shop/gems_2", 130, {138, -36});
  SceneObject& chest = theme::Box(stage, "Chest");
  chest.SetLocalScale(0.68F);
  chest.Rect().SetAnchoredPosition({0, 2});
  skeletonGraphic = chest.Add<Skeleton>([](Skeleton& figure) { figure.SetData("chest"); });
  // Stored but not applied here: the skeleton has received its data and no skin yet.
  defaultChestSkinName = "royal";
}

}  // namespace ludo
