#include <set>
#include <tuple>

#include "accounts/social_handle_manager.h"
#include "data/content/config_sections.h"
#include "data/data_manager.h"
#include "data/game_data.h"
#include "data/models/config_models.h"
#include "data/models/user_models.h"
#include "data/records/building.h"
#include "data/records/user_data.h"
#include "persistence/cache/cache_service.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/device/device.h"
#include "platform/loop/time.h"
#include "race/leader_board_manager.h"
#include "screens/loading/loading_controller.h"
#include "services/ab_tests/ab_test_manager.h"
#include "services/ads/ads_manager.h"
#include "services/ads/video_ad_service.h"
#include "services/analytics/analytic_events.h"
#include "services/analytics/analytics_service.h"
#include "services/attribution/mmp_service.h"
#include "services/cloud/ab_test_service.h"
#include "services/error_reporting/error_reporting_service.h"
#include "services/purchases/in_app_purchase_service.h"
#include "services/push/notification_service.h"
#include "services/startup/catch_up_manager.h"
#include "services/startup/timer_service.h"

// The second half of loading: makes the records with which the game plays from the two models, and starts the services. The order of the
// steps matters everywhere.

namespace ludo {
namespace {

void InitConfigTables(const ConfigDataModel& model) {
  DataManager& data = *DataManager::Instance();
  ConfigData& config = *data.configData;
  data.SetServerTime(model.CurrentServerTime());
  FillWorld(config, model);
  // After a restart, the current city is still a record of the old configuration.
  if (auto& city = GameData::CurrentRoom()) city = FindById(config.roomsData, city->id);
  config.SetRoomsData(config.roomsData);
  FillSettings(config, model);
}

void InitDailyGiftConfigs(const RecordList<DailyGiftDataModel>& models) {
  auto gifts = RecordList<DailyGiftData>::Empty();
  for (const auto& model : models)
    if (model) gifts.push_back(std::make_shared<DailyGiftData>(*model));
  DataManager::Instance()->configData->SetDailyGiftData(std::move(gifts));
}

void InitABTestSettings() {
  DataManager& data = *DataManager::Instance();
  const ABTestManager& tests = *ABTestManager::Instance();
  data.configData->HasZumvekModeBlocker = tests.GetBoolValue(ABTestManager::HasZumvekModeBlockerKey);
  data.SetGameLoop(tests.GetLongValue(ABTestManager::GameLoopingKey));
  data.SetSkipTutorial(tests.GetLongValue(ABTestManager::SkipTutorialKey));
  data.SetTutorialFile();
  data.SetABTestCountDownTime(tests.GetLongValue(ABTestManager::ABTestForCountDownKey));
  data.configData->leaderboardVariant = tests.GetStringValue(ABTestManager::LeaderboardVariantKey);
}

// Whether the backend has a newer record of the player than this device. Either the player has played on another device, or this device's
// data is an older copy, because it was restored from a backup or the disk was full. The stored player may not even have an id of the
// backend yet, so the ids aren't compared.
bool IsAheadOfDevice(const UserDataModel& backend) { return backend.SaveNumber > CacheService::GetUserDataModel(false)->SaveNumber; }

// How far the player has come in the tutorial is only stored on the device. A player who comes from another device must not have to start
// again.
void SkipFirstStepsIfFarOn(const UserDataModel& user, int trainingMatches) {
  const int matches = user.UserAnalyticsDataModel ? user.UserAnalyticsDataModel->TotalMatches : 0;
  if (user.UnlockedRooms.size() <= 1 && matches <= trainingMatches) return;
  PreferenceManager::SetTutorialPassed();
  PreferenceManager::SetIsInTutorialGame(false);
  PreferenceManager::DiscardFirstFullSession();
  DataManager::Instance()->isFirstFullSession = false;
  PreferenceManager::SetUserHasEverWonGame();
  PreferenceManager::SetUserInfoChanged();
  PreferenceManager::SetPlayedMatchesCount(std::max(matches, PreferenceManager::GetPlayedMatchesCount()));
}

void BuildUserData(const UserDataModel& model) {
  DataManager& data = *DataManager::Instance();
  const auto user = DataManager::CreateNewData<UserData>();
  user->Init(model);
  data.userData = user;
  for (const auto* items : {&model.UserKeyDataModels, &model.UserDiceDataModels, &model.UserTokenDataModels, &model.UserEmojiDataModels})
    user->InitUserCollectionItems(*items);
  user->InitUserCollectionData();
  user->InitDailyGiftItem();
  user->InitDefaultPlayerMode();
  user->InitDefaultGameMode();
  user->InitDefaultStaticBotsCount();
  user->InitPlayedMatchesCount();
  user->InitPlayedMatchesWithFriendsCount();
  user->InitPlayedMatchesWithBotsCount();
  user->InitFriendGift(model.FriendGift);
  if (!GameData::IsOffline()) user->CorrectForcedAdBreak();
  data.InitUserData();
}

// Stores the configuration for the next start without a network.
Task<> KeepConfig(std::shared_ptr<ConfigDataModel> config) {
  const bool isWhole = !GameData::IsOffline();  // without a network, the configuration may be from before an update
  // After an update, a configuration with the same version is stored again, because the old app has left out everything that it didn't
  // know.
  const int needed = CacheService::GetConfigDataVersion() + (DataManager::Instance()->appVersionUpdated ? 0 : 1);
  if (config->ConfigModel->configDataVersion >= needed) {
    const Task<bool> saving = CacheService::SaveConfigDataModelAsync(config);
    if (!co_await saving) co_return;
  }
  if (isWhole) PreferenceManager::SetAppVersion(Device::AppVersion());
}

void NotificationServiceInitCallback(bool allowed) {
  using Value = AnalyticEvents::ParametersValue;
  const char* result = allowed && Device::AreNotificationsAllowed() ? Value::Allowed : Value::Denied;
  AnalyticEvents::SendEvent(AnalyticEvents::NotificationPermission, {{AnalyticEvents::ParametrType::Result, result}});
}

}  // namespace

Routine LoadingController::InitData(ConfigPtr configDataModel, UserPtr userDataModel) {
  // With stored data, loading can be faster than the quickest fetch of the remote values. These would then come too late to choose the
  // tutorial or the race.
  constexpr double graceSeconds = 0.2;
  for (const double end = Time::Now() + graceSeconds; !ABTestService::Instance()->InitEnded() && Time::Now() < end;) co_yield NextFrame();

  DataManager& data = *DataManager::Instance();
  ConfigData& config = *data.configData;
  MakePlayable(*configDataModel);
  InitConfigTables(*configDataModel);
  for (Routine playerStep = InitUser(userDataModel); playerStep.Advance();) co_yield playerStep.Current();

  InitDailyGiftConfigs(configDataModel->DailyGiftDataModels);
  config.referralConfigData = std::make_shared<ReferralConfigData>(*configDataModel->ConfigModel->ReferralConfig);
  InitServices(*configDataModel->ServiceStatuses);
  if (!GameData::IsOffline()) SocialHandleManager::Instance()->ForgetLostLogins(*userDataModel);
  config.aiPlayersData.clear();
  config.SetAiPlayers(configDataModel->AiPlayers);
  InitABTestSettings();
  data.userData->InitLeaderBoardData(userDataModel->QuickLeaderBoardDataModels);
  data.SaveUserData();  // the backend may not have the latest changes from this device yet
  data.ReceiveLate(*userDataModel);
  if (data.IsLeaderBoardFeatureUnlocked()) LeaderBoardManager::Instance()->InitData(false, 0);
  data.userData->InitBotDiceWeightModifier();
  data.userData->InitUserAvatar();
  config.ResetFeaturesData();
  PreferenceManager::SetLastAppStartTime(configDataModel->ServerTime);
  KeepConfig(configDataModel).RunWithoutAwait();
  for (Routine lastStep = LoadNextScene(); lastStep.Advance();) co_yield lastStep.Current();
}

// Takes the newest record of the player, whether it is on the device or in the backend.
Routine LoadingController::InitUser(UserPtr& userDataModel) {
  const int threshold = DataManager::Instance()->configData->botDiceWeightModifierConfig->ReducedValueMatchesCount;
  const bool hasPlayedEnough = PreferenceManager::GetPlayedMatchesCount() >= threshold;
  if (!CacheService::CheckUserExists()) {
    SkipFirstStepsIfFarOn(*userDataModel, threshold);
    CacheService::SaveUserData(userDataModel, GameData::IsOffline());
    PreferenceManager::SetArrivingPlayer("");
    co_yield NextFrame();
  } else if (GameData::IsOffline()) {
    userDataModel->IsUserDataSynced = false;
    CacheService::SyncUser(*userDataModel);
  } else if (IsAheadOfDevice(*userDataModel)) {
    // What the player has won only in the device's older copy is added to the newer record, like gains from another device.
    const auto cached = CacheService::GetUserDataModel(false);
    for (const auto& gain : Journal{userDataModel->Late}.MissingFrom(cached->GetJournal().After(cached->SaveNumber)))
      userDataModel->Late.push_back(gain);
    CacheService::ReplaceUserData(userDataModel);  // in the same frame as `ReceiveLate`, which gives these gains to the player
  } else {
    const Task<UserPtr> syncing = SyncUserDataModel(userDataModel);
    while (!syncing.IsCompleted()) co_yield NextFrame();
    userDataModel = syncing.Result();
    if (hasPlayedEnough) userDataModel->IsUserDataSynced = true;
    CacheService::SyncUser(*userDataModel);
  }
  BuildUserData(*userDataModel);
}

// The device's record of the player, with the facts that only the backend knows. If the device's record can't be read, returns the
// backend's.
Task<LoadingController::UserPtr> LoadingController::SyncUserDataModel(UserPtr userDataModel) {
  Task<UserPtr> reading = CacheService::GetUserDataModelAsync();
  UserPtr cached = co_await reading;
  if (!cached) co_return userDataModel;
  cached->DailyGiftRemainingTime = userDataModel->DailyGiftRemainingTime;
  cached->NextDailyGift = 0;
  cached->Id = userDataModel->Id;
  cached->UserReferralCode = userDataModel->UserReferralCode;
  cached->FriendGift = userDataModel->FriendGift;
  cached->Late = userDataModel->Late;
  cached->Logins = userDataModel->Logins;
  co_return cached;
}

void LoadingController::InitServices(const ServiceStatusesDataModel& serviceStatusesDataModel) {
  DataManager& data = *DataManager::Instance();
  const ServiceStatusesData& statuses =
      *(data.configData->serviceStatuses = std::make_shared<ServiceStatusesData>(serviceStatusesDataModel));
  const UserMainProperties player{PreferenceManager::GetUserPublicId(), std::to_string(data.userData->level), data.userData->playerName};
  ErrorReportingService::Instance()->Init(statuses.ErrorReporting, player);
  AnalyticsService::Instance()->Init(statuses.AnalyticsReporting, player);
  MMPService::Instance()->Init(statuses.MMPReporting, player);
  ABTestManager::Instance()->OnDataFetched();
  data.ConfigDataInited = true;
  // Must come after the A/B tests, because one of them chooses the banner's place.
  const BannerAdSettings banner{.Area = AdsManager::BannerArea()};
  VideoAdService::Instance()->Init(statuses.VideoAd, player.Id, banner, {AdsManager::Instance(), &AdsManager::OnBannerLoadedHandler});
  TimerService::Instance()->InitAllTimers();
  SocialHandleManager::Instance()->Init();
  CatchUpManager::Instance();
  NotificationService::Instance()->Init(statuses.Notification, NotificationServiceInitCallback);
  InAppPurchaseService::Instance();  // the store takes some frames to start, and the lobby's first frame shows whether the shop is open
}

}  // namespace ludo
