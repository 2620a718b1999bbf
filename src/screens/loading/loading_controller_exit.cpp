#include "core/ui/dialog_manager.h"
#include "data/data_manager.h"
#include "data/enums/game_types.h"
#include "data/enums/items.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "data/records/user_data.h"
#include "data/unfinished_match.h"
#include "persistence/prefs/preference_manager.h"
#include "screens/loading/loading_controller.h"
#include "services/analytics/analytic_events.h"
#include "tutorial/tutorial_manager.h"

// The end of loading: takes the player to the tutorial match, back into an unfinished match, or to the lobby.

namespace ludo {
namespace {

bool IsTutorialMatchDue() {
  const DataManager& data = *DataManager::Instance();
  if (PreferenceManager::GetTutorialPassed()) return false;
  if (data.configData->IsSkipTutorial) return PreferenceManager::GetIsInTutorialGame();
  return data.isFirstFullSession && TutorialManager::Instance()->IsTutorialActive() && !PreferenceManager::GetIsTutorialSkiped();
}

}  // namespace

Routine LoadingController::LoadNextScene() {
  SendAppLaunchAnalyticsEvent();
  co_yield bar->Finish();
  // An open dialog may tell the player that they have been logged out. It would disappear with the scene.
  while (DialogManager::Instance()->IsAnyDialogOpen()) co_yield NextFrame();
  DataManager& data = *DataManager::Instance();
  data.IsLoadingSceneCompleted = true;
  if (IsTutorialMatchDue()) {
    if (!UnfinishedMatch::HasStoredTable(EGameType::Tutorial)) PreferenceManager::SetTutorialMatchState(std::nullopt);
    StartRoutine(StartDefaultGame(EGameType::Tutorial, DataManager::QuickGameModeName));
  } else if (data.userData->HasUncompleteGame() && UnfinishedMatch::Prepare()) {
    Scenes::Load("Ludo");
  }
  // If there is a match to play, its scene has been requested by now. Otherwise the player gets to the lobby.
  if (Scenes::IsLoadRequested()) co_return;
  // Forgets a match to which the player can't return. Otherwise the next match would go on with its stored table, and its result would
  // count a second time.
  UnfinishedMatch::Drop();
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
