#include "match/controller/match_playback.h"

#include <algorithm>

#include "core/singletons/coroutine_runner.h"
#include "data/enums/match.h"
#include "data/enums/tiles.h"
#include "engine/room/ludo_network_game_room.h"
#include "match/controller/ludo_game_controller.h"
#include "match/logic/ludo_game_logic.h"
#include "match/seats/ludo_player.h"

namespace ludo {

void MatchPlayback::Add(const Steps& steps) {
  std::ranges::copy_if(steps, std::back_inserter(unusedSteps), [](const auto& step) { return step != nullptr; });
  // The playing step has laid a functional tile, which is visible at once. The pause after it is only there for the eye, so end it now.
  // Otherwise it would delay the player's next roll.
  if (!unusedSteps.empty() && std::dynamic_pointer_cast<DynamicTileAddStep>(currentPlayingStep)) return PlayStepComplete();
  PlaySteps();
}

void MatchPlayback::ClearUnusedSteps() {
  currentPlayingStep = nullptr;
  unusedSteps.clear();
  results.clear();
}

void MatchPlayback::AfterArrivals(Callback<void()> show) {
  const auto leadsHome = [](const auto& step) {
    const auto* move = dynamic_cast<const TokenMoveStep*>(step.get());
    return move && move->ResultTileType == ETokenHolderType::Home;
  };
  const auto last = std::ranges::find_if(unusedSteps.rbegin(), unusedSteps.rend(), leadsHome);
  const auto waiting = static_cast<size_t>(unusedSteps.rend() - last);
  const size_t current = currentPlayingStep && (waiting > 0 || leadsHome(currentPlayingStep)) ? 1 : 0;
  results.push_back({waiting + current, std::move(show)});
  ShowWhatWaits();
}

void MatchPlayback::ShowWhatWaits() {
  while (!results.empty() && results.front().stepsBefore == 0) {
    const Result result = std::move(results.front());
    results.pop_front();
    result.show();
  }
}

bool MatchPlayback::DropPlayingStepOf(int slotIndex) {
  const auto* playing = dynamic_cast<APlayerStep*>(currentPlayingStep.get());
  if (!playing || playing->PlayerSlotIndex != slotIndex) return false;
  EndStep();
  return true;
}

std::shared_ptr<AStep> MatchPlayback::EndStep() {
  for (Result& result : results)
    if (result.stepsBefore > 0) result.stepsBefore--;
  return std::exchange(currentPlayingStep, nullptr);
}

void MatchPlayback::GoOn() {
  if (!currentPlayingStep && !unusedSteps.empty()) PlaySteps();
}

// A step can end inside the call that begins it, and another device may send any number of such steps. So this loops, instead of calling
// itself for each one.
void MatchPlayback::PlaySteps() {
  const bool isInsideStep = std::exchange(isBeginningStep, true);
  do {
    hasEndedAtOnce = false;
    Guarded("A step of the match", [this] { PlayNextStep(); });
  } while (hasEndedAtOnce);
  isBeginningStep = isInsideStep;
}

void MatchPlayback::PlayNextStep() {
  auto room = match->CurrentRoom();
  // Without a room no more steps are played, so the results that wait for them are shown now.
  if (!room)
    for (Result& result : results) result.stepsBefore = 0;
  ShowWhatWaits();
  if (!room || unusedSteps.empty()) {
    match->DoNextMoveIfPossible(false, -1);
    return;
  }
  if (currentPlayingStep) return;  // the end of that step leads here again
  currentPlayingStep = unusedSteps.front();
  unusedSteps.pop_front();
  const int number = ++playingStepNumber;

  auto* playerStep = dynamic_cast<APlayerStep*>(currentPlayingStep.get());
  LudoPlayer* seat = playerStep ? match->GetPlayerBySlotIndex(playerStep->PlayerSlotIndex) : nullptr;
  // A player who has given up has no tokens, so their steps are skipped. Only a token that they captured must still go back to its yard.
  if (seat && seat->HasGivenUp() && !dynamic_cast<TokenCaptureStep*>(playerStep)) {
    PlayStepComplete();
    return;
  }
  auto* motion = dynamic_cast<AMotionStep*>(currentPlayingStep.get());
  auto holder = room->GetTurnHolder();
  if (motion && holder && holder->PlayerSlotIndex == motion->PlayerSlotIndex && motion->StepPlayDelay > 0)
    // The delay may come from another device, which must not hold up the match.
    SceneCoroutineRunner::Instance()->StartRoutine(
        WaitForSeconds(std::min(motion->StepPlayDelay, LongestStepPlayDelay), {this, [this, number] { PlayStep(number); }}));
  else
    PlayStep(number);
}

// `number` identifies the step. A wait or a motion of a dropped step may end late, when another step is already playing.
void MatchPlayback::PlayStep(int number) {
  if (number != playingStepNumber || !currentPlayingStep) return;
  auto* motion = dynamic_cast<AMotionStep*>(currentPlayingStep.get());
  auto holder = match->TurnHolder();
  if (motion && holder && holder->PlayerSlotIndex == motion->PlayerSlotIndex)
    if (LudoPlayer* seat = match->GetPlayerBySlotIndex(holder->PlayerSlotIndex)) seat->StopTurnView();

  auto* use = dynamic_cast<DynamicTileUseStep*>(currentPlayingStep.get());
  float pause = use && use->Type == BoardTileActionType::SilverDice ? SilverDiceStepDelay : StepDelay;
  bool instantNextStep = false;
  if (!unusedSteps.empty()) {
    pause = 0;
    instantNextStep = unusedSteps.front()->InstantPlay();
  }
  const std::shared_ptr<AStep> step = currentPlayingStep;  // keeps the step alive: it may be over before the call below returns
  Callback<void()> whenPlayed(this, [this, number] {
    if (number == playingStepNumber && currentPlayingStep) PlayStepComplete();
  });
  match->LudoGameLogic()->PlayStep(step, StepPlayTime, pause, instantNextStep, std::move(whenPlayed));
}

void MatchPlayback::PlayStepComplete() {
  const auto step = EndStep();
  auto* playerStep = dynamic_cast<APlayerStep*>(step.get());
  auto holder = match->TurnHolder();
  if (playerStep && holder && holder->PlayerSlotIndex == playerStep->PlayerSlotIndex) {
    if (dynamic_cast<TurnEndStep*>(playerStep))
      match->SetNextPlayerTurnView();
    else if (dynamic_cast<AMotionStep*>(playerStep) && !holder->TurnEnded)
      if (LudoPlayer* seat = match->GetPlayerBySlotIndex(holder->PlayerSlotIndex)) seat->UpdateTurnView();
  }
  hasEndedAtOnce = isBeginningStep;
  if (!isBeginningStep) PlaySteps();
}

}  // namespace ludo
