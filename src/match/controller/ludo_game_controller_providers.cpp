#include <algorithm>

#include "core/managers/gameplay_events_manager.h"
#include "data/data_manager.h"
#include "data/records/user_profile.h"
#include "engine/events/gameplay_events.h"
#include "engine/logic/ludo_game_logic.h"
#include "engine/room/ludo_network_game_manager.h"
#include "engine/seats/ludo_player.h"
#include "match/controller/ludo_game_controller.h"
#include "match/controller/match_bots.h"
#include "match/controller/match_end.h"
#include "match/controller/match_playback.h"
#include "platform/animation/tween.h"
#include "platform/loop/time.h"
#include "platform/scene/camera.h"
#include "services/analytics/analytic_events.h"

// What the room, the rules, the generator, the seats and the display ask of the match, and what seats report.

namespace ludo {

LudoPlayer* LudoGameController::GetPlayerBySlotIndex(int slotIndex) {
  if (slotIndex < 0) return nullptr;  // seats without a slot have -1
  for (LudoPlayer* seat : LudoPlayers())
    if (seat->SlotIndex == slotIndex) return seat;
  return nullptr;
}

// --- the room's records ---

int LudoGameController::GetPlayerInHomeTokensCount(int playerSlotIndex) {
  return static_cast<int>(GetPlayerTokensInHome(playerSlotIndex).size());
}

bool LudoGameController::GetPlayerIsLeftStatus(int actorNumber) {
  auto room = CurrentRoom();
  return room && room->PlayerLeftTheGame(actorNumber);
}

bool LudoGameController::GetPlayerIsVerifiedStatus(int actorNumber) {
  auto room = CurrentRoom();
  return room && room->IsPlayerVerified(actorNumber);
}

bool LudoGameController::GetPlayerIsActiveStatus(int actorNumber) {
  auto room = CurrentRoom();
  RealtimePlayer* player = room ? room->FindPlayer(actorNumber) : nullptr;
  return player && !player->IsInactive() && (!room->GameIsRecreated() || player->HasRejoined());
}

bool LudoGameController::GetTurnIsActive(int actorNumber) { return activePlayer && activePlayer->ActorNumber == actorNumber; }

std::shared_ptr<PlayerStaticData> LudoGameController::GetPlayerStatic(int playerSlotIndex) {
  auto room = CurrentRoom();
  return room ? room->GetPlayerStatic(playerSlotIndex) : nullptr;
}

std::shared_ptr<PlayerDynamicData> LudoGameController::GetPlayerDynamic(int playerSlotIndex) {
  auto room = CurrentRoom();
  return room ? room->GetPlayerDynamic(playerSlotIndex) : nullptr;
}

std::shared_ptr<TokenData> LudoGameController::GetPlayerToken(int playerSlotIndex, int tokenId) {
  auto room = CurrentRoom();
  return room ? room->GetPlayerToken(playerSlotIndex, tokenId) : nullptr;
}

std::shared_ptr<TokenData> LudoGameController::GetPlayerTokenInTile(int playerSlotIndex, int tilePositionId, ETokenHolderType tileType) {
  auto room = CurrentRoom();
  return room ? room->GetPlayerTokenInTile(playerSlotIndex, tilePositionId, tileType) : nullptr;
}

using TokenRecords = std::vector<std::shared_ptr<TokenData>>;

TokenRecords LudoGameController::GetPlayerTokens(int playerSlotIndex) {
  auto room = CurrentRoom();
  return room ? room->GetPlayerTokens(playerSlotIndex) : TokenRecords();
}

TokenRecords LudoGameController::GetPlayerTokensInHome(int playerSlotIndex) {
  auto room = CurrentRoom();
  return room ? room->GetPlayerTokensInHome(playerSlotIndex) : TokenRecords();
}

TokenRecords LudoGameController::GetPlayerTokensInYard(int playerSlotIndex) {
  auto room = CurrentRoom();
  return room ? room->GetPlayerTokensInYard(playerSlotIndex) : TokenRecords();
}

TokenRecords LudoGameController::GetEnemyTokensOnBoard(int playerSlotIndex) {
  auto room = CurrentRoom();
  return room ? room->GetEnemyTokensOnBoard(playerSlotIndex) : TokenRecords();
}

// --- the user, and the kind of match ---

int LudoGameController::GetOwnerSlotIndex() { return ownerPlayer ? ownerPlayer->SlotIndex : -1; }

bool LudoGameController::GetActivePlayerIsOwner() const { return activePlayer && activePlayer->IsOwner(); }

std::shared_ptr<LudoNetworkPlayer> LudoGameController::GetOwnerNetworkPlayer() {
  auto manager = NetworkGameManager();
  return manager ? std::dynamic_pointer_cast<LudoNetworkPlayer>(manager->PlayerManager().LocalPlayer()) : nullptr;
}

const OrderedMap<int, std::shared_ptr<PrizedPlaceRewardData>>& LudoGameController::GetPrizedPlaceRewards() {
  return LudoGameLogic()->PrizedPlaceRewards();
}

std::string LudoGameController::GetRoomConnectionType() {
  using Value = AnalyticEvents::ParametersValue;
  return IsPlayWithFriends() ? Value::Friends : IsLocalMultiplayer() ? Value::Local : IsPlayWithBots() ? Value::Bots : Value::Normal;
}

std::string LudoGameController::GetLocalPlayerUserId() { return DataManager::Instance()->Profile().UserPublicId(); }

bool LudoGameController::IsLocalPlayerSlotIndexSet() {
  auto localPlayer = GetOwnerNetworkPlayer();
  return localPlayer && std::ranges::any_of(LudoPlayers(), [&](LudoPlayer* seat) {
           return seat->ActorNumber == localPlayer->ActorNumber() && seat->SlotIndex >= 0;
         });
}

std::shared_ptr<AIActionDelayData> LudoGameController::GetAIActionDelayData(bool isFirstAction) {
  return bots->GetAIActionDelayData(isFirstAction);
}

std::shared_ptr<PlayerData> LudoGameController::GenerateRandomBotData(int index) { return bots->GenerateRandomBotData(index); }

bool LudoGameController::IsGameStepPlaying() { return playback->IsStepPlaying(); }

void LudoGameController::StartAddingBots(bool instant) { bots->StartAddingBots(instant); }

// --- what seats report ---

void LudoGameController::PlayerTurnStarted(LudoPlayer& ludoPlayer) {
  activePlayer = &ludoPlayer;
  GameplayEventsManager::Instance()->TriggerEvent(
      TurnStartedGameplayEvent(ludoPlayer.ActorNumber, ludoPlayer.IsAuto(), static_cast<float>(Time::Now())));
}

void LudoGameController::PlayerCaptured(LudoPlayer& ludoPlayer, int tokenId) {
  LudoGameLogic()->PlayerCaptured(ludoPlayer, tokenId);
  if (ludoPlayer.IsOwner()) UpdateGoals();
}

void LudoGameController::PlayerTokenFinished(LudoPlayer& ludoPlayer, int tokenId, bool captureToHome) {
  LudoGameLogic()->PlayerTokenFinished(ludoPlayer, tokenId, captureToHome);
  if (ludoPlayer.IsOwner()) UpdateGoals();
}

void LudoGameController::AddPlayerPrizedPlace(LudoPlayer& ludoPlayer, int place) {
  LudoGameLogic()->AddPlayerPrizedPlace(ludoPlayer, place);
}

void LudoGameController::SetLastPlayerTurnEnded() {
  bots->NextTurn();
  if (activePlayer) activePlayer->TurnEnd();
}

void LudoGameController::OwnerPlayerExitTheGame() { end->ExitAfterPlayerFinished(); }

void LudoGameController::GameFinished(bool shouldSkipViewsAlreadyShown) {
  // The tutorial's script goes on until it is seen.
  if (!IsTutorialGame()) end->Book(shouldSkipViewsAlreadyShown);
  playback->AfterArrivals({this, [=, this] { end->ExitAfterGameIsFinish(shouldSkipViewsAlreadyShown); }});
}

void LudoGameController::CaptureEnd() {
  if (!IsTutorialGame()) ShakeCamera();
}

void LudoGameController::ShakeCamera() {
  if (Camera* camera = MainCamera())
    Tween(*this).Append(tween::Shake(camera->Object(), ShakeCameraDuration, ShakeCameraStrength, ShakeCameraVibrato, ShakeCameraRandomness,
                                     ShakeCameraFadeOut));
}

}  // namespace ludo
