#include "core/ui/dialog_manager.h"
#include "data/data_manager.h"
#include "data/game_data.h"
#include "data/records/look_records.h"
#include "lobby/tutorial/tutorial_manager.h"
#include "match/controller/match_connection.h"
#include "persistence/prefs/preference_manager.h"
#include "services/analytics/analytic_events.h"
#include "services/startup/loading_controller.h"

// Where the player goes when all is loaded: into the tutorial match, back into an unfinished match, or to the lobby.

namespace ludo {
namespace {

bool IsTutorialMatchDue() {
  const DataManager& data = *DataManager::Instance();
  if (PreferenceManager::GetTutorialPassed()) return false;
  if (data.configData->IsSkipTutorial) return PreferenceManager::GetIsInTutorialGame();
  return data.isFirstFullSession && TutorialManager::Instance()->IsTutorialActive() && !PreferenceManager::GetIsTutorialSkiped();
}

// Whether the device holds the table of a match that is played on it alone.
bool HasStoredMatch(EGameType gameType) {
  try {
    return (gameType == EGameType::Tutorial ? PreferenceManager::GetTutorialMatchState() : PreferenceManager::GetLastMatchState())
        .has_value();
  } catch (const std::exception& error) {
    Log::Warning(std::string("The stored match can't be read: ") + error.what());
    return false;
  }
}

// Hands the unfinished match to the match scene; false when too little is left of it.
bool PrepareRejoin() {
  DataManager& data = *DataManager::Instance();
  const UserData& user = *data.userData;
  if (!data.RestoreMatch(user.unfinishedMatch, user.lastUncompleteRoomId)) return false;
  return user.lastUncompleteRoomId != MatchConnection::OfflineRoomName || HasStoredMatch(GameData::Match().gameType);
}

void DropUnfinishedMatch() {
  // A table that no room names any more would be taken for the next match, and its end booked a second time.
  PreferenceManager::SetLastMatchState(std::nullopt);
  UserData& user = *DataManager::Instance()->userData;
  if (!user.HasUncompleteGame()) return;
  PreferenceManager::SetTutorialMatchState(std::nullopt);
  user.SetLastUncompletRoomId("");
}

}  // namespace

Routine LoadingController::LoadNextScene() {
  SendAppLaunchAnalyticsEvent();
  co_yield bar->Finish();
  // Such as the news of having been logged out, which would go with the scene.
  while (DialogManager::Instance()->IsAnyDialogOpen()) co_yield NextFrame();
  DataManager& data = *DataManager::Instance();
  data.IsLoadingSceneCompleted = true;
  if (IsTutorialMatchDue()) {
    if (!HasStoredMatch(EGameType::Tutorial)) PreferenceManager::SetTutorialMatchState(std::nullopt);
    StartRoutine(StartDefaultGame(EGameType::Tutorial, DataManager::QuickGameModeName));
  } else if (!data.isFirstFullSession && data.userData->HasUncompleteGame() && PrepareRejoin()) {
    Scenes::Load("Ludo");
  }
  // The lobby also takes those whose match can't be had.
  if (Scenes::IsLoadRequested()) co_return;
  DropUnfinishedMatch();
  Scenes::Load("MainScreen");
}

void LoadingController::SendAppLaunchAnalyticsEvent() const {
  DataManager& data = *DataManager::Instance();
  const UserData& user = *data.userData;
  auto equipped = [&](CollectionItemType type) {
    const auto skin = user.EquippedSkins.Get(type);
    return skin ? skin->id : "";
  };
  using Name = AnalyticEvents::ParametrType;
  AnalyticEvents::SendEvent(AnalyticEvents::AppLaunch, {{Name::RequiredXp, data.GetExpSumToReachLevel(user.level + 1) - user.exp},
                                                        {Name::EquipedDice, equipped(CollectionItemType::Dice)},
                                                        {Name::EquipedToken, equipped(CollectionItemType::Token)},
                                                        {Name::LoadingManualRetryCount, loadingManualRetryCount},
                                                        {Name::IsOffline, GameData::IsOffline() ? 1 : 0}});
}

}  // namespace ludo
