#include <algorithm>

#include "core/singletons/coroutine_runner.h"
#include "data/enums/match.h"
#include "data/enums/tiles.h"
#include "engine/generator/game_step_generator.h"
#include "engine/logic/ludo_game_logic.h"
#include "engine/room/ludo_network_game_manager.h"
#include "engine/seats/ludo_player.h"
#include "lobby/tutorial/tutorial_manager.h"
#include "match/board/ludo_board.h"
#include "match/chat/ludo_chat_manager.h"
#include "match/controller/ludo_game_controller.h"

// The turns. One device drives each seat: its owner's, or the master's for bots and for people who are away. It opens the seat's turn and
// generates steps; every device, this one included, gets them from the room and plays them strictly one after the other. When none is left,
// the turn goes on from the state that the steps have led to.

namespace ludo {

std::vector<LudoPlayer*> LudoGameController::GetOwnedPlayers() {
  const bool isMaster = IsMasterClient();
  auto seats = LudoPlayers();
  std::erase_if(seats, [&](LudoPlayer* seat) {
    const bool isOwned = seat == ownerPlayer || (isMaster && (seat->IsBot || !seat->IsPlayerActive()));
    return !seat->IsInitialized || seat->IsLeft() || !isOwned;
  });
  return seats;
}

bool LudoGameController::OwnsSeat(int slotIndex) {
  return std::ranges::any_of(GetOwnedPlayers(), [&](LudoPlayer* seat) { return seat->SlotIndex == slotIndex; });
}

bool LudoGameController::IsTurnHolderOnwerAndStillPlaying() const {
  auto holder = TurnHolder();
  return holder && ownerPlayer && holder->PlayerSlotIndex == ownerPlayer->SlotIndex && !holder->TurnEnded;
}

void LudoGameController::DoNextMoveIfPossible(bool playerLeft, int leftPlayerSlotIndex) {
  auto room = CurrentRoom();
  if (!room || room->GameFinished()) return;
  auto holder = room->GetTurnHolder();
  int slot = room->GetNextTurnHolderSlotIndex();
  bool isNewTurn = true;
  if (holder) {
    const int holderSlot = holder->PlayerSlotIndex;
    LudoPlayer* holderSeat = GetPlayerBySlotIndex(holderSlot);
    if (holderSeat && holderSeat->IsLeft()) leftPlayerSlotIndex = holderSlot;
    const int next = slot;
    if (playerLeft && leftPlayerSlotIndex != holderSlot) {
      // Only the seat whose turn was to come leaves a gap. It may no longer count as the next one, now that it has left.
      const int partsCount = std::max(room->BoardPartsCount(), 1);
      auto turnsUntil = [&](int seat) { return (seat - holderSlot + partsCount - 1) % partsCount; };
      if (!holder->TurnEnded || leftPlayerSlotIndex < 0 || turnsUntil(leftPlayerSlotIndex) > turnsUntil(next)) return;
    }
    LudoPlayer* left = GetPlayerBySlotIndex(leftPlayerSlotIndex);
    isNewTurn = holder->TurnEnded || (left && left->IsLeft());
    slot = isNewTurn ? next : holderSlot;
  }
  if (slot < 0 || !OwnsSeat(slot)) return;  // nobody plays any more, or another device drives the seat

  if (isNewTurn) {
    holder = std::make_shared<TurnHolderPlayerData>(slot);
    holder->DiceRolls.push_back(std::make_shared<DiceData>(DiceType::Default, ERollType::NewRoll));
    if (slot == room->FirstPlayerSlot()) room->IncreaseGameRound();
    room->AddTurnHolder(holder);
  }
  if (IsTutorialGame() && !TutorialManager::Instance()->CanPlayGameNextStep()) return;
  if (holder->PlayerSlotIndex == slot && !holder->TurnEnded) LudoGameLogic()->DoNextMove(slot, 0, -1);
}

void LudoGameController::TurnHolderChanged() {
  if (!currentPlayingStep && unusedSteps.empty()) PutTokensRight();
  SetTurnHolderTurnView();
  if (auto holder = TurnHolder()) LudoGameLogic()->TurnStart(holder->PlayerSlotIndex);
}

// Between two turns, when every step has been played, the tokens stand where the room has them. Only two devices that moved for one seat at
// the same time, because its player was just coming back, can have left one elsewhere.
void LudoGameController::PutTokensRight() {
  auto room = CurrentRoom();
  if (!room || !room->GameStarted()) return;
  for (const auto& record : room->GetAllTokens()) {
    LudoPlayer* seat = GetPlayerBySlotIndex(record->PlayerSlotIndex);
    const Token* token = seat ? seat->GetTokenById(record->Id) : nullptr;
    TokenHolder* place = ludoBoard->GetTokenHolderByData(*record, hostIndex);
    if (token && place && token->TokenHolder != place)
      seat->MoveTokenToPosition(record->Id, record->PositionId, record->TileType, ETokenMoveType::Straight, 0, nullptr);
  }
}

void LudoGameController::SetTurnHolderTurnView() {
  auto holder = TurnHolder();
  LudoPlayer* seat = holder ? GetPlayerBySlotIndex(holder->PlayerSlotIndex) : nullptr;
  if (!seat) return;
  LogGameRounds();
  seat->TurnStart(holder->UnusedDices, holder->LastRolledDice);
  LogPlayersRubberBanding();
}

void LudoGameController::SetNextPlayerTurnView() {
  auto room = CurrentRoom();
  if (!room || room->GameFinished() || !room->GetTurnHolder()) return;
  const int next = room->GetNextTurnHolderSlotIndex();
  LudoPlayer* seat = GetPlayerBySlotIndex(next);
  if (seat && !OwnsSeat(next)) seat->TurnStart({}, {});
}

void LudoGameController::SynchronizeGeneratedSteps(const Steps& steps) {
  auto room = CurrentRoom();
  if (steps.empty() || !room) return;
  gameStepGenerator->ApplySteps(steps);
  room->AddSteps(steps);
}

void LudoGameController::NewStepsReceived(const Steps& steps) {
  for (const auto& step : steps) {
    if (step) unusedSteps.push_back(step);
    // Just after a return, whoever stood in for the user may still have decided.
    const auto* playerStep = dynamic_cast<const APlayerStep*>(step.get());
    if (playerStep && ownerPlayer && playerStep->PlayerSlotIndex == ownerPlayer->SlotIndex) ownerPlayer->EndDecision();
  }
  PlaySteps();
}

// A step can be over inside the call that begins it, and another device may send any number of those. So this goes on with the next by
// itself, instead of being called again from within.
void LudoGameController::PlaySteps() {
  const bool isInsideStep = std::exchange(isBeginningStep, true);
  do {
    hasEndedAtOnce = false;
    Guarded("A step of the match", [this] { PlayNextStep(); });
  } while (hasEndedAtOnce);
  isBeginningStep = isInsideStep;
}

void LudoGameController::PlayNextStep() {
  auto room = CurrentRoom();
  if (!room || room->GameFinished() || unusedSteps.empty()) {
    DoNextMoveIfPossible(false, -1);
    return;
  }
  if (currentPlayingStep) return;  // its end leads here again
  currentPlayingStep = unusedSteps.front();
  unusedSteps.pop_front();
  const int number = ++playingStepNumber;

  auto* playerStep = dynamic_cast<APlayerStep*>(currentPlayingStep.get());
  LudoPlayer* seat = playerStep ? GetPlayerBySlotIndex(playerStep->PlayerSlotIndex) : nullptr;
  // Who has left has no tokens any more. But one that they captured has yet to go back to its yard.
  if (seat && seat->IsLeft() && !dynamic_cast<TokenCaptureStep*>(playerStep)) {
    PlayStepComplete();
    return;
  }
  auto* motion = dynamic_cast<AMotionStep*>(currentPlayingStep.get());
  auto holder = room->GetTurnHolder();
  if (motion && holder && holder->PlayerSlotIndex == motion->PlayerSlotIndex && motion->StepPlayDelay > 0)
    // The delay may come from another device, which must not hold up the match.
    SceneCoroutineRunner::Instance()->StartRoutine(
        WaitForSecondsRoutine(std::min(motion->StepPlayDelay, LongestStepPlayDelay), {this, [this, number] { PlayStep(number); }}));
  else
    PlayStep(number);
}

// `number` tells a step from those that began after it was dropped, when a wait or a motion of it ends late.
void LudoGameController::PlayStep(int number) {
  if (number != playingStepNumber || !currentPlayingStep) return;
  auto* motion = dynamic_cast<AMotionStep*>(currentPlayingStep.get());
  auto holder = TurnHolder();
  if (motion && holder && holder->PlayerSlotIndex == motion->PlayerSlotIndex && !holder->TurnEnded)
    if (LudoPlayer* seat = GetPlayerBySlotIndex(holder->PlayerSlotIndex)) seat->StopTurnView();

  auto* use = dynamic_cast<DynamicTileUseStep*>(currentPlayingStep.get());
  float pause = use && use->Type == BoardTileActionType::SilverDice ? SilverDiceStepDelay : StepDelay;
  bool instantNextStep = false;
  if (!unusedSteps.empty()) {
    pause = 0;
    instantNextStep = unusedSteps.front()->InstantPlay();
  }
  const std::shared_ptr<AStep> step = currentPlayingStep;  // which may be over before the call is
  Callback<void()> whenPlayed(this, [this, number] {
    if (number == playingStepNumber && currentPlayingStep) PlayStepComplete();
  });
  LudoGameLogic()->PlayStep(step, StepPlayTime, pause, instantNextStep, std::move(whenPlayed));
}

void LudoGameController::PlayStepComplete() {
  auto step = std::exchange(currentPlayingStep, nullptr);
  auto* playerStep = dynamic_cast<APlayerStep*>(step.get());
  auto holder = TurnHolder();
  if (playerStep && holder && holder->PlayerSlotIndex == playerStep->PlayerSlotIndex) {
    if (dynamic_cast<TurnEndStep*>(playerStep))
      SetNextPlayerTurnView();
    else if (dynamic_cast<AMotionStep*>(playerStep) && !holder->TurnEnded)
      if (LudoPlayer* seat = GetPlayerBySlotIndex(holder->PlayerSlotIndex)) seat->UpdateTurnView();
  }
  hasEndedAtOnce = isBeginningStep;
  if (!isBeginningStep) PlaySteps();
}

void LudoGameController::ClearUnusedSteps() {
  currentPlayingStep = nullptr;
  unusedSteps.clear();
}

void LudoGameController::PlayerLeftTheRoom(int playerSlotIndex) {
  if (!IsGameStarted()) return;
  ludoChatManager->UpdateChatDialogPlayerPanels();
  auto* playing = dynamic_cast<APlayerStep*>(currentPlayingStep.get());
  LudoPlayer* leaver = GetPlayerBySlotIndex(playerSlotIndex);
  // Who is only away keeps the tokens on the board, and what they were doing is still to be seen.
  const bool isPlayingDropped = playing && playing->PlayerSlotIndex == playerSlotIndex && leaver && leaver->IsLeft();
  if (isPlayingDropped) currentPlayingStep = nullptr;
  auto holder = TurnHolder();
  if (holder && activePlayer && activePlayer->SlotIndex == playerSlotIndex && holder->PlayerSlotIndex == playerSlotIndex)
    SetNextPlayerTurnView();
  DoNextMoveIfPossible(true, playerSlotIndex);
  // Nobody reports the end of the dropped step any more.
  if (isPlayingDropped && !currentPlayingStep && !unusedSteps.empty()) PlaySteps();
}

Routine LudoGameController::WaitForSecondsRoutine(float seconds, Callback<void()> onComplete) {
  co_yield Seconds(seconds);
  onComplete();
}

}  // namespace ludo
