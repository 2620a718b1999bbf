/*
 * Defines four methods of the scene controller with empty bodies: calls to them do nothing, and
 * the routine ends without waiting once.
 */
#include "core/managers/scene_controller.h"

// Waits for the data manager.
namespace ludo {

void SceneController::SendTutorialStepEvent(int, const std::string&, ETutorialStepType) {}
void SceneController::ShowUserInfoDialog(const std::string&, Callback<void()>, bool, bool) {}
void SceneController::ChangeUserInfo(const std::string&, const std::string&, bool) {}
Routine SceneController::StartDefaultGame(EGameType, std::string) { co_return; }

}  // namespace ludo
