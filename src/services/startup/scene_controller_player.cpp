/*
 * Lets the player edit name and picture, and starts a match with default choices. The dialog gets
 * its present values from the player's record and hands the new ones to `ChangeUserInfo`, which
 * updates the record, the cache and the stored data. The tutorial hears of both the opening and
 * the change. Both paths work on the record in `DataManager`, so the player must be loaded before
 * either begins.
 */
#include "accounts/dialogs/user_info_dialog.h"
#include "core/localisation/localization_service.h"
#include "core/ui/dialog_manager.h"
#include "data/data_manager.h"
#include "data/enums/modes.h"
#include "data/records/building.h"
#include "data/records/match_start.h"
#include "data/records/user_data.h"
#include "persistence/cache/cache_service.h"
#include "persistence/prefs/preference_manager.h"
#include "services/analytics/analytic_events.h"
#include "services/error_reporting/error_reporting_service.h"
#include "services/startup/scene_controller.h"
#include "tutorial/tutorial_manager.h"

namespace ludo {

void SceneController::SendTutorialStepEvent(int stepOrder, const std::string& stepName, ETutorialStepType stepType) {
  DataManager::Instance()->SendTutorialStepEvent(stepOrder, stepName, stepType);
}

void SceneController::EditProfile(Callback<void()> onHide, bool backToLobby) {
  // The same dialog as at the first start, but not marked as a first show, and the player may
  // leave it without saving.
  ShowUserInfoDialog(LocalizationService::Save, std::move(onHide), false, backToLobby, true);
}

void SceneController::ShowUserInfoDialog(const std::string& okButtonText, Callback<void()> onHide, bool firstShow, bool backToLobby,
                                         bool canBeLeft) {
  const UserData& user = *DataManager::Instance()->userData;
  // The dialog works with an index among its pictures, so the stored address is translated first.
  const int avatarIndex = UserInfoDialog::AvatarIndexOf(user.userAvatarUrl);
  DialogManager::Instance()->Show<UserInfoDialog>(
      UserInfoDialog::ConstructParameters(firstShow, okButtonText, user.playerName, user.UserPublicId(),
                                          {this, &SceneController::ChangeUserInfo}, avatarIndex, backToLobby, canBeLeft),
      std::move(onHide));
  TutorialManager::Instance()->TriggerEvent(ETutorialStepCondition::PlayerRenameOpen);
}

void SceneController::ChangeUserInfo(const std::string& newName, const std::string& avatarUrl, bool /*cahngeToLobby*/) {
  DataManager& data = *DataManager::Instance();
  UserData& user = *data.userData;
  // The record changes first, because `SaveUserData` comes after it and is to store the new
  // values.
  user.UpdateInfo(newName, avatarUrl);
  CacheService::SaveUserProfileInfo(user.UserPublicId(), newName, avatarUrl);
  data.SaveUserData();
  // True only for the first change. The flag is stored, so later edits send neither the event nor
  // the milestone.
  if (!PreferenceManager::UserInfoChanged()) {
    using Name = AnalyticEvents::ParametrType;
    PreferenceManager::SetUserInfoChanged();
    // Sends only what follows the last slash: "avatars/cat" becomes "cat". Without a slash,
    // `rfind` gives `npos`, adding 1 wraps it to 0, and the whole text is sent.
    AnalyticEvents::SendEvent(AnalyticEvents::ProfileCreated,
                              {{Name::AvatarId, avatarUrl.substr(avatarUrl.rfind('/') + 1)}, {Name::Name, newName}});
    AnalyticEvents::SendMilestone(AnalyticEvents::TutorialComplete);
  }
  TutorialManager::Instance()->TriggerEvent(ETutorialStepCondition::PlayerRenameClose);
}

Routine SceneController::StartDefaultGame(EGameType gameType, std::string gameModeName) {
  DataManager& data = *DataManager::Instance();
  data.LeaveLockedCity();  // the stakes depend on the selected city, which must be one that the player can play
  const ConfigData& config = *data.configData;
  const auto playerMode = config.GetDefaultPlayerMode();
  const auto hasName = [&](const GameModeData& mode) { return mode.displayName == gameModeName; };
  // A given name must equal the display name exactly.
  const auto gameMode = gameModeName.empty() ? config.GetDefaultGameMode() : FindFirst(config.gameModesData, hasName);
  RecordList<FeeMultiplierData> stakes;
  if (playerMode && gameMode) stakes = data.GetFeeMultiplierData(playerMode->playerModeType, gameMode->id);
  // The stakes also stay empty when either mode is missing. Past this check, both modes and
  // `stakes[0]` can therefore be used without further tests.
  if (stakes.empty()) {
    ErrorReportingService::Notify("The configuration has no default match (" + gameModeName + ")");
    co_return;
  }
  // Set only once the match is certain, so that a failed start leaves the flag as it was.
  PreferenceManager::SetIsInTutorialGame(true);
  const int playersCount = playerMode->playerModeType == PlayerModeType::TwoPlayer ? 2 : 4;
  data.userData->SetPlaySetupWithMultiplier(gameType, playersCount, playerMode->playerModeType, gameMode->id, stakes[0]->id, "", false);
  // The start data must be complete before the scene is loaded. It repeats the choices of the play
  // setup above, so the two calls have to agree.
  data.SetUpGameStartData(gameType, playersCount, gameMode, playerMode, stakes[0], std::make_shared<MultiplayerMatchStartData>(false, ""));
  Scenes::Load("Ludo");
  co_yield SceneLoaded();
}

}  // namespace ludo
