#include "core/singletons/coroutine_runner.h"
#include "data/data_manager.h"
#include "data/enums/game_types.h"
#include "data/models/user_models.h"
#include "data/records/match_start.h"
#include "engine/generator/game_step_generator.h"
#include "engine/room/ludo_network_game_manager.h"
#include "match/controller/ludo_game_controller.h"
#include "match/controller/match_chat.h"
#include "match/controller/match_connection.h"
#include "match/controller/match_playback.h"
#include "match/controller/match_tutorial.h"
#include "match/logic/ludo_game_logic.h"
#include "match/seats/ludo_player.h"
#include "match_ui/hud/game_view_controller.h"

// What the match takes over from the room that was entered, and the start of the session in it.

namespace ludo {

// --- a room that others have set up ---

void LudoGameController::UpdateGameDataAndReinitialize(EGameType gameType) {
  knowsRoomsRules = true;
  auto room = CurrentRoom();
  if (!room || !room->Initialized()) return;
  knowsRoomsRules = UpdateGameData(*room, gameType);
  if (!knowsRoomsRules) return;
  InitGameLogic();
  GameViewController::Instance()->UpdateDiceItems(LudoGameLogic()->DiceCount());
}

// Takes the rules and the number of players from the room. The kind of match, the city and the stake stay those of the button that the
// player tapped, because the device that set the room up must not decide what others pay. False when this version can't play by the room's
// rules.
bool LudoGameController::UpdateGameData(LudoNetworkGameRoom& room, EGameType gameType) {
  MatchStartModel found = DataManager::DescribeMatch();
  if (!connection->IsReturning()) found.Prizes = {};  // the prizes are fixed only once the player has paid
  found.GameType = static_cast<int>(gameType);
  found.PlayersCount = room.MaxPlayers();
  found.PlayerMode = room.PlayerModeId();
  found.GameModeId = room.GameModeId();
  found.Rules = room.GameRuleId();
  return DataManager::Instance()->SetUpGameStartData(found, std::make_shared<ludo::MultiplayerMatchStartData>(false, room.Name()));
}

void LudoGameController::ResetGameState() {
  SceneCoroutineRunner::Instance()->StopAllRoutines();
  for (LudoPlayer* seat : LudoPlayers()) seat->Reset();
  playback->ClearUnusedSteps();
}

// --- the session ---

void LudoGameController::MultiplayerSessionStart() {
  auto room = CurrentRoom();
  if (!room) return;
  if (!knowsRoomsRules) return connection->LeaveUnknownMatch();
  inUse.push_back(room);
  analytics.SendMultiplayerSessionStartedEvent();
  ludo::LudoGameLogic& logic = *LudoGameLogic();
  logic.StartGame(*room, *room, GetPlayers(), {this, &LudoGameController::EndGame});
  gameStepGenerator->InitRules(*this, *this, *this, *room, *room, logic, logic);
  CreateMultiplayerGameState();
  tutorial->StartTutorialIfNecessary();
  chat->JoinChat();
}

}  // namespace ludo
