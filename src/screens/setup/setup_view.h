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

// Base of the two screens on which a match is prepared: a row of player modes, the game modes in a panel that points at the selected player
// mode, and the start button. Both rows are built anew each time the screen is shown. The choices change the player's record in memory, but
// are only saved when a match starts.
class ASetupView : public AView {
 public:
  void OnCreate() override;
  void Hide(bool showPrevious) override;
  // True from the tap that starts the match until the match scene is loaded.
  bool IsBusy() const override { return sceneIsLoading; }

 protected:
  // Adds the two pickers to the page.
  void BuildModePickers(const setup_look::Page& page);
  void BuildStartButton(SceneObject& parent);

  // The parts of `Show` that both screens need, including `Init`.
  void ShowPickers(Callback<void()> onHideCallback);
  // Whether the player's level is high enough to see a feature, and to use it. All lists of these screens use this.
  static bool CheckFeatureShouldBeVisible(const FeatureData& feature);
  static bool CheckFeatureUnlocked(const FeatureData& feature);
  // Replaces the selected game mode with the default one if the player can't play it.
  static void ValidateGameMode();
  // Shows the city's name and skyline.
  void ShowCity();
  // Selects the player's mode if it is in the group, otherwise the first one.
  void CreatePlayerModeItems(PlayerModeGroup group);
  void CreateGameModeItems();
  virtual void PlayerModeChanged(PlayerModeItem& item);
  virtual void GameModeChanged(GameModeItem& item);
  virtual void ShowTooltipPopup();
  // Reports that the screen was shown. `parameters` are those that only this screen reports.
  void SendShownEvent(AnalyticsParameters parameters) const;

  // Says that there is no connection, and offers a match against bots.
  void ShowOfflineDialog();
  virtual void PlayGameWithBots() = 0;
  // Blocks all taps until the match scene is loaded. A choice made now would change the match that is starting.
  void CommitToLoading();

  std::vector<Ref<PlayerModeItem>> playerModeItems;
  Ref<PlayerModeItem> selectedPlayerMode;
  Ref<GameModeItem> selectedGameMode;
  Ref<Button> startButton;
  Ref<Label> startButtonText;
  Ref<StartButtonEffects> startButtonEffects;
  bool sceneIsLoading = false;  // never reset, because the screen is destroyed with the lobby

 private:
  // The margin on each side of the game modes, as a share of a cell's width.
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
