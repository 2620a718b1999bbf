#pragma once

#include "match_ui/dice/player_dice_container.h"
#include "match_ui/hud/player_avatar.h"
#include "match_ui/hud/player_dice_reroll.h"
#include "match_ui/hud/player_state_indicator.h"
#include "match_ui/player_info_provider.h"
#include "platform/ui/toggle.h"

namespace ludo {

enum class ChatMessageType;

// The panel of one seat, beside its corner of the board: avatar with turn timer, name and state line, dice, reroll offer, finishing place
// and speech bubble. The seat and its controller decide what the panel shows, and hear of taps through the four events. The panel is built
// for the lower left corner and mirrors itself for the others.
class PlayerPanelBase : public Component, public IPlayerPanelPositionProvider {
 public:
  using DiceResults = std::vector<std::shared_ptr<DiceResultData>>;
  static constexpr const char *AvatarScaleUpTrigger = "AvatarScaleUp", *AvatarScaleDownTrigger = "AvatarScaleDown";
  static constexpr float RubberBandingLogContainerVerticalFlipOffset = 90;
  static constexpr float EarlyRollTime = 1;  // seconds for which an early tap on the die counts

  Event<> onRollDice, onRerollDice, onPlayerTakeOver, onAvatarClick;

  // --- authored fields: debug aids ---
  Ref<SceneObject> winToggleContainer;  // optional
  Ref<Toggle> winToggle;
  Ref<SceneObject> rubberBandingLogContainer, rubberBandingLeaderIcon;
  Ref<Label> rubberBandingValue;
  Ref<SceneObject> rubberBandingValueStrike, rubberBandingActiveMark, reverseRubberBandingActiveMark;
  // --- authored fields: the panel ---
  float playerActionWaitTime = 15;      // length of the turn timer in seconds
  float timerSoundTriggerValue = 0.3F;  // the warning sound begins when less than this part of the time is left
  Ref<ludo::PlayerStateIndicator> playerStateIndicator;
  Ref<Button> playerAvatarButton;
  Ref<PlayerAvatar> playerAvatar;
  Ref<SceneObject> playerPanelContainer;                    // the part that is moved to the seat's corner of the board
  Ref<ludo::PlayerDiceContainer> enemyPlayerDiceContainer;  // shows the rolls of another player; optional
  Ref<ludo::PlayerDiceContainer> ownerPlayerDiceContainer;  // the dice that the user taps to roll
  Ref<ludo::PlayerDiceReroll> playerDiceReroll;
  Ref<SceneObject> playerTopContainer, mainPanel, goldenDicePanel;
  Ref<Label> goldenDiceCountText;
  Ref<SceneObject> playerPlaceContainer;
  std::vector<Ref<SceneObject>> playerPlaceIndicators;  // for place 1, 2, ...
  Ref<SceneObject> defaultPlaceIndicator;               // for all further places
  std::vector<Ref<Label>> playerPlaceTexts;
  Ref<Label> defaultPlaceText;
  Ref<Animator> avatarAnimator, avatarBounceAnimator;  // two, so that a bounce doesn't disturb the light of the turn
  std::vector<Ref<Image>> playerDistinctiveColorItems;
  Vec2 boardSizeCoef{1, 1}, boardSizeCoefOffset;  // where the panel stands, in halves of the board from its middle
  Ref<SceneObject> bubbleMessagePositioner;       // where speech bubbles point; optional
  float bubbleMessageOffsetY = -8;
  Ref<SceneObject> playerAvatarScrollContiner;

  // --- set-up, by the match display ---
  void Init(IGameInfoProvider& infoProvider, IPlayerInfoProvider& playerInfoProvider, float worldBoardSize, int diceCount,
            int playerMaxCount);
  void UpdateDiceItems(int diceCount);
  void UpdatePanelPosition();
  void UpdateColor();
  // These show and hide the roulette of faces that runs while the seat is free.
  virtual void ScrollAvatars() { playerAvatarScrollContiner->SetActive(true); }
  virtual void StopScrollingAvatars() { playerAvatarScrollContiner->SetActive(false); }
  virtual void SetPlayerAvatarFoMatchMaking(const std::string& /*avatarUrl*/, bool /*isAvatarEmbedded*/) {}

  // --- who sits here, by the seat ---
  void SetPlayerName(std::string_view name) { playerStateIndicator->SetPlayerName(name); }
  // Shows the dice in the seat's skin.
  void SetUpDice();
  virtual void SetPlayerAvatarPreview();
  virtual void RemovePlayerAvatarPreview() {}
  virtual void PlayerLeft() {}
  // Called when the seat has its place. `place` counts from 1.
  void FinishedGame(bool hasPrizedPlace, int place, Color placeColor);
  void ShowBubbleMessage(const std::string& message, ChatMessageType messageType);
  void HideBubbleMessage();
  void MutePlayer() { playerAvatar->MutePlayer(); }
  void UnmutePlayer() { playerAvatar->UnmutePlayer(); }
  void Hide() { Object().SetActive(false); }

