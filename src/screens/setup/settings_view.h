#pragma once

#include <vector>

#include "core/ui/view.h"
#include "data/records/match_start.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/scroll_view.h"
#include "screens/setup/board_sketch.h"
#include "screens/setup/settings_items.h"

namespace ludo {

// The rules sandbox. It starts a match whose rules the player sets by hand instead of choosing a game mode. Nothing of this is stored. The
// page has a card for each of `CustomRules()`. For the player's settings see SettingDialog.
class SettingsView : public AView {
 public:
  static constexpr int ShortBoardLegTileCount = LudoGameLogicSetup::ShortLegTilesCount,
                       ClassicBoardLegTileCount = LudoGameLogicSetup::ClassicLegTilesCount;
  static SettingsView& Build(SceneObject& parent);

  void OnCreate() override;
  void Show(Callback<void()> onHide) override;
  void SetTexts() override;
  void OnUpdate() override;
  // While a card has no valid number, starts nothing and tells the player why.
  void PlayGame();

 private:
  void InitAllSettings();
  PlayerSettingsItem& AddChoice(ToggleGroup& group, std::string_view picture = "");
  void FitScreen();
  // The chosen value of each rule, and 0 for rules that don't apply. Also writes them into `rules`.
  std::vector<int> Chosen(LudoGameLogicSetup& rules) const;
  void ShowChosen();
  EGameType GameType() const;
  void InitGameData() const;
  int GetPlayersCount() const;

  Ref<Image> background;
  Ref<Button> playButton, closeButton;
  Ref<Label> moreWithOthers;
  Ref<ScrollView> scroll;
  Ref<BoardSketch> sketch;
  Ref<SceneObject> rulesParent, waitingPlayersPanel;    // `rulesParent` is a grid; wide cards come below it
  Ref<ToggleGroup> playersGroup, gameTypeGroup;         // each on the object that lays its cards out
  std::vector<Ref<Image>> passiveImages, activeImages;  // take the city's colours

  std::vector<Ref<ModeSettingItem>> rules;  // the card of each of `CustomRules()`
  std::vector<Ref<PlayerSettingsItem>> players;
  Ref<PlayerSettingsItem> local, againstAI, multiplayer;
  std::vector<int> shown;  // the choices for which the page was last updated
};

}  // namespace ludo
