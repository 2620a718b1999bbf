#pragma once

#include <vector>

#include "core/ui/start_button_effects.h"
#include "core/ui/view.h"
#include "platform/object/build.h"
#include "platform/ui/button.h"
#include "platform/ui/layout_group.h"
#include "screens/setup/mode_items.h"
#include "services/analytics/analytics_parameter_data.h"

namespace ludo {

enum class PlayerModeGroup;

namespace setup_look {
struct Page;
}

// What the two screens have in common on which a match is prepared: a row of player modes, the game modes in a panel that points at the
// selected one, and the start button. Both are built anew on every show; what is chosen stays in the player's memory, and only a start
// stores it.
class ASetupView : public AView {
 public:
  void OnCreate() override;
  void Hide(bool showPrevious) override;
  // From the tap that starts it until its scene comes.
  bool IsBusy() const override { return sceneIsLoading; }

 protected:
  // Adds the two pickers to the page.
  void BuildModePickers(const setup_look::Page& page);
  void BuildStartButton(SceneObject& parent);

  // Everything of a show that both screens do, `Init` included.
  void ShowPickers(Callback<void()> onHideCallback);
  // "Shown" and "usable", for every list of these screens.
  static bool CheckFeatureShouldBeVisible(const FeatureData& feature);
  static bool CheckFeatureUnlocked(const FeatureData& feature);
  // Puts the default in the place of a game mode that the player can't play.
  static void ValidateGameMode();
  // Its name and its skyline.
  void ShowCity();
  // Selects the player's mode among those of a group, or else the first.
  void CreatePlayerModeItems(PlayerModeGroup group);
  void CreateGameModeItems();
  virtual void PlayerModeChanged(PlayerModeItem& item);
  virtual void GameModeChanged(GameModeItem& item);
  virtual void ShowTooltipPopup();
  // `parameters` say what else the screen has to report.
  void SendShownEvent(AnalyticsParameters parameters) const;

  // Says that there is no connection, and offers a match against bots.
  void ShowOfflineDialog();
  virtual void PlayGameWithBots() = 0;
  // The match is settled: until its scene comes, nothing can be chosen that it would take for its own.
  void CommitToLoading();

  std::vector<Ref<PlayerModeItem>> playerModeItems;
  Ref<PlayerModeItem> selectedPlayerMode;
  Ref<GameModeItem> selectedGameMode;
  Ref<Button> startButton;
  Ref<Label> startButtonText;
  Ref<StartButtonEffects> startButtonEffects;
  bool sceneIsLoading = false;  // never cleared: the screen ends with the lobby

 private:
  // The margin on each side of the game modes, in cells.
  static constexpr float GameModeContainerSizeBorderCoef = 0.5F;

  void SetGameModePopupPosition(bool firstShow);

  Ref<SceneObject> tapBlocker;
  Ref<Image> background;
  Ref<Label> title;
  Ref<Button> closeButton, tooltipButton;
  Ref<ToggleGroup> playerModeGroup, gameModeGroup;  // each on the object that lays its items out
  Ref<SceneObject> gameModePopup;
  Ref<GridLayoutGroup> gameModeContainer;
  Ref<PlayerModeSwitchArrow> playerModeSwitchArrow;
  Template<PlayerModeItem> playerModeTemplate{&PlayerModeItem::Build};
  Template<GameModeItem> gameModeTemplate{&GameModeItem::Build};

  std::vector<Ref<GameModeItem>> gameModeItems;
  Callback<void()> onHide;
};

}  // namespace ludo
