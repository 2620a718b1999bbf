/*
 * Builds the widgets of the match display in code and hands references to them to a
 * `GameViewController`, which runs them later. `Build` makes the root object, and the helpers
 * above it each add one group of children and fill in the matching fields. The top bar lies inside
 * a `BannerSafeArea`, while the goals, panels and yards lie directly in the root. Finished yards
 * and player panels are only given as templates here, since their number depends on the match.
 */
#include "core/theme/theme.h"
#include "core/ui/back_key.h"
#include "core/ui/ui_hover_listener.h"
#include "match_ui/hud/banner_safe_area.h"
#include "match_ui/hud/game_view_controller.h"
#include "match_ui/hud/player_panel.h"
#include "match_ui/hud/player_panel_tutorial.h"
#include "tutorial/actionable_object.h"

namespace ludo {
namespace {

constexpr float BarHeight = 100;

// A dark pill with a picture that sticks out at its left end.
Label& BuildPill(SceneObject& pill, std::string_view picture, Image** icon) {
  using namespace theme;
  // The backing takes no taps, so a pill doesn't block what lies behind it.
  Backing(pill, "ui/toast").takesTaps = false;
  *icon = &Picture(pill, "Icon", picture, {76, 76});
  (*icon)->preserveAspect = true;
  (*icon)->Object().Rect().Place({0, 0.5F}, {76, 76}, {-12, 2});
  // The picture reaches from -12 to 64, so the text begins at 70. A long text shrinks to stay
  // inside the pill.
  Label& text = Shrinking(Heading(pill, "Text", "", 40));
  text.Object().Rect().Stretch({70, 24, 4, 10});
  return text;
}

void BuildTopBar(SceneObject& canvas, GameViewController& display) {
  using namespace theme;
  SceneObject& safe = Fill(canvas, "TopBar");
  BannerSafeArea::Build(safe);
  SceneObject& bar = Box(safe, "Bar");
  bar.Rect().SetAnchors({0, 1}, {1, 1});
  // Hangs from the upper edge: 24 free above, 32 free at each side, and the bar itself from -24
  // down to -124.
  bar.Rect().SetOffsets({32, -24 - BarHeight}, {-32, -24});

  display.exitBtn = RoundButton(bar, "Exit", Tone::Blue, "exit", 96);
  SceneObject& exit = display.exitBtn->Object();
  exit.Add<BackKey>();
  exit.Rect().Place({0, 0.5F}, {96, 96});
  display.exitBtnHighlighter = exit.Add<UIHighlightActionableObject>([&](UIHighlightActionableObject& lift) { lift.images = {exit}; });
  display.finishExitBtn = RoundButton(bar, "FinishExit", Tone::Green, "home", 96);
  // Stands to the right of the exit button: 96 for that button and a gap of 16 make 112.
  display.finishExitBtn->Object().Rect().Place({0, 0.5F}, {96, 96}, {112, 0});

  SceneObject& gems = Box(bar, "Gems");
  gems.Rect().Place({1, 0.5F}, {196, 76});
  // `BuildPill` must return a picture, but the one for the gems never changes and is dropped. The
  // call for the mode overwrites the pointer, and only that picture is kept, in `gameModeIcon`.
  Image* icon = nullptr;
  display.dimondAmount = BuildPill(gems, "icons/gem", &icon);
  display.dimond = gems;

  SceneObject& mode = Box(bar, "Mode");
  mode.Rect().Place({0.5F, 0.5F}, {360, 76});
  display.gameMode = BuildPill(mode, "modes/classic", &icon);
  // Replaces the right margin of 24 from `BuildPill` with 72. The info button is 72 wide and
  // sticks out by 8, so it covers the last 64 of the pill.
  display.gameMode->Object().Rect().Stretch({70, 72, 4, 10});
  display.gameModeIcon = *icon;
  display.gameInfoButton = RoundButton(mode, "Info", Tone::Gold, "info", 72);
  display.gameInfoButton->Object().Rect().Place({1, 0.5F}, {72, 72}, {8, 2});
  display.modeToolitp = display.gameInfoButton->Object();
  display.gameModeContainer = mode;

  SceneObject& round = Box(safe, "RubberBandingRound", {200, 44});
  // Begins right under the bar, because 24 + `BarHeight` = 124. The number is written out here, so
  // change it together with the height of the bar.
  round.Rect().Place({0.5F, 1}, {200, 44}, {0, -124});
  display.rubberBandingRoundNumber = Heading(round, "Round", "", 30);
  display.rubberBandingRoundContainer = round;
}

// The goal stands between the names of the upper seats, in front of their flying dice. It is dark, because white bubbles are chat messages.
// The object named `Goals` moves with the upper edge of the board.
void BuildGoals(SceneObject& parent, GameViewController& display) {
  using namespace theme;
  constexpr Vec2 size{440, 98};
  constexpr float aboveBoard = 176;
  SceneObject& place = Box(parent, "Goals", {10, 10});
  // With the pivot at its lower edge, `place` can be set straight onto the board's edge. The panel
  // is a child raised by `aboveBoard`, so moving `place` keeps that distance.
  place.Rect().SetPivot({0.5F, 0});
  SceneObject& panel = Box(place, "Goal");
  panel.Rect().Place({0.5F, 0}, size, {0, aboveBoard});
  Image& card = Backing(panel, "ui/tooltip_dark");
  card.takesTaps = false;
  card.look.borderScale = 0.7F;
  display.goalInfoIcon = Icon(panel, "Icon", "hints/capture", 76);
  display.goalInfoIcon->Object().Rect().Place({0, 0.5F}, {76, 76}, {16, 1});
  display.goalInfoText = Shrinking(Text(panel, "Text", "", 32));
  display.goalInfoText->color = colors::White;
  display.goalInfoText->Object().Rect().Stretch({100, 18, 4, 8});
  display.goalPanelContainer = place;
  display.goalInfoContainer = panel;
}

// The veil leaves the yard its colours, because a player who has finished may have won.
SceneObject& BuildFinishedYard(SceneObject& parent) {
  using namespace theme;
  SceneObject& yard = Box(parent, "FinishedYard", {300, 300});
  // The light is larger than the yard's 300, so its glow runs over the edges.
  Image& light = Picture(yard, "Light", "fx/glow_tint", {380, 380});
  light.color = Color::Hex(0xFFF7E8);
  Picture(yard, "Flag", "ui/finish_flag", {170, 170});
  Animate(yard, "match/finished_yard");
  return yard;
}

}  // namespace

GameViewController& GameViewController::Build(SceneObject& canvas) {
  using namespace theme;
  SceneObject& object = Fill(canvas, "GameView");
  return object.Add<GameViewController>([&](GameViewController& display) {
    // The order of these children matters, because later ones stand in front of earlier ones. The
    // goals come last so that they are in front of the dice of the panels.
    display.disabledYardsParent = Fill(object, "FinishedYards");
    display.disabledYardsTemplate = {BuildFinishedYard};
    display.boardClaimedRewardsParent = Fill(object, "ClaimedRewards");
    display.uiHoverListener = object.Add<ludo::UIHoverListener>();
    BuildTopBar(object, display);
    Fill(object, "BehindSeats");
    display.playerPanelsParent = Fill(object, "PlayerPanels");
    display.playerPanelTemplate = {[](SceneObject& parent) -> PlayerPanelBase& { return PlayerPanel::Build(parent); }};
    display.playerPanelTutorialTemplate = {&PlayerPanelTutorial::Build};
    BuildGoals(object, display);
  });
}

}  // namespace ludo
