#pragma once

#include <vector>

#include "core/ui/view.h"
#include "data/records/match_start.h"
#include "platform/object/build.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "screens/setup/settings_items.h"

namespace ludo {

// The rules sandbox: starts a match whose rules are set by hand instead of by a game mode, and stores nothing of it. The player's
// settings are SettingDialog.
class SettingsView : public AView {
 public:
  static constexpr int ShortBoardLegTileCount = LudoGameLogicSetup::ShortLegTilesCount,
                       ClassicBoardLegTileCount = LudoGameLogicSetup::ClassicLegTilesCount;
  static SettingsView& Build(SceneObject& parent);

  void OnCreate() override;
  void Show(Callback<void()> onHide) override;
  void SetTexts() override;
  void OnUpdate() override;
  // Starts nothing, and says why, while a row holds no usable value.
  void PlayGame();

 private:
  void InitAllSettings();
  ModeSettingItem& AddRule(const std::string& name, SettingItemType type, std::string_view picture);
  PlayerSettingsItem& AddChoice(ToggleGroup& group);
  void SpreadRules();
  int EntryFee() const;
  void InitGameData() const;
  int GetPlayersCount() const;

  Ref<Image> background;
  Ref<Button> playButton, closeButton;
  Ref<Label> entryFeeText;
  Ref<SceneObject> rulesParent, waitingPlayersPanel;
  Ref<ToggleGroup> playersGroup, gameTypeGroup;         // each on the object that lays its rows out
  std::vector<Ref<Image>> passiveImages, activeImages;  // take the city's colours
  Template<ModeSettingItem> ruleTemplate{&ModeSettingItem::Build};
  Template<PlayerSettingsItem> choiceTemplate{&PlayerSettingsItem::Build};

  Ref<ModeSettingItem> shortTrackItem, predeployedTokensCountItem, twoDiceItem, captureToHomeItem, noSafeSpotsItem, arrowsItem,
      rocketTilesCountItem, rainbowDiceCountItem, goldenDiceCountItem, silverDiceCountItem, earlyVictoryItem, tileBoostRespawnItem;
  std::vector<Ref<PlayerSettingsItem>> players;
  Ref<PlayerSettingsItem> local, againstAI, multiplayer;
};

}  // namespace ludo
