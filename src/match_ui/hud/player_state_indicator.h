#pragma once

#include "engine/state/match_records.h"
#include "match_ui/dice/dice_result_item.h"
#include "match_ui/hud/player_panel_position_provider.h"
#include "match_ui/player_info_provider.h"
#include "platform/ui/button.h"
#include "platform/ui/label.h"
#include "platform/ui/layout_group.h"

namespace ludo {

class AGameplayEvent;

// The line of a player panel that shows one of three things: the player's name, the rolled values that are still to be played, or the
// button that ends automatic play. Three sixes in a row end the turn. They then stay in the line for a moment, crossed out.
class PlayerStateIndicator : public Component {
 public:
  // Raised when the player wants to play the seat themselves again.
  Event<> onPlayerTakeOver;

  Ref<LinearLayoutGroup> playerInfoGrid;     // the name and the autoplay state
  Ref<SceneObject> playerAutoPlayContainer;  // the autoplay state, at which an arrow points
  Ref<Label> playerName;
  Ref<Button> playerAutoPlayButton;
  Ref<LinearLayoutGroup> diceResultsGrid;
  Ref<LinearLayoutGroup> penaltyCrossSignGrid;  // optional
  float playerNameShowDelay = 1.2F;             // how long a penalty roll stays after its turn, in seconds
  Template<DiceResultItem> diceResultTemplate;
  std::vector<Ref<Image>> playerDistinctiveColorItems;

  // Whether the seat has the turn; set by the panel.
  bool IsTurn = false;

  void Init(IPlayerPanelPositionProvider& positionProvider);
  void InitPlayer(IPlayerInfoProvider& playerInfoProvider);
  void InitColor();
  void Reset();
  // Called when the seat plays no more: only its name stays.
  void Hide();
  void FlipHorizontal();
  void SetPlayerName(std::string_view name);

  // --- the values still to be played ---
  void SetRolledDiceState(const std::vector<std::shared_ptr<DiceResultData>>& unusedDices);
  void AddDiceResult(const DiceResult& result);
  void AddDiceResults(const std::vector<DiceResult>& diceResults);
  // Removes all values, unless a penalty is still to be shown with them.
  void ClearDiceResults();
  // Removes the oldest die with this value.
  void DiceResultUsed(int result);
  // Removes the values of the newest `count` dice; a negative count removes all.
  void RemoveDiceResults(int count);
  // Shows either the values or the name.
  void SetDiceResultsVisibility(bool show);
  void ChangeToPlayerNameView() { SetDiceResultsVisibility(false); }
  void ChangeToDiceResultsView() { SetDiceResultsVisibility(true); }

  // --- autoplay ---
  void AutoplayEnabled();
  void AutoplayDisabled();
  void SetAutoPlayerPointerEnabled();
  void RepositionAutoPlayerPointer();

  // Shows the player's name again. Also ends the display of a penalty.
  void PlayerNameShow();

 private:
  void OnGameplayEvent(const AGameplayEvent& gameplayEvent);
  void OnTakeOverClick();

  IPlayerInfoProvider* ludoPlayerInfoProvider = nullptr;
  IPlayerPanelPositionProvider* playerPanelPositionProvider = nullptr;
  std::vector<Ref<DiceResultItem>> diceResultItems;  // oldest first
  Ref<SceneObject> autoPlayPointer;
  bool isPenalty = false;  // the last roll was a third six
  int penaltyDisplay = 0;  // number of the penalty being shown; 0 for none
  int penaltyCount = 0;
};

}  // namespace ludo
