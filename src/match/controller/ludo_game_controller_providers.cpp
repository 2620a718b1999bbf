/*
 * Answers what other parts of the match ask of the controller and passes on what seats report.
 * Many answers come straight from the logic, the bots, the playback or the object that handles the
 * end, so little is decided here. The seat in `activePlayer` is remembered when it reports its
 * turn, and the turn queries and the end of the turn rely on it. Captures and finished tokens
 * reach the logic first, and the goals are updated afterwards if the seat is the user's. Booking
 * the end of a match and leaving it are separate steps, with the playback's arrivals between them.
 */
#include <algorithm>

#include "core/managers/gameplay_events_manager.h"
#include "data/data_manager.h"
#include "data/records/user_profile.h"
#include "engine/events/gameplay_events.h"
#include "engine/room/ludo_network_game_manager.h"
#include "match/controller/ludo_game_controller.h"
#include "match/controller/match_bots.h"
#include "match/controller/match_end.h"
#include "match/controller/match_playback.h"
#include "match/logic/ludo_game_logic.h"
#include "match/seats/ludo_player.h"
#include "platform/animation/tween.h"
#include "platform/loop/time.h"
#include "platform/scene/camera.h"
#include "services/analytics/analytic_events.h"
#include "tutorial/tutorial_manager.h"

// What the room, the rules, the generator, the seats and the display ask of the match, and what seats report.

namespace ludo {

bool LudoGameController::CanGoOn() const { return !IsTutorialGame() || TutorialManager::Instance()->CanPlayGameNextStep(); }
bool LudoGameController::IsLeavingOthers() const { return end->HasBegun(); }

// Without an active seat the answer is false for any actor number, so callers may ask before the
// first turn.
bool LudoGameController::GetTurnIsActive(int actorNumber) { return activePlayer && activePlayer->ActorNumber == actorNumber; }

// --- the user, and the kind of match ---

int LudoGameController::GetOwnerSlotIndex() { return ownerPlayer ? ownerPlayer->SlotIndex : -1; }

bool LudoGameController::GetActivePlayerIsOwner() const { return activePlayer && activePlayer->IsOwner(); }

std::shared_ptr<LudoNetworkPlayer> LudoGameController::GetOwnerNetworkPlayer() {
  auto manager = NetworkGameManager();
  // The cast also gives null if there is no local player yet, so callers must check the result
  // even when a manager exists.
  return manager ? std::dynamic_pointer_cast<LudoNetworkPlayer>(manager->PlayerManager().LocalPlayer()) : nullptr;
}

const OrderedMap<int, std::shared_ptr<PrizedPlaceRewardData>>& LudoGameController::GetPrizedPlaceRewards() {
  return LudoGameLogic()->PrizedPlaceRewards();
}

std::string LudoGameController::GetRoomConnectionType() {
  using Value = AnalyticEvents::ParametersValue;
  // The first kind that applies wins, so a match with friends is reported as such whatever the
  // later tests would say.
  return IsPlayWithFriends() ? Value::Friends : IsLocalMultiplayer() ? Value::Local : IsPlayWithBots() ? Value::Bots : Value::Normal;
}

std::string LudoGameController::GetLocalPlayerUserId() { return DataManager::Instance()->Profile().UserPublicId(); }

bool LudoGameController::IsLocalPlayerSlotIndexSet() {
  auto localPlayer = GetOwnerNetworkPlayer();
  // Both conditions are needed: a seat can carry the player's actor number while its slot is still
  // negative, which means that it has no place in the room's records.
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
  // `activePlayer` isn't cleared here, so this method alone doesn't change what `GetTurnIsActive`
  // answers. The next `PlayerTurnStarted` replaces the seat.
  if (activePlayer) activePlayer->TurnEnd();
}

void LudoGameController::OwnerPlayerExitTheGame() { end->ExitAfterPlayerFinished(); }

void LudoGameController::GameFinished(bool shouldSkipViewsAlreadyShown) {
  // The tutorial's end is booked only when it is shown, because its script goes on until then.
  if (!IsTutorialGame()) end->Book(shouldSkipViewsAlreadyShown);
  // The flag is captured by value, because the callback may run long after this method has
  // returned.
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
