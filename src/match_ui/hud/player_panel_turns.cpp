/*
 * Takes a seat's panel through a turn: TurnStart prepares the dice, avatar and indicator, the
 * WaitFor methods end the running countdown and may start another, and TurnEnd leaves the clean-up
 * to a routine one frame later. The countdown runs on the scene's coroutine runner under the
 * handle timer, so that StopWaitingUserAction can end it before its time-out action fires. A roll
 * goes out through onRollDice. Its outcome comes back through AllRollsComplete and, for the
 * penalty flag, through the gameplay events.
 */
#include "core/managers/gameplay_events_manager.h"
#include "core/singletons/coroutine_runner.h"
#include "engine/events/gameplay_events.h"
#include "match_ui/hud/game_view_controller.h"
#include "platform/device/input.h"
#include "platform/loop/time.h"
#include "services/sound/sound_manager.h"

namespace ludo {

void PlayerPanelBase::TurnStart(const DiceResults& unusedDices, const DiceResults& lastRolledDice) {
  if (turnEnd.IsRunning()) {  // the seat's last turn has ended in this same frame
    // The clean-up that TurnEnd put off must happen now: left running, it would hide the new
    // turn's dice one frame later.
    StopRoutine(turnEnd);
    ClearTurn();
  }
  ShowRedGlow(false);
  const bool isOwner = ludoPlayerInfoProvider->GetIsOwner();
  ownerPlayerDiceContainer->Object().SetActive(isOwner);
  if (enemyPlayerDiceContainer) enemyPlayerDiceContainer->Object().SetActive(!isOwner);
  PlayerDiceContainer().Show(lastRolledDice, isOwner);

  playerStateIndicator->IsTurn = true;
  // Resetting the opposite trigger drops a scale-down still pending from a turn that has just
  // ended, which could otherwise shrink the avatar again.
  avatarAnimator->SetTrigger(AvatarScaleUpTrigger);
  avatarAnimator->ResetTrigger(AvatarScaleDownTrigger);
  GameplayEventsManager::Instance()->SubscribeToEvent({this, &PlayerPanelBase::OnGameplayEvent});
  isPenalty = false;
  SetRolledDiceState(unusedDices);
}

void PlayerPanelBase::TurnEnd() {
  StopWaitingUserAction();
  StopRoutine(turnEnd);
  turnEnd = StartRoutine(FrameDelayForTurnEnd());
  avatarAnimator->SetTrigger(AvatarScaleDownTrigger);
  avatarAnimator->ResetTrigger(AvatarScaleUpTrigger);
  GameplayEventsManager::Instance()->UnsubscribeFromEvent({this, &PlayerPanelBase::OnGameplayEvent});
  // ClearTurn runs a frame later and so finds IsTurn already false; PlayerStateIndicator starts
  // its crossed-out display of a penalty only then.
  playerStateIndicator->IsTurn = false;
}

Routine PlayerPanelBase::FrameDelayForTurnEnd() {
  PlayerDiceContainer().ResetDiceAnim();
  co_yield NextFrame();
  ClearTurn();
}

void PlayerPanelBase::ClearTurn() {
  PlayerDiceContainer().Hide();
  RemoveDiceResults(-1);
  StopWaitingReroll();
}

void PlayerPanelBase::OnGameplayEvent(const AGameplayEvent& gameplayEvent) {
  if (auto* dice = dynamic_cast<const DiceResultGameplayEvent*>(&gameplayEvent)) isPenalty = dice->IsPenalty;
}

void PlayerPanelBase::WaitForRollDice(Callback<void()> timeIsUpAction, bool withTimer) {
  allowReroll = true;
  StopWaitingUserAction();
  if (withTimer)
    StartTimer({this, [this, timeIsUpAction] {
                  StopWaitingReroll();
                  timeIsUpAction();
                }});
  SetDicePointerEnabled();
  // This comes last so that the roll finds the countdown already running and AllRollsComplete can
  // stop it.
  if (withTimer && Time::Now() - rollTappedAt < EarlyRollTime) RollClicked();
}

// A player who sees their turn or a bonus roll coming may tap the die a moment too early. WaitForRollDice then rolls at once.
void PlayerPanelBase::OnUpdate() {
  if (!Input::WasPointerPressed() || !ownerPlayerDiceContainer->IsTappedEarly()) return;
  rollTappedAt = Time::Now();
  ownerPlayerDiceContainer->Nod();
}

void PlayerPanelBase::WaitForTokenMove(Callback<void()> timeIsUpAction) {
  StopWaitingUserAction();
  HideBubbleMessage();  // the bubble lies over the yard, where the user may have to choose a token
  StartTimer(std::move(timeIsUpAction));
}

void PlayerPanelBase::WaitForPlayerTurn() {
  StopWaitingUserAction();
  StartTimer(nullptr);
}

void PlayerPanelBase::StartTimer(Callback<void()> timeIsUpAction) {
  timer = SceneCoroutineRunner::Instance()->StartRoutine(WaitForUserAction(std::move(timeIsUpAction)));
}

Routine PlayerPanelBase::WaitForUserAction(Callback<void()> timeIsUpAction) {
  float time = playerActionWaitTime;
  // The locals live in the coroutine's frame, so the references held by this lambda stay valid
  // across each co_yield.
  const auto part = [&] {
    // Time already missed shortens the countdown, and the minimum keeps it from growing again:
    // with a wait of 10 seconds, 8 left and 5 missed, time becomes 5 and the result 0.5.
    time = std::min(time, playerActionWaitTime - gameInfoProvider->GetMissedDecisionTime());
    return time / playerActionWaitTime;
  };
  UpdateAvatarTimerValue(part());
  // The body runs at least once, so the time-out action comes a frame after the start at the
  // earliest, even if no time was left.
  do {
    co_yield NextFrame();
    time -= Time::Delta();
    const float left = part();
    if (left < timerSoundTriggerValue && !timerSoundPlaying && ludoPlayerInfoProvider->GetIsOwner()) {
      // The flag starts the sound once per countdown rather than in each frame below the
      // threshold; StopTimer clears it.
      timerSoundPlaying = true;
      SoundManager::Instance()->Play(SoundManager::TurnTimeDepletingSoundID, true);
    }
    UpdateAvatarTimerValue(left);
  } while (time > 0);
  timeIsUpAction();
}

void PlayerPanelBase::StopTimer() {
  if (timerSoundPlaying && ludoPlayerInfoProvider->GetIsOwner()) {
    timerSoundPlaying = false;
    SoundManager::Instance()->StopEffectSound(SoundManager::TurnTimeDepletingSoundID);
  }
  UpdateAvatarTimerValue(-1);
}

void PlayerPanelBase::StopWaitingUserAction() {
  StopTimer();
  if (auto* runner = SceneCoroutineRunner::Instance()) runner->StopRoutine(timer);
  timer = {};
}

void PlayerPanelBase::Reset() {
  if (auto* runner = SceneCoroutineRunner::Instance()) runner->StopRoutine(timer);
  ownerPlayerDiceContainer->DisableClick();
  ownerPlayerDiceContainer->StopAnimating();
  StopWaitingReroll();
}

void PlayerPanelBase::AnimateDice(const std::vector<int>& values, DiceType type, float animateTime, Callback<void()> onComplete) {
  PlayerDiceContainer().AnimateDice(values, type, animateTime, ludoPlayerInfoProvider->GetIsOwner(), std::move(onComplete));
}

void PlayerPanelBase::AllRollsComplete(const std::vector<DiceResult>& results) {
  // An empty result leaves both the countdown and the previous lastRollResults as they are.
  if (!results.empty()) {
    lastRollResults = results;
    StopWaitingUserAction();
    playerStateIndicator->AddDiceResults(results);
  }
  if (isPenalty) ShowRedGlow(true);
}

void PlayerPanelBase::RollClicked() {
  // Uses up an early tap, so that it cannot roll again in a later wait: at time 3 the difference
  // is 3 + EarlyRollTime, which is no longer below the limit.
  rollTappedAt = -EarlyRollTime;
  ownerPlayerDiceContainer->DisableClick();
  StopWaitingReroll();
  const int goldenDice = ludoPlayerInfoProvider->GetGoldenDiceRollsCount() + ludoPlayerInfoProvider->GetGoldenDiceRollsInTurnCount();
  goldenDicePanel->SetActive(goldenDice > 0);
  if (goldenDice > 0) goldenDiceCountText->SetText("x" + std::to_string(goldenDice));
  // Cleared before the event, because results that arrive while it is raised would otherwise be
  // lost.
  lastRollResults.clear();
  onRollDice.Raise();
}

void PlayerPanelBase::PayReroll(int price) {
  playerDiceReroll->SetRerollPrice(price);
  playerDiceReroll->DecreaseGems();
  playerDiceReroll->PrepareRerollDice();
  if (auto* display = GameViewController::InstanceIfAny()) display->SetCurrency();
  ShowRedGlow(false);
}

void PlayerPanelBase::ShowRedGlow(bool show) {
  if (auto& glow = ownerPlayerDiceContainer->DicePanelRedGlow) glow->SetActive(show);
}

void PlayerPanelBase::AITakeOver() {
  // Ends the countdown first, so that its time-out action cannot fire while the seat plays
  // automatically.
  StopWaitingUserAction();
  playerStateIndicator->AutoplayEnabled();
  ownerPlayerDiceContainer->DisableClick();
  playerDiceReroll->Hide();
}

void PlayerPanelBase::ShowRerollIfNeeded() {
  if (ludoPlayerInfoProvider->GetIsOwner() && ludoPlayerInfoProvider->GetIsRerollEnabled()) playerDiceReroll->Show();
}

void PlayerPanelBase::OfferRerollAgain() {
  allowReroll = true;
  EnableReroll();
}

void PlayerPanelBase::EnableReroll() {
  if (allowReroll && playerDiceReroll->CheckGemsAreEnough() && ludoPlayerInfoProvider->GetIsRerollEnabled())
    playerDiceReroll->ActivateReroll();
}

}  // namespace ludo
