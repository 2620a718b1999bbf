/*
 * Takes a match scene through its set-up steps, which the derived class fills in, then starts the
 * rules, and in the end stops the sounds and loads another scene. Later steps may rely on what
 * earlier ones have made.
 */
#include "match/controller/game_controller.h"

#include "core/localisation/localization_service.h"
#include "core/managers/startup_service.h"
#include "core/ui/toast_message_manager.h"
#include "match/controller/cheaper_city.h"
#include "platform/device/screen.h"
#include "services/sound/sound_manager.h"

namespace ludo {

BoardSettingsPtr GameController::BoardSettings() const {
  ludo::Board* board = Board();
  return board ? board->BoardSettings() : nullptr;
}

void GameController::Initialize() {
  AController::Initialize();
  InitializeComponents();
}

void GameController::InitializeComponents() {
  InitStartData();
  InitBoard();
  InitGameLogic();
  InitCameraSize();
  Screen::Changed().AddOnce({this, &GameController::InitCameraSize});  // subscribed before the panels, because they follow the board
  InitPlayers();
  InitUI();
  InitBackrgoundSize();
}

void GameController::StartGame() { GameLogic->StartGame({this, &GameController::EndGame}); }

void GameController::EndGame() { Log::Info("Game Over"); }

void GameController::ExitGame(const std::string& sceneName, bool returnToLobby) {
  if (SoundManager* sounds = SoundManager::Instance()) sounds->StopAllSounds();
  if (returnToLobby)
    if (StartupService* startup = StartupService::Instance()) startup->SetNextView("SelectModeView");
  Scenes::Load(sceneName);
}

void GameController::NotEnoughCoin() {
  if (StartupService* startup = StartupService::Instance()) {
    // `MoveTo` changes the city here and now, while the toast is left to a callback for the view
    // that opens next.
    if (CheaperCity::MoveTo())
      startup->SetNextView("SelectModeView", [] { CheaperCity::Announce(); });
    else
      startup->SetNextView("ShopView", [] { ToastMessageManager::Instance()->ShowToastMassage(LocalizationService::NoCoins); });
  }
  // False, because true would set the next view again, over the one chosen above. The call is
  // virtual, so a derived class can clean up its scene first.
  ExitGame("MainScreen", false);
}

}  // namespace ludo
