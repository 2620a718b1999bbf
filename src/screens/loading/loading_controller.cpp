#include "screens/loading/loading_controller.h"

#include "core/localisation/localization_service.h"
#include "core/localisation/localize.h"
#include "core/ui/dialog_manager.h"
#include "core/util/time_stamp.h"
#include "data/content/config_sections.h"
#include "data/data_manager.h"
#include "data/game_data.h"
#include "data/models/config_document.h"
#include "data/models/user_models.h"
#include "data/records/building.h"
#include "data/records/user_data.h"
#include "net/backend/request_manager.h"
#include "persistence/cache/cache_service.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/base/guard.h"
#include "platform/base/guid.h"
#include "platform/device/device.h"
#include "platform/record/record_json.h"
#include "platform/storage/disk.h"
#include "screens/loading/app_version.h"
#include "services/ab_tests/ab_test_manager.h"
#include "services/analytics/analytic_events.h"
#include "services/analytics/analytics_service.h"
#include "services/cloud/ab_test_service.h"
#include "services/startup/restart_manager.h"
#include "services/util/util.h"

// The first half of loading: gets a configuration and a player, from the backend or from the device.

namespace ludo {

LUDO_ENUM_NAMES(Reachability, NotReachable, ReachableViaCarrierDataNetwork, ReachableViaLocalAreaNetwork)

namespace {

bool IsBlankId(const std::string& id) { return id.find_first_not_of(" \t\r\n") == std::string::npos; }

template <class T>
bool NeedsRequest(const Task<T>& task) {
  return !task || (task.IsCompleted() && !task.HasSucceeded());
}

Task<bool> GiveUpAfter(double seconds) {
  co_await Delay(seconds);
  co_return false;
}

// If the backend doesn't accept this device as one of the player's, the player goes on here under new ids, with everything that the device
// has stored. The same happens on a server that doesn't know the player. When the player logs in, they can choose between the two profiles.
Task<std::shared_ptr<UserDataModel>> FetchPlayer(std::string userId, std::string userPublicId) {
  try {
    co_return co_await RequestManager::GetUserDataAsync(userId, userPublicId, true);
  } catch (const std::exception&) {
    if (!RequestManager::IsStranger() || userId != PreferenceManager::GetUserId()) throw;
  }
  const std::string id = NewGuid(), arriving = PreferenceManager::GetArrivingPlayer();
  std::shared_ptr<UserDataModel> player = CacheService::GetUserDataModel(false);
  if (!player && !arriving.empty()) player = ReadRecord<UserDataModel>(std::string_view(arriving));
  if (player) {
    player->Id = player->UserPublicId = id;
    CacheService::SaveUserData(player, false);
  }
  PreferenceManager::SaveUserId(id);
  PreferenceManager::SaveUserPublicId(id);
  co_return co_await RequestManager::GetUserDataAsync(id, id, true);
}

bool EndedFalse(const Task<bool>& task) { return task.IsCompleted() && !(task.HasSucceeded() && task.Result()); }

// The preferences can be lost while the database is intact. The player in the database must then not be treated as new.
void RecoverIdsFromCache() {
  const bool isUserCached = CacheService::CheckUserExists();  // throws if the database is unusable; the player isn't treated as new then
  if (!isUserCached || !IsBlankId(PreferenceManager::GetUserPublicId())) return;
  const auto cached = CacheService::GetUserDataModel(false);
  PreferenceManager::SaveUserPublicId(Text(cached->UserPublicId));
  PreferenceManager::SaveUserId(Text(cached->Id));
}

// Reads the configuration that is stored on the device. After an update of the app, reads the packaged one instead, unless the stored one
// is newer.
Task<std::shared_ptr<ConfigDataModel>> ReadLocalConfig() {
  std::shared_ptr<ConfigDataModel> config;
  std::exception_ptr error;
  try {
    if (DataManager::Instance()->appVersionUpdated) {
      const int workingVersion = CacheService::GetConfigDataVersion();
      CacheService::ChangeDBManager(false);
      if (workingVersion > CacheService::GetConfigDataVersion()) CacheService::ChangeDBManager(true);
    }
    auto reading = CacheService::GetConfigDataModelLocalAsync();
    config = co_await reading;
  } catch (...) {
    error = std::current_exception();
  }
  CacheService::ChangeDBAndCloseTemplateDB(true);
  if (error) std::rethrow_exception(error);
  if (!config) {
    Log::Warning("The device holds no configuration; the built-in one takes its place");
    config = ReadConfigDocument();
  }
  // The stored server time is from when the configuration was made. If it stayed, races and ad breaks would go back to that time at each
  // start without a network.
  config->SetServerTime(static_cast<double>(TimeStamp::SecondUTC()));
  co_return config;
}

}  // namespace

void LoadingController::OnStart() {
  GameData::IsOffline() = false;  // after a restart that keeps the match data, this may still be true
  Guarded("LoadingController", [this] { StartEarlyServices(); });
  Load().RunWithoutAwait();
}

void LoadingController::StartEarlyServices() {
  const DataManager& data = *DataManager::Instance();
  RestartManager::Instance();  // not earlier, because a restart leads to this scene and would skip a consent form that is still open
  LocalizationService::Init();
  for (const std::string& url : data.configData->avatarUrls) PreloadImage(url, true);
  AnalyticsService::Instance()->Init(
      {{"firebase_analytics_enabled", true}},
      {PreferenceManager::GetUserPublicId(), std::to_string(data.userData->level), data.userData->playerName});
  ABTestManager& tests = *ABTestManager::Instance();
  tests.InitABTests();
  ABTestService::Instance()->Init(tests.Defaults(), ABTestFetchTimeOut);
  tests.OnABTestServiceInit();
  AnalyticEvents::SendEvent(AnalyticEvents::ReachedToGetData, {{AnalyticEvents::ParametrType::NetworkState, EnumName(Device::Network())}});
}

Task<> LoadingController::Load() {
  try {
    if (!areSessionFactsKnown) {
      RecoverIdsFromCache();
      InitFirstSessionInfo();
      InitAppVersion();
      areSessionFactsKnown = true;
    }
    Task<> connecting = CheckInternetConnectionAndInit();
    co_await connecting;
  } catch (...) {
    Fail(std::current_exception());
  }
}

void LoadingController::InitFirstSessionInfo() {
  DataManager& data = *DataManager::Instance();
  const std::string userPublicId = PreferenceManager::GetUserPublicId();
  Log::Info("Preference userPublicId: " + userPublicId);
  data.isFirstSession = IsBlankId(userPublicId);
  if (data.isFirstSession) {
    PreferenceManager::SetFirstFullSession();
    PreferenceManager::SetFirstAppLaunchTime(TimeStamp::Second());
  }
  if (PreferenceManager::GetInstallationId().empty()) PreferenceManager::SetInstallationId(NewGuid());
  data.isFirstFullSession = PreferenceManager::GetFirstFullSession();
}

void LoadingController::InitAppVersion() {
  DataManager& data = *DataManager::Instance();
  // The stored version is updated later, when the configuration for the new version has been stored.
  data.appVersionUpdated = !data.isFirstSession && IsNewerVersion(Device::AppVersion(), PreferenceManager::GetAppVersion());
}

Task<> LoadingController::CheckInternetConnectionAndInit() {
  Localize::Init(LanguageCode::EN);
  bar->Begin();
  const bool isReachable = Util::IsInternetReachable(), isForBackend = std::exchange(*RestartManager::isForBackend, false);
  Task<bool> fetching = isReachable ? FetchBasicData(isForBackend) : Task<bool>::FromResult(false);
  const bool isFetched = co_await fetching;
  if (IsSuperseded()) co_return;
  if (isFetched) {
    SaveUserData(*getUserTask.Result());
    StartRoutine(Supervised(InitData(getConfigDataTask.Result(), getUserTask.Result())));
    co_return;
  }
  Task<> startingOffline = InitOffline();
  co_await startingOffline;
  if (!isReachable) RequestManager::RequestFailed("networkReachabilityFailed");
}

// Starts the requests together with a test of the connection, which fails much sooner than they do. If the test fails first, the requests
// go on, but their answers are ignored.
Task<bool> LoadingController::FetchBasicData(bool isForBackend) {
  ReInitDataTask();
  if (!checkInternet || EndedFalse(checkInternet))
    checkInternet = isForBackend ? GiveUpAfter(RequestManager::TimeOut) : RequestManager::CheckInternetConnection();
  Task<size_t> race = WhenAny({WithoutValue(checkInternet), WithoutValue(dataTask)});
  const size_t first = co_await race;
  if (IsSuperseded() || EndedFalse(first == 0 ? checkInternet : dataTask)) co_return false;
  ReInitDataTask();
  co_return co_await dataTask;
}

// Starts the requests that are missing or have failed. A request that has succeeded is never repeated.
void LoadingController::ReInitDataTask() {
  if (dataTask && !EndedFalse(dataTask)) return;
  const std::string userPublicId = PreferenceManager::GetUserPublicId();
  if (NeedsRequest(getUserTask)) getUserTask = FetchPlayer(PreferenceManager::GetUserId(), userPublicId);
  if (NeedsRequest(getConfigDataTask)) getConfigDataTask = RequestManager::GetConfigDataAsync(userPublicId);
  if (NeedsRequest(getLocalizeDataTask)) (getLocalizeDataTask = Localize::InitAsync()).RunWithoutAwait();
  dataTask = Util::TaskWhenAll({WithoutValue(getUserTask), WithoutValue(getConfigDataTask)});
}

Task<> LoadingController::InitOffline() {
  GameData::IsOffline() = true;
  Task<ConfigPtr> readingConfig = ReadLocalConfig();
  ConfigPtr config = co_await readingConfig;
  if (IsSuperseded()) co_return;
  UserPtr user;
  if (CacheService::CheckUserExists()) {
    Task<UserPtr> readingUser = CacheService::GetUserDataModelAsync();
    user = co_await readingUser;
    if (IsSuperseded()) co_return;
    if (!user) throw DataError("The saved player can't be read");
  } else if (const std::string arriving = PreferenceManager::GetArrivingPlayer(); !arriving.empty()) {
    user = ReadRecord<UserDataModel>(std::string_view(arriving));
  } else if (!PreferenceManager::GetUserId().empty()) {
    // The player's record is only in the backend. A new player with the same ids would replace it there.
    OfferRetry(EUnexpectedProblemType::NoInternet);
    co_return;
  } else {
    MakePlayable(*config);
    const std::string unsavedId = PreferenceManager::GetUserPublicId();  // of a first launch that ended early
    user = DataManager::Instance()->CreateNewUser(*config->UserStartingDataModel);
    if (!IsBlankId(unsavedId)) user->UserPublicId = unsavedId;
  }
  SaveUserData(*user);
  StartRoutine(Supervised(InitData(config, user)));
}

// Stores the player's ids, but never replaces a stored id with an empty one.
void LoadingController::SaveUserData(const UserDataModel& userData) {
  const std::string userId = PreferenceManager::GetUserId();
  const bool hasOnlyUserId = !userId.empty() && userId == PreferenceManager::GetUserPublicId();
  const std::string userPublicId = Text(hasOnlyUserId ? userData.Id : userData.UserPublicId);
  Log::Info("userDataModel userPublicId: " + userPublicId);
  if (!userPublicId.empty()) PreferenceManager::SaveUserPublicId(userPublicId);
  if (!Text(userData.Id).empty()) PreferenceManager::SaveUserId(*userData.Id);
  // The cache stores the player some frames later. If the app ended before that, the next start without a network would know only the ids.
  if (!CacheService::CheckUserExists()) PreferenceManager::SetArrivingPlayer(WriteJson(userData));
}

// --- when it can't go on ---

bool LoadingController::IsSuperseded() const { return IsDestroyed() || Scenes::IsLoadRequested(); }

Routine LoadingController::Supervised(Routine steps) {
  while (!IsSuperseded()) {
    try {
      if (!steps.Advance()) co_return;
    } catch (...) {
      Fail(std::current_exception());
      co_return;
    }
    co_yield steps.Current();
  }
}

void LoadingController::Fail(const std::exception_ptr& error) {
  LogException("LoadingController", error);
  if (!IsSuperseded()) OfferRetry(EUnexpectedProblemType::UnexpectedError);
}

void LoadingController::OfferRetry(EUnexpectedProblemType problem) {
  using Text = LocalizationService;
  bar->StopLoadingProgress();
  std::string title = Text::UnexpectedError, description = Localize::GetText("!!LOADING_FAILED");
  if (problem == EUnexpectedProblemType::NoInternet) {
    title = Text::NoInternet;
    description = Text::NoInternetDescription;
  } else if (!Disk::HasRoom(std::filesystem::path(Device::DataFolder()) / "any file")) {
    title = Localize::GetText("!!NO_SPACE");
    description = Localize::GetText("!!NO_SPACE_TO_START");
  }
  DialogManager::Instance()->Show<ProblemExplanationDialog>(
      ProblemExplanationDialog::ConstructParameters(std::move(title), std::move(description), problem, Text::Retry, nullptr),
      {this, [this] { Retry().RunWithoutAwait(); }});
}

Task<> LoadingController::Retry() {
  bar->ResetLoadingProgresss();
  loadingManualRetryCount++;
  Task<> pause = Delay(DefaultRetryDelayInMilliseconds / 1000.0);
  co_await pause;
  if (IsSuperseded()) co_return;
  GameData::IsOffline() = false;
  Load().RunWithoutAwait();
}

}  // namespace ludo