  // --- a turn, by the seat and its human controller ---
  void TurnStart(const DiceResults& unusedDices, const DiceResults& lastRolledDice);
  void TurnEnd();
  // Asks the user to roll. When the time runs out, the reroll offer closes, and then `timeIsUpAction` is called.
  void WaitForRollDice(Callback<void()> timeIsUpAction, bool withTimer);
  // Starts the turn timer, while the user must choose a token.
  void WaitForTokenMove(Callback<void()> timeIsUpAction);
  // Starts the turn timer of a seat for which the user doesn't decide. Nothing happens when it runs out.
  void WaitForPlayerTurn();
  void StopWaitingUserAction();
  // Rolls the dice and calls back once they lie still. Don't show or reset the dice before that, because then the callback would never be
  // called.
  void AnimateDice(const std::vector<int>& values, DiceType type, float animateTime, Callback<void()> onComplete);
  // Called when a roll has been shown. Adds its values to those that are still to be played.
  void AllRollsComplete(const std::vector<DiceResult>& results);
  void RemoveDiceResults(int diceCount) { playerStateIndicator->RemoveDiceResults(diceCount); }
  void DiceResultUsed(int result) { playerStateIndicator->DiceResultUsed(result); }
  // Shows that the seat is played automatically until the user takes it back.
  void AITakeOver();
  void ShowRerollIfNeeded();
  // Opens the reroll offer if the seat may have it and the gems suffice.
  void EnableReroll();
  // Offers a reroll for a throw that this panel hasn't shown, because its player was away.
  void OfferRerollAgain();
  bool RerollTimerActive() const { return playerDiceReroll->IsRerollTimerActive(); }
  void AddRerollTimeUpListener(Callback<void()> listener) { playerDiceReroll->AddRerollTimeUpListener(std::move(listener)); }
  // Takes the gems for a reroll, and shows what the next one costs.
  void PayReroll(int price);
  void StopWaitingReroll() { playerDiceReroll->StopWaitingReroll(); }
  void Reset();

  // --- debug aids ---
  void SetRubberBandingLog(bool leader, int score, int scoreDiff, bool rubberLogicEnabled, bool reverseRubberLogicEnabled,
                           bool rubberActive, bool reverseRubberActive, bool notAffecting);
  void ShowPlayerWinToggle();
  bool GetPlayerWinToggleIsOn() const { return winToggle && winToggle->IsOn(); }

  // --- its parts ---
  PlayerAvatar& Avatar() const { return *playerAvatar; }
  Animator& AvatarAnimator() const { return *avatarBounceAnimator; }
  // The dice in use: on the user's panel those to tap, on other panels those that only show rolls.
  ludo::PlayerDiceContainer& PlayerDiceContainer() const;
  // The last die of the dice in use, at which silver dice from the board aim; null before the dice are made.
  SceneObject* PlayerLastDiceContainerTransform() const { return PlayerDiceContainer().GetLastDiceTransform(); }
  float PlayerActionWaitTime() const { return playerActionWaitTime; }
  ludo::PlayerStateIndicator& PlayerStateIndicator() const { return *playerStateIndicator; }
  ludo::PlayerDiceReroll& PlayerDiceReroll() const { return *playerDiceReroll; }

  // --- for its widgets ---
  SceneObject* PointOnRectTransform(SceneObject& target) override { return PointAt(target, {0, playerDirection.y}); }
  SceneObject* PointFromSide(SceneObject& target) override { return PointAt(target, {-playerDirection.x, 0}); }
  void RepositionPoint(SceneObject& target, SceneObject& point) override;

  void OnCreate() override;
  void OnUpdate() override;
  void OnLateUpdate() override;

 protected:
  virtual void InitComponents();
  virtual void UpdateAvatarTimerValue(float /*fillAmount*/) {}
  virtual void OnAvatarClick() {}

  IPlayerInfoProvider* ludoPlayerInfoProvider = nullptr;
  IGameInfoProvider* gameInfoProvider = nullptr;

 private:
  void FlipVertically();
  void FlipHorizontally();
  void OnScreenChanged() { repositionRequired = true; }
  void OnGameplayEvent(const AGameplayEvent& gameplayEvent);

  SceneObject* PointAt(SceneObject& target, Vec2 direction) const;
  void StartTimer(Callback<void()> timeIsUpAction);
  Routine WaitForUserAction(Callback<void()> timeIsUpAction);
  void StopTimer();
  Routine FrameDelayForTurnEnd();
  void ClearTurn();
  void RollClicked();
  void ShowRedGlow(bool show);
  void SetRolledDiceState(const DiceResults& unusedDices) { playerStateIndicator->SetRolledDiceState(unusedDices); }
  void SetDicePointerEnabled() { ownerPlayerDiceContainer->EnableClick(); }

  int popupInstanceIndex = -1;  // number of this panel's own speech bubble
  float boardSize = 0;          // world units
  bool allowReroll = false, repositionRequired = false, flipVertical = false, flipHorizontal = false;
  bool timerSoundPlaying = false, singleDice = false, isPenalty = false;
  Vec2 playerDirection;
  Vec2 ownerDiceContainerLocalPosition;
  std::vector<DiceResult> lastRollResults;
  double rollTappedAt = -EarlyRollTime;  // when the player last tapped the die too early
  RoutineHandle timer, turnEnd;
};

}  // namespace ludo
