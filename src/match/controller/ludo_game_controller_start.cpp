#include "core/singletons/coroutine_runner.h"
#include "core/ui/question_dialog.h"
#include "data/data_manager.h"
#include "data/game_data.h"
#include "engine/generator/game_step_generator.h"
#include "engine/logic/ludo_game_logic.h"
#include "engine/room/ludo_network_game_manager.h"
#include "engine/seats/ludo_player.h"
#include "lobby/tutorial/tutorial_manager.h"
#include "match/controller/ludo_game_controller.h"
#include "match_ui/hud/game_view_controller.h"
#include "persistence/prefs/preference_manager.h"
#include "services/localisation/localization_service.h"

// What the match takes over from the room that was entered, and the start of the session in it.

namespace ludo {

// --- a room that others have set up ---

void LudoGameController::UpdateGameDataAndReinitialize(EGameType gameType) {
  auto room = CurrentRoom();
  if (!room || !room->Initialized()) return;
  if (room->GameTypeId() >= 0) gameType = static_cast<EGameType>(room->GameTypeId());
  // The player's own rules belong to no game mode.
  const std::string& rulesId = room->GameModeId().empty() ? room->GameRuleId() : room->GameModeId();
  UpdateGameData(gameType, room->MaxPlayers(), room->GetPlayerMode(), rulesId, room->Name());
  InitGameLogic();
  GameViewController::Instance()->UpdateDiceItems(LudoGameLogic()->DiceCount());
}

// The stake stays the player's own.
void LudoGameController::UpdateGameData(EGameType gameType, int playersCount, PlayerModeType playerModeType, const std::string& rulesId,
                                        const std::string& roomName) {
  if (!DataManager::Instance()->SetUpGameStartData(gameType, playersCount, playerModeType, rulesId, GameData::Match().FeeMultiplierId(),
                                                   std::make_shared<ludo::MultiplayerMatchStartData>(false, roomName)))
    throw DataError("There are no rules " + rulesId);
}

void LudoGameController::ResetGameState() {
  SceneCoroutineRunner::Instance()->StopAllRoutines();
  for (LudoPlayer* seat : LudoPlayers()) seat->Reset();
  ClearUnusedSteps();
}

// --- the session ---

void LudoGameController::MultiplayerSessionStart() {
  auto room = CurrentRoom();
  if (!room) return;
  inUse.push_back(room);
  analytics.SendMultiplayerSessionStartedEvent();
  ludo::LudoGameLogic& logic = *LudoGameLogic();
  logic.StartGame(*room, *room, LudoPlayers(), {this, &LudoGameController::EndGame});
  gameStepGenerator->InitRules(*this, *this, *this, *room, *room, logic, logic.DiceInitializationRule, logic.TurnPlayRule,
                               logic.TokenPathDeterminationRule, logic.CaptureRewardRule, logic.TileRespawnRule, logic.GameFinishRule,
                               logic.FunctionalTilesRules);
  CreateMultiplayerGameState();
  StartTutorialIfNecessary();
  JoinChat();
}

void LudoGameController::StartTutorialIfNecessary() {
  TutorialManager& tutorial = *TutorialManager::Instance();
  auto tellOfStart = [] {
    TutorialManager::Instance()->TriggerEvent(ETutorialStepCondition::StartClick);
    TutorialManager::Instance()->TriggerEvent(ETutorialStepCondition::StartGame);
  };
  if (IsTutorialGame()) tutorial.HideInMatchUI();
  const bool isFirstTime = IsTutorialGame() && PreferenceManager::GetIsFirstTimeInTutorial();
  if (isFirstTime && DataManager::Instance()->configData->IsFamiliarityPopUpEnabled) {
    DialogManager::Instance()->Show<QuestionDialog>(QuestionDialog::ConstructParameters(
        LocalizationService::Welcome + "!", LocalizationService::LudoFamiliarityQuestionDescription, LocalizationService::Yes,
        LocalizationService::No, {this, [this, tellOfStart](const std::string& answer) {
                                    analytics.SendLudoFamiliarityEvent(answer);
                                    PreferenceManager::SetIsFirstTimeInTutorial();
                                    TutorialManager::Instance()->StartTutorial();
                                    tellOfStart();  // what was told before the script began is forgotten
                                  }}));
  } else {
    if (isFirstTime) PreferenceManager::SetIsFirstTimeInTutorial();
    tutorial.StartTutorial();
  }
  if (IsTutorialGame()) tellOfStart();  // a script that still waits for its match must not take another one for it
}

}  // namespace ludo
