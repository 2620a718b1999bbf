#include <algorithm>

#include "data/enums/match.h"
#include "engine/generator/game_step_generator.h"
#include "engine/logic/ludo_game_logic.h"
#include "engine/room/ludo_network_game_manager.h"
#include "engine/seats/ludo_player.h"
#include "lobby/tutorial/tutorial_manager.h"
#include "match/board/ludo_board.h"
#include "match/chat/ludo_chat_manager.h"
#include "match/controller/ludo_game_controller.h"
#include "match/controller/match_playback.h"

// The turns. One device drives each seat: its owner's, or the master's for bots and for people who are away. It opens the seat's turn and
// generates steps; every device, this one included, gets them from the room and plays them (`MatchPlayback`). When none is left, the turn
// goes on from the state that the steps have led to.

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
  GivePlaces();
  auto room = CurrentRoom();
  if (!room || room->GameFinished() || end->HasBegun()) return;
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
  if (playback->AreAllPlayed()) PutTokensRight();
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
  room->WriteTogether({this, [&] {
                         LudoGameLogic()->ClaimRewards(steps);
                         gameStepGenerator->ApplySteps(steps);
                         room->AddSteps(steps);
                       }});
  GivePlaces();
}

void LudoGameController::GivePlaces() {
  auto room = CurrentRoom();
  if (!room || !room->GameStarted() || room->GameFinished()) return;
  for (const LudoPlayer* seat : GetOwnedPlayers()) {
    const auto record = room->GetPlayerDynamic(seat->SlotIndex);
    const auto all = static_cast<int>(room->GetPlayerTokens(seat->SlotIndex).size());
    const auto home = static_cast<int>(room->GetPlayerTokensInHome(seat->SlotIndex).size());
    if (record && record->Place < 0 && home > 0 && LudoGameLogic()->GameFinishRule->CheckPlayerFinished(all, home))
      room->AddFinishedPlayer(seat->SlotIndex);
  }
}

void LudoGameController::NewStepsReceived(const Steps& newSteps) {
  // Just after a return, whoever stood in for the user may still have decided.
  const auto isUsers = [this](const auto& step) {
    const auto* playerStep = dynamic_cast<const APlayerStep*>(step.get());
    return playerStep && ownerPlayer && playerStep->PlayerSlotIndex == ownerPlayer->SlotIndex;
  };
  if (std::ranges::any_of(newSteps, isUsers)) ownerPlayer->EndDecision();
  playback->Add(newSteps);
}

void LudoGameController::PlayerLeftTheRoom(int playerSlotIndex) {
  if (!IsGameStarted()) return;
  ludoChatManager->UpdateChatDialogPlayerPanels();
  LudoPlayer* leaver = GetPlayerBySlotIndex(playerSlotIndex);
  // Who is only away keeps the tokens on the board, and what they were doing is still to be seen.
  const bool isStepDropped = leaver && leaver->IsLeft() && playback->DropPlayingStepOf(playerSlotIndex);
  auto holder = TurnHolder();
  if (holder && activePlayer && activePlayer->SlotIndex == playerSlotIndex && holder->PlayerSlotIndex == playerSlotIndex)
    SetNextPlayerTurnView();
  DoNextMoveIfPossible(true, playerSlotIndex);
  if (isStepDropped) playback->GoOn();
}

}  // namespace ludo
