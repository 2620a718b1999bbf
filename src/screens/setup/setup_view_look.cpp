/*
 * Builds the objects of the set-up screens' mode pickers and start button, and stores them in the
 * view's fields. BuildModePickers first takes over the container, background, title and close
 * button that the page already has, and then adds its own parts to the page's body. It lays out
 * only empty rows, because the items are made later from templates. The start button is built
 * separately, under a parent that the caller picks.
 */
#include "core/theme/lights.h"
#include "core/ui/start_button_effects.h"
#include "screens/setup/setup_look.h"
#include "screens/setup/setup_view.h"

namespace ludo {

void ASetupView::BuildModePickers(const setup_look::Page& page) {
  viewContainer = page.container;
  background = page.background;
  title = page.title;
  closeButton = page.close;
  // Covers the whole container, but starts inactive so that the screen takes taps until a match
  // starts loading.
  tapBlocker = theme::Fill(page.container, "TapBlocker");
  tapBlocker->Add<Image>();
  tapBlocker->SetActive(false);

  SceneObject& pickers = theme::Box(page.body, "Modes", {1080, 630});
  SceneObject& playerModes = theme::Row(pickers, "PlayerModes", {}, 44).Object();
  playerModes.Rect().Place({0.5F, 1}, {1000, PlayerModeItem::Size.y}, {0, -14});
  playerModeGroup = playerModes.Add<ToggleGroup>();

  gameModePopup = theme::Box(pickers, "GameModePopup");
  gameModePopup->Rect().Place({0.5F, 0}, {100, 316});
  SceneObject& gameModes = theme::Box(*gameModePopup, "GameModes", {980, 316});
  setup_look::Panel(gameModes, "ui/panel");
  gameModeGroup = gameModes.Add<ToggleGroup>();
  gameModeContainer = gameModes.Add<GridLayoutGroup>();
  gameModeContainer->SetCellSize(GameModeItem::Size);
  gameModeContainer->SetSpacing({36, 0});
  gameModeContainer->SetRows(1);
  gameModeContainer->SetPadding({0, 0, 0, 8});
  gameModeContainer->SetChildAlignment(TextAnchor::MiddleCenter);
  tooltipButton = theme::RoundButton(gameModes, "ModeTooltip", Tone::Blue, "info", 88);
  // The button is a child of the object that has the grid. Without this the grid would place it as
  // one more cell beside the game modes.
  theme::KeepOutOfLayout(tooltipButton->Object());
  tooltipButton->Object().Rect().Place({1, 1}, {88, 88}, {-12, 26});

  SceneObject& arrow = theme::Picture(pickers, "Arrow", "setup/arrow").Object();
  // The height of 306 goes with the panel's height of 316, so that the arrow meets the panel's
  // upper edge. Change both together.
  arrow.Rect().Place({0.5F, 0}, arrow.Rect().Size(), {0, 306});
  playerModeSwitchArrow = arrow.Add<PlayerModeSwitchArrow>();
}

void ASetupView::BuildStartButton(SceneObject& parent) {
  startButton = theme::TextButton(parent, "Start", Tone::Green, "", {600, 164});
  startButtonText = theme::Caption(*startButton);
  startButtonText->SetFontSize(72);
  startButtonEffects = StartButtonEffects::AddTo(startButton->Object());
  startButtonEffects->accentEffect = lights::Glare(*startButton);
}

}  // namespace ludo
