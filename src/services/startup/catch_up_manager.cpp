#include "services/startup/catch_up_manager.h"

#include "accounts/social_handle_manager.h"
#include "core/ui/dialog_manager.h"
#include "core/ui/view.h"
#include "core/ui/view_manager.h"
#include "data/content/config_sections.h"
#include "data/data_manager.h"
#include "data/game_data.h"
#include "data/models/config_models.h"
#include "data/models/user_models.h"
#include "data/records/user_data.h"
#include "net/backend/request_manager.h"
#include "persistence/cache/cache_service.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/device/input.h"
#include "platform/loop/time.h"
#include "platform/object/scenes.h"
#include "race/leader_board_manager.h"
#include "services/startup/restart_manager.h"
#include "services/startup/timer_service.h"
#include "services/util/util.h"

namespace ludo {

static constexpr double SecondsBetweenCatchUps = 10, SecondsOfRest = 3;

static bool IsInLobby() { return ViewManager::Instance()->IsRegistered("LobbyMainView"); }

// Whether the player is in the lobby and a restart would interrupt nothing: no match that is starting, no presentation, no dialog, no touch
// and no log-in.
static bool IsAtRestInLobby() {
  const AView* view = ViewManager::Instance()->CurrentView();
  return IsInLobby() && !Scenes::IsLoadRequested() && !(view && view->IsBusy()) && !DialogManager::Instance()->IsAnyDialogOpen() &&
         !Input::IsPointerDown() && !SocialHandleManager::Instance()->IsAwaitingBackend();
}

void CatchUpManager::OnUpdate() {
  RequestManager::SendWhatIsLeft();
  if (!IsAtRestInLobby()) restingSince = Time::UnscaledNow();
  if ((RequestManager::IsStranger() || isOutdated) && Time::UnscaledNow() >= restingSince + SecondsOfRest) {
    *RestartManager::isForBackend = true;
    return RestartManager::Instance()->RestartApp();
  }
  if (GameData::IsOffline() && Util::IsInternetReachable() && IsInLobby() && Time::UnscaledNow() >= nextCatchUp) {
    nextCatchUp = Time::UnscaledNow() + SecondsBetweenCatchUps;
    CatchUp().RunWithoutAwait();
  }
}

Task<> CatchUpManager::CatchUp() {
  DataManager& data = *DataManager::Instance();
  const std::shared_ptr<UserData> player = data.userData;
  std::shared_ptr<ConfigDataModel> config;
  std::shared_ptr<UserDataModel> known;
  try {
    config = co_await RequestManager::GetConfigDataAsync(player->UserPublicId());
    known = co_await RequestManager::GetUserDataAsync(player->UserId, player->UserPublicId(), false);
    MakePlayable(*config);
    // The run goes on with the older configuration until the player rests. The next start then finds the newer one, with or without a
    // network.
    if (CacheService::GetConfigDataVersion() < config->ConfigModel->configDataVersion)
      isOutdated |= co_await CacheService::SaveConfigDataModelAsync(config);
  } catch (const std::exception&) {
    co_return;  // the request has logged the error, and `OnUpdate` tries again later
  }
  if (IsDestroyed() || data.userData != player || !GameData::IsOffline()) co_return;
  if (known->SaveNumber > player->saveNumber) {
    // The backend has a newer copy of the player than this device. The restart takes over the newer copy, and adds to it what the player
    // has won with the older one.
    isOutdated = true;
    co_return;
  }
  if (player->UserId.empty()) {
    player->UserId = *known->Id;
    PreferenceManager::SaveUserId(player->UserId);
    CacheService::SaveUserId(*known);
  }
  // Until now, the phone's date stood in for the server's time. Everything below needs the real time.
  data.SetServerTime(config->CurrentServerTime());
  PreferenceManager::SetLastAppStartTime(data.ServerTime());
  player->InitWhatTheBackendKnows(*known);
  player->CorrectForcedAdBreak();
  GameData::IsOffline() = false;
  data.SaveUserData();
  TimerService::Instance()->SetUpDailyGiftTimer();
  data.ReceiveLate(*known);
  if (data.IsLeaderBoardFeatureUnlocked()) LeaderBoardManager::Instance()->InitData(false, 0);
  SocialHandleManager::Instance()->GoOnline(*known);
}

}  // namespace ludo
