#pragma once

#include "core/singletons/mono_singleton.h"
#include "match_ui/hud/player_panel_base.h"

namespace ludo {

class IShownSeat;
class UIHighlightActionableObject;
class UIHoverListener;
struct GameModeData;
struct GameModeGoalData;

// What stands around the board of a match: the player panels, the way out, the gems, the game mode with its goals, and the veil over the
// player's yard when they have finished. Also decides whether a tap may reach the board. This class knows nothing of the match itself. The
// match controller calls it.
class GameViewController : public AController<GameViewController> {
 public:
  static constexpr float GoalsPostionOffset = 0.5F;  // from the board's upper edge to the goals, in world units

  // Builds the controller and all its widgets on the canvas of a match scene. The exit button and its neighbours lie in the safe area.
  static GameViewController& Build(SceneObject& canvas);

  Ref<SceneObject> rubberBandingRoundContainer;  // debug aid
  Ref<Label> rubberBandingRoundNumber;
  Ref<ludo::UIHoverListener> uiHoverListener;
  Template<PlayerPanelBase> playerPanelTemplate;
  Template<PlayerPanelBase> playerPanelTutorialTemplate;  // for the opponents in the tutorial match
  Ref<SceneObject> playerPanelsParent;
  // What the dialogs before a match show over the board. It moves with the board, so that the panels stay visible, and is as much smaller
  // as they are. The panel of a dialog keeps its size, because it pops in.
  std::vector<Ref<SceneObject>> overBoard;
  Ref<Button> exitBtn, finishExitBtn;
  Ref<UIHighlightActionableObject> exitBtnHighlighter;  // lifts the exit button over everything else
  Ref<SceneObject> goalPanelContainer, goalInfoContainer;
  Ref<Image> goalInfoIcon;
  Ref<Label> goalInfoText;
  Ref<Button> gameInfoButton;
  Ref<SceneObject> modeToolitp;  // the popup with the mode's rules points at this object
  Ref<SceneObject> gameModeContainer;
  Ref<Label> gameMode;
  Ref<Image> gameModeIcon;
  Ref<SceneObject> disabledYardsParent;
  Template<SceneObject> disabledYardsTemplate;
  Ref<Label> dimondAmount;
  Ref<SceneObject> dimond;
  Ref<SceneObject> boardClaimedRewardsParent;  // the parent of all `BoardClaimedRewardItem`s

  // --- set-up, in this order ---
  void Init(IGameInfoProvider& infoProvider, Callback<void()> onExitHandler, Callback<bool()> isChatWriting,
            Callback<bool()> activePlayerIsOwnerHandler);
  void Init(Callback<void()> onExitHandler, Callback<bool()> activePlayerIsOwnerHandler);
  // Makes a panel for each seat, in the order of the seats, and connects the two.
  void InitPlayerPanels(IGameInfoProvider& infoProvider, float uiScaleFactor, const std::vector<IShownSeat*>& players, float worldBoardSize,
                        int diceCount, int playerMaxCount, bool tutorialMatch);
  void UpdatePlayerPanelsPosition();
  // Shows the user's gems.
  void SetCurrency();

  // --- during the match ---
  void UpdatePlayerPanelsColor();
  void UpdateDiceItems(int diceCount);
  void InitModeConatiner(const std::shared_ptr<GameModeData>& gameModeData, Callback<void()> gameInfo, bool show);
  void SetEnableInfoButton(bool enable) { gameInfoButton->SetInteractable(enable); }
  // The point of the screen at which the popup with the rules points.
  Vec2 GetInfoButtonPostion() const;
  // Shows the goal above the board; null hides it.
  void UpdateGoalsConatiner(float worldBoardSize, const std::shared_ptr<GameModeGoalData>& goalData);
  // Whether a tap now may be meant for the board.
  bool AllowWorldTouches() const;
  void ExitButtonHighlight();
  void ExitButtonHighlightReset();
  // Shows or hides the exit button, the gems and the goal. Until the player's first match is over, the exit button stays hidden, except in
  // a friends' room.
  void SetActiveTopBarButtons(bool active);
  // Covers the user's yard with a veil, because the user has finished. Both parameters are in world units.
  void UserFinished(Vec2 yardMiddle, Vec2 yardSize);
  void SetRubberBandingLog(int roundNumber, int maxRoundNumber);

  ludo::UIHoverListener& UIHoverListener() const;
  // Whether the chat's text input is open.
  bool InWritingView() const { return checkChatWritingView(); }
  const std::vector<Ref<PlayerPanelBase>>& PlayerPanels() const { return playerPanels; }

  void Initialize() override;

 private:
  void SendQuitEvent();
  void TryToEndGame() { onExit(); }
  void OnGameInfoButtonClick();
  void UpdateGoalsContainerPosition();
  Routine UpdateGoalsContainerPositionWithDelay();
  SceneObject* DisableYard(Vec2 middle, Vec2 size);

  IGameInfoProvider* gameInfoProvider = nullptr;
  Callback<void()> onExit, onGameInfo;
  Callback<bool()> checkChatWritingView, activePlayerIsOwner;
  std::vector<Ref<PlayerPanelBase>> playerPanels;  // by seat
  std::vector<Ref<SceneObject>> disabledYards;
  float boardSize = 0;  // world units
};

}  // namespace ludo
