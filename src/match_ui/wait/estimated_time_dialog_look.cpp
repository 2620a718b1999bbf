/*
 * Builds the objects of the waiting dialog and hands them to two components: `EstimatedTimeDialog`
 * gets what it fills with text or switches on and off, and `MatchMakingDialogAnimation` gets what
 * it moves. Most moving parts are placed beside the screen or given a scale of 0, because the
 * animation takes the built state as the one to return to. Targets that depend on the layout are
 * set here, next to the sizes they must fit. The others keep the animation's default of 0, the
 * middle.
 */
#include "core/localisation/localize_text.h"
#include "core/theme/theme.h"
#include "match_ui/wait/estimated_time_dialog.h"
#include "platform/animation/animator.h"
#include "platform/draw/sprite_library.h"
#include "platform/ui/canvas.h"

namespace ludo {
namespace {

// The distance from the middle at which a part is beside the screen, even on the widest one.
constexpr float OffScreen = 1500;

// Returns the part itself, so that a call can wrap the creation of a part and still yield it.
SceneObject& PlaceAt(SceneObject& part, Vec2 place) {
  part.Rect().SetAnchoredPosition(place);
  return part;
}

// Lays out the header with the mode's icon and name, and the strip with the number of tokens
// needed to win. The strip is a child of the header, so it travels along when the header slides,
// and its own motion is only vertical.
void BuildMode(SceneObject& stage, EstimatedTimeDialog& dialog, MatchMakingDialogAnimation& moves) {
  dialog.modeContainer = PlaceAt(theme::Box(stage, "Mode"), {0, 590});
  // The header stands between the upper seats, whose players are being searched.
  SceneObject& header = PlaceAt(theme::Box(*dialog.modeContainer, "Header", {612, 220}), {-OffScreen, 0});
  // This part comes out from under the header, so it lies behind the header's picture.
  SceneObject& tokens = PlaceAt(theme::Box(header, "SubHeader", {500, 110}), {0, 0});
  theme::Backing(tokens, "ui/panel_dark");
  dialog.winTokensCount = theme::Shrinking(theme::Heading(tokens, "WinTokens", "", 42));
  dialog.winTokensCount->Object().Rect().Stretch({32, 32, 24, 12});
  theme::Shadow(header, {30, 30, 16, 42});
  theme::Backing(header, "ui/panel_framed");
  dialog.modeIcon = theme::Icon(header, "Icon", "modes/quick", 170);
  dialog.modeIcon->Object().Rect().Place({0, 0.5F}, {150, 150}, {38, 4});
  dialog.modeText = theme::Shrinking(theme::Heading(header, "ModeName", "", 70), 40);
  dialog.modeText->Object().Rect().Stretch({200, 44, 24, 32});

  // The header reaches 110 below its middle. The strip, 110 high and moved to -146, spans -91 to
  // -201, so its top 19 units stay tucked under the header. Change these numbers together.
  moves.headerContainer = header;
  moves.subHeader = tokens;
  moves.subHeaderMoveY = -146;
}

// A small picture story: capture a token, and this happens, and you are home.
void BuildHint(SceneObject& stage, EstimatedTimeDialog& dialog, MatchMakingDialogAnimation& moves) {
  // `begin` in the helper below is the x at which a card waits outside: the first card comes from
  // the left, the other two from the right.
  SceneObject& hint = PlaceAt(theme::Box(stage, "Hint"), {0, 60});
  auto scene = [&](std::string name, float begin) -> SceneObject& {
    SceneObject& one = PlaceAt(theme::Box(hint, std::move(name), {230, 230}), {begin, 60});
    theme::Shadow(one, {24, 24, 12, 36});
    theme::Backing(one, "ui/card");
    return one;
  };
  auto picture = [](SceneObject& parent, std::string name, std::string_view sprite) -> SceneObject& {
    return PlaceAt(theme::Picture(parent, std::move(name), sprite, {176, 176}).Object(), {0, 5});
  };
  SceneObject& capture = scene("Capture", -OffScreen);
  picture(capture, "Picture", "hints/capture");
  SceneObject& middle = scene("Then", OffScreen);
  // Both pictures lie on the same card. `Reset` turns both off and `ShowHints` turns on the one
  // for the current hint, so a new hint type needs its entry here.
  dialog.matchMakingHints[EMatchMakingHintType::CaptureToJump] = picture(middle, "CaptureToJump", "hints/blocker");
  dialog.matchMakingHints[EMatchMakingHintType::CaptureToHome] = picture(middle, "CaptureToHome", "hints/rocket");
  SceneObject& home = scene("Home", OffScreen);
  picture(home, "Picture", "hints/home");
  // The arrows move as one part. Once it stands at 0, they are at -158 and 158, halfway between
  // the middle card and its neighbours at -316 and 316. The cards are 230 wide, which leaves gaps
  // of 86 for arrows of 62.
  moves.arrowContainer = PlaceAt(theme::Box(hint, "Arrows"), {OffScreen, 60});
  for (float x : {-158.0F, 158.0F}) PlaceAt(theme::Picture(*moves.arrowContainer, "Arrow", "ui/glyph_next", {62, 62}).Object(), {x, 0});
  moves.textHintContainer = PlaceAt(theme::Box(hint, "Words", {900, 150}), {-OffScreen, -180});
  Label& text = theme::Shrinking(theme::Heading(*moves.textHintContainer, "Text", "", 46), 30);
  TextStyle style = text.Style();
  style.wrap = true;
  style.balance = true;
  text.SetStyle(style);
  text.Object().Rect().Stretch();

  dialog.hintContiner = hint;
  dialog.hintText = text;
  moves.matchMakingContainer1 = capture;
  moves.matchMakingContainer2 = middle;
  moves.matchMakingContainer3 = home;
  // Targets of the outer cards. The middle card has none here, because it goes to the default of
  // 0.
  moves.matchMakingHammerMoveX = -316;
  moves.homeIconContainerMoveX = 316;
}

// Tokens of all four colours that hop one after the other while the player waits.
SceneObject& BuildHoppingTokens(SceneObject& parent) {
  // The row is centred: `std::exchange` yields the old x and advances it by 150, which puts the
  // tokens at -225, -75, 75 and 225. If the number of tokens changes, the first x has to change
  // too.
  SceneObject& tokens = PlaceAt(theme::Box(parent, "Loading"), {0, -70});
  float x = -225;
  for (const auto& [color, figure] :
       {std::pair{"Green", "elephant_green"}, {"Yellow", "lion_yellow"}, {"Blue", "zebra_blue"}, {"Red", "penguin_red"}}) {
    SceneObject& one = PlaceAt(theme::Box(tokens, color, {140, 170}), {std::exchange(x, x + 150), 0});
    PlaceAt(theme::Picture(one, "Shadow", "ui/shadow_round", {130, 44}).Object(), {0, -76});
    Image& token = theme::Icon(one, "Token", std::string("collection/token_") + figure, 170);
    token.Object().Rect().Place({0.5F, 0}, {170, 170});
  }
  theme::Animate(tokens, "wait/hop");
  return tokens;
}

// Keeps two groups apart, because they leave separately: the seconds on one side, the hopping
// tokens with the info text on the other. `searchingText` is the whole second group, not just its
// label.
void BuildCountdown(SceneObject& stage, EstimatedTimeDialog& dialog, MatchMakingDialogAnimation& moves) {
  SceneObject& wait = PlaceAt(theme::Box(stage, "Wait"), {0, 0});
  // This part is visible from the start, when nothing else is shown yet.
  SceneObject& searching = theme::Box(wait, "Searching");
  dialog.loading = BuildHoppingTokens(searching);
  dialog.timerContiner = theme::Box(wait, "Timer");
  // The sliding part sits inside `timerContiner`, so switching the container on or off doesn't
  // touch the place that the animation controls.
  moves.countDown = PlaceAt(theme::Box(*dialog.timerContiner, "CountDown"), {-OffScreen, 170});
  dialog.timer = theme::Heading(*moves.countDown, "Seconds", "", 150);
  Label& info = theme::Shrinking(theme::Heading(searching, "Info", "", 54));
  info.Object().Rect().SetSize({960, 90});
  PlaceAt(info.Object(), {0, -230});
  Localized(info, "!!SEARCHING_PLAYERS");

  SceneObject& found = theme::Box(wait, "PlayersFound");
  Image& check = theme::Picture(found, "Check", "ui/check", {260, 260});
  // The check mark and the text below it start at scale 0, which is also what `Reset` returns them
  // to. `MatchFoundShow` grows them to full size.
  check.Object().SetLocalScale(0);
  SceneObject& done = PlaceAt(theme::Box(found, "Done"), {0, -230});
  Label& doneText = theme::Shrinking(theme::Heading(done, "Text", "", 72), 40);
  doneText.Object().Rect().SetSize({960, 120});
  Localized(doneText, "!!PLAYER_FOUND");
  done.SetLocalScale(0);

  dialog.infoText = info;
  dialog.playersFoundContiner = found;
  moves.searchingText = searching;
  moves.checkMarkContainer = check.Object();
  moves.doneTextContainer = done;
}

}  // namespace

// The dialog's parts hang under `container`, except for the dusk, which is added to `behindSeats`
// and is given the container as a reference.
EstimatedTimeDialog& EstimatedTimeDialog::Build(SceneObject& parent, SceneObject& behindSeats) {
  SceneObject& object = theme::Fill(parent, "EstimatedTimeDialog");
  SceneObject& container = theme::Fill(object, "Container");
  return object.Add<EstimatedTimeDialog>([&](EstimatedTimeDialog& dialog) {
    dialog.container = container;
    dialog.cover = theme::Fill(container, "Cover").Add<Image>();
    dialog.dusk = behindSeats.Add<Dusk>([&](Dusk& dusk) {
      dusk.container = container;
      dusk.picture = PackagedSprite("ui/vignette");
    });
    // The stage has the canvas's reference size, so the fixed offsets used above are measured in
    // the same units on each screen.
    SceneObject& stage = theme::Box(container, "Stage", Canvas::ReferenceSize);
    dialog.matchMakingAnimation = object.Add<MatchMakingDialogAnimation>([&](MatchMakingDialogAnimation& moves) {
      // Parts leave as far as they come from: 1500 to either side. `Leave` also derives from this
      // value which side a part takes.
      moves.matchMakingContainerHideMoveX = static_cast<int>(OffScreen);
      BuildMode(stage, dialog, moves);
      BuildHint(stage, dialog, moves);
      BuildCountdown(stage, dialog, moves);
    });
  });
}

}  // namespace ludo
