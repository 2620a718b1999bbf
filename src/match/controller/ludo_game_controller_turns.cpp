#include <algorithm>

#include "data/data_manager.h"
#include "data/enums/match.h"
#include "data/enums/rewards.h"
#include "data/records/match_start.h"
#include "data/records/user_data.h"
#include "engine/generator/game_step_generator.h"
#include "engine/room/ludo_network_game_manager.h"
#include "match/board/ludo_board.h"
#include "match/chat/ludo_chat_manager.h"
#include "match/controller/ludo_game_controller.h"
#include "match/controller/match_playback.h"
#include "match/logic/ludo_game_logic.h"
#include "match/seats/ludo_player.h"
#include "platform/loop/time.h"
#include "race/leader_board_manager.h"

// What a match with a screen adds to the turns of `LudoMatch`: whose turn is shown, how long it may take, and what it brings for the race.

namespace ludo {

bool LudoGameController::IsTurnHolderOnwerAndStillPlaying() const {
  auto holder = TurnHolder();
  return holder && ownerPlayer && holder->PlayerSlotIndex == ownerPlayer->SlotIndex && !holder->TurnEnded;
}

void LudoGameController::TurnHolderChanged() {
  hasMissedDecisionBegin = false;
  if (playback->AreAllPlayed()) PutTokensRight();
  SetTurnHolderTurnView();
}

// Moves tokens that stand at a wrong place to their place in the room. A token stands wrong only if two devices have moved for its seat at
// the same time, because the seat's player was just coming back.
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

void LudoGameController::NewStepsReceived(const Steps& newSteps) {
  hasMissedDecisionBegin = false;
  // If the user has just come back, the device that played for them may have decided once more. Then end the user's own decision.
  const auto isUsers = [this](const auto& step) {
    const auto* playerStep = dynamic_cast<const APlayerStep*>(step.get());
    return playerStep && ownerPlayer && playerStep->PlayerSlotIndex == ownerPlayer->SlotIndex;
  };
  if (std::ranges::any_of(newSteps, isUsers)) ownerPlayer->EndDecision();
  playback->Add(newSteps);
}

// --- the race ---

// Counts the points only once the service has accepted the steps that earned them. If the connection is broken or the phone was asleep, the
// service may refuse these steps, because the match has gone on.
void LudoGameController::OnRaceItemTaken() {
  if (const auto room = CurrentRoom()) room->WhenTaken({this, &LudoGameController::CountRacePoints});
}

void LudoGameController::CountRacePoints() {
  const auto room = CurrentRoom();
  LeaderBoardManager* race = LeaderBoardManager::Instance();
  if (!room || !ownerPlayer || !race) return;
  UserData& user = *DataManager::Instance()->userData;
  const int before = race->GetUserScore(), most = LudoGameLogic()->MostOnBoard(RewardType::EventCurrency);
  int number = 0;
  for (const auto& claimed : room->GetPlayerClaimedData(ownerPlayer->SlotIndex)) {
    if (claimed->TypeId != RewardType::EventCurrency) continue;
    const std::string name = ludo::LudoGameStartData::PointsOf(NameTable(), ++number);
    const int value = std::clamp(claimed->Value, 0, most);  // in an online match, any device could have written this value
    if (!user.journal.Has(name)) race->UpdateOwnerScore(value * LudoGameLogic()->FeeCoefficient(*ownerPlayer), name);
  }
  if (race->GetUserScore() == before) return;
  if (before == 0) user.LeaderboardFirstObjectiveClaimed = true;
  DataManager::Instance()->SaveUserData();
}

// --- how long a decision may take ---

double LudoGameController::DecisionAge() const {
  const auto holder = TurnHolder();
  // Use the server's time: the clocks of two devices can differ by hours, but their estimates of the server's time only by about a second.
  return holder ? std::max(0.0, DataManager::Instance()->ServerTime() - static_cast<double>(holder->AskedAt) / 1000) : 0;
}

// Gives the user more time, but only once for each decision. Otherwise a player who keeps leaving and returning could delay the match for
// ever.
void LudoGameController::NoteAbsence() {
  hasMissedDecisionBegin = true;
  if (!IsTurnHolderOnwerAndStillPlaying() || fairDecision == TurnHolder()->AskedAt) return;
  if (ownerPlayer->GetPlayerTurnTime() - DecisionAge() >= FairDecisionTime) return;
  fairDecision = TurnHolder()->AskedAt;
  fairUntil = Time::UnscaledNow() + FairDecisionTime;
}

float LudoGameController::GetMissedDecisionTime() {
  const auto room = CurrentRoom();
  const auto isWaiting = [](const auto& entry) { return !entry.second->IsLocal() && !entry.second->IsInactive(); };
  // If no other player is waiting, the user has the full time.
  if (!hasMissedDecisionBegin || !room || std::ranges::none_of(room->Players(), isWaiting)) return 0;
  double missed = DecisionAge();
  if (IsTurnHolderOnwerAndStillPlaying() && fairDecision == TurnHolder()->AskedAt)
    missed = std::min(missed, ownerPlayer->GetPlayerTurnTime() - (fairUntil - Time::UnscaledNow()));
  return static_cast<float>(missed);
}

void LudoGameController::PlayerLeftTheRoom(int playerSlotIndex) {
  if (!IsGameStarted()) return;
  ludoChatManager->UpdateChatDialogPlayerPanels();
  LudoPlayer* leaver = GetPlayerBySlotIndex(playerSlotIndex);
  // A player who is only away keeps their tokens, and their present step is still played to its end.
  const bool isStepDropped = leaver && leaver->HasGivenUp() && playback->DropPlayingStepOf(playerSlotIndex);
  auto holder = TurnHolder();
  if (holder && activePlayer && activePlayer->SlotIndex == playerSlotIndex && holder->PlayerSlotIndex == playerSlotIndex)
    SetNextPlayerTurnView();
  // Wait for the next frame. A phone that was asleep handles all missed messages in one frame, and a later one may say that this player has
  // come back. Then this device must not play for them.
  CallLater(0, {this, [=, this] { DoNextMoveIfPossible(true, playerSlotIndex); }});
  if (isStepDropped) playback->GoOn();
}

}  // namespace ludo
