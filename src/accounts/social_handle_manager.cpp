#include "accounts/social_handle_manager.h"

#include "accounts/deferred_deep_linking_manager.h"
#include "accounts/dialogs/profile_conflict_dialog.h"
#include "accounts/facebook_sign_in_social_service.h"
#include "accounts/google_sign_in_social_service.h"
#include "accounts/parting_saves.h"
#include "core/localisation/localization_service.h"
#include "core/ui/dialog_manager.h"
#include "core/ui/info_dialog.h"
#include "core/ui/loading_overlay_dialog.h"
#include "core/ui/view_manager.h"
#include "data/data_manager.h"
#include "data/game_data.h"
#include "data/models/social_models.h"
#include "data/models/user_models.h"
#include "data/records/config_data.h"
#include "data/records/user_data.h"
#include "net/backend/request_manager.h"
#include "persistence/cache/cache_service.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/record/record_json.h"
#include "services/startup/catch_up_manager.h"
#include "services/startup/restart_manager.h"
#include "services/util/util.h"

namespace ludo {

static constexpr double SecondsBeforeLogin = 0.5, BindTimeOutSeconds = 60, SecondsBeforeReloadMessage = 0.1;

const OrderedMap<ESocialType, std::string> SocialHandleManager::PROVIDER_NAMES = {
    {ESocialType::FACEBOOK_SIGNIN, "facebook"}, {ESocialType::GOOGLE_SIGNIN, "google"}, {ESocialType::APPLE_SIGNIN, "apple"}};

static OrderedMap<ESocialType, ISocialService*> AllProviders() {
  return {{ESocialType::GOOGLE_SIGNIN, &GoogleSignInSocialService::Instance()},
          {ESocialType::FACEBOOK_SIGNIN, &FacebookSignInSocialService::Instance()}};
}

void SocialHandleManager::Init() {
  DeferredDeepLinkingManager& deepLinking = *DeferredDeepLinkingManager::Instance();
  m_providers = AllProviders();
  m_syncStatus = EFriendSyncStatus::NotSynchronized;
  for (const auto& [type, provider] : m_providers) {
    provider->OnInit = {this, &SocialHandleManager::OnInit};
    provider->Init();
  }
  deepLinking.OnDeeplinkEvent.AddOnce({this, &SocialHandleManager::OnDeepLink});
  SetupRemainTimeToResetGift();
  if (GameData::IsOffline()) return;
  PartingSaves::Deliver().RunWithoutAwait();
  SubmitInvitation().RunWithoutAwait();
}

void SocialHandleManager::OnInit(ISocialService& service, bool result, const std::string& /*details*/) {
  if (result && service.BindingStatus() == EBindState::Binded) service.Validate();
  m_syncStatus = EFriendSyncStatus::RequireSynchronized;
}

void SocialHandleManager::OnUpdate() {
  for (const auto& [type, provider] : m_providers) provider->Tick();
  if (m_syncStatus != EFriendSyncStatus::RequireSynchronized) return;
  m_syncStatus = EFriendSyncStatus::Synchronizing;
  SyncFriends().RunWithoutAwait();
  SyncReferralFriend().RunWithoutAwait();
  // Fetch the account's picture, which the player can then choose for their profile.
  for (const auto& [type, provider] : m_providers)
    if (IsSocialSynced(type) && !provider->UserMe) provider->GetOwnerInfo(nullptr);
}

void SocialHandleManager::GoOnline(const UserDataModel& known) {
  SetupRemainTimeToResetGift();
  for (const auto& [type, provider] : m_providers) provider->Init();
  ForgetLostLogins(known);
  PartingSaves::Deliver().RunWithoutAwait();
  SubmitInvitation().RunWithoutAwait();
  onQuotasChanged.Raise();
}

std::vector<ESocialType> SocialHandleManager::GetProviders() const {
  std::vector<ESocialType> types;
  for (const auto& [type, provider] : m_providers) types.push_back(type);
  return types;
}

static bool IsSynced(ISocialService* provider) {
  return provider && provider->InitStatus() == EInitStatus::Initialized && provider->BindingStatus() == EBindState::Binded &&
         provider->LoginStatus == ELoginStatus::LoggedIn;
}

bool SocialHandleManager::IsSocialSynced(ESocialType type) {
  const SocialHandleManager* manager = InstanceIfAny();
  return manager && IsSynced(manager->GetProviders(type));
}

bool SocialHandleManager::IsBinding(ESocialType type) {
  const SocialHandleManager* manager = InstanceIfAny();
  return manager && manager->isAwaitingBackend && manager->m_bindedType == type;
}

void SocialHandleManager::SyncSocialProfile(ISocialService* service, ESocialType type, Callback<void(bool)> callback) {
  if (type != ESocialType::FACEBOOK_SIGNIN || !IsSynced(service)) return callback(false);
  // The callback belongs to the DataManager and ends with it. So an answer that comes after a restart can't change another player.
  const Callback<void(std::optional<SocialUser>)> copy = {
      DataManager::Instance(), [callback](std::optional<SocialUser> profile) {
        if (!profile) return callback(false);
        DataManager& data = *DataManager::Instance();
        data.userData->UpdateInfo(profile->SocialDisplayName, profile->SocialAvatar);
        CacheService::SaveUserProfileInfo(data.userData->UserPublicId(), profile->SocialDisplayName, profile->SocialAvatar);
        data.SaveUserData();
        callback(true);
      }};
  if (service->UserMe)
    copy(service->UserMe);
  else
    service->GetOwnerInfo(copy);
}

// --- logging in and binding ---

void SocialHandleManager::Login(ESocialType type, ISocialService::LoginHandler callback) {
  ISocialService* provider = GetProviders(type);
  if (!provider) return;
  StopRoutine(loggingIn);  // after a second tap only one log-in goes on, because two would disturb each other
  loggingIn = StartRoutine(LoginRoutine(provider, std::move(callback)));
}

Routine SocialHandleManager::LoginRoutine(ISocialService* provider, ISocialService::LoginHandler callback) {
  co_yield Seconds(SecondsBeforeLogin);
  if (provider->InitStatus() != EInitStatus::Initialized) {
    callback(*provider, ELoginResult::Error, EnumName(provider->InitStatus()));
  } else if (provider->LoginStatus == ELoginStatus::LoggedIn) {
    callback(*provider, ELoginResult::Success, "");  // an earlier run of the app logged in, but ended before the account was bound
  } else {
    provider->OnLogin = std::move(callback);
    provider->Login();
  }
}

void SocialHandleManager::DoBindAccount(ESocialType type, BindCallback callback) {
  // While the backend is being asked, the first account may already be bound. So its bind goes on, and a bind to another provider is
  // refused.
  if (isAwaitingBackend && type != m_bindedType) return callback(ELoginResult::Cancelled, false, "");
  m_bindedCallback = std::move(callback);
  if (isAwaitingBackend) return;
  m_bindedType = ESocialType::None;
  Login(type, {this, &SocialHandleManager::OnBindLogin});
}

void SocialHandleManager::OnBindLogin(ISocialService& service, ELoginResult result, const std::string& details) {
  if (result != ELoginResult::Success) return FailBind(service.TypeSocial(), result, details);
  m_bindedType = service.TypeSocial();
  service.SetBindingStatus(EBindState::Binding);
  SyncAccount(&service, m_bindedType).RunWithoutAwait();
}

template <class T>
Task<std::optional<T>> SocialHandleManager::AwaitBindRequest(Task<T> request) {
  isAwaitingBackend = true;
  request.RunWithoutAwait();
  const std::vector<Task<>> answerOrTimeOut = {WithoutValue(request), Delay(BindTimeOutSeconds)};
  co_await WhenAny(answerOrTimeOut);
  isAwaitingBackend = false;
  if (IsDestroyed()) co_return std::nullopt;
  if (request.HasSucceeded()) co_return request.Result();
  FailBind(m_bindedType, ELoginResult::Error, request.IsCompleted() ? "NoNetwork" : TimeOut);
  co_return std::nullopt;
}

static Task<RequestManager::SyncResult> RequestAccountSync(std::string provider, ISocialService* service) {
  const std::string socialId = service->UserId(), token = service->Token();
  // After a start without a network, catch up with the backend first. Otherwise the account would lack what was played offline, and a
  // player who was created offline would have no id.
  const std::shared_ptr<UserData> player = DataManager::Instance()->userData;
  if (GameData::IsOffline()) co_await CatchUpManager::Instance()->CatchUp();
  if (GameData::IsOffline()) throw OperationCancelledError("The account can't be asked now, or has a newer copy of the player");
  co_await RequestManager::SaveUserDataAsync();
  co_await RequestManager::SaveUserLevelAsync();
  // The account may already have a profile. Deliver the saves that this device has kept of it, so that the player is shown a complete
  // profile.
  co_await PartingSaves::Deliver();
  const DataManager* data = DataManager::InstanceIfAny();
  if (!data || data->userData != player) throw OperationCancelledError("The app has restarted");
  if (service->BindingStatus() != EBindState::Binding) throw OperationCancelledError("The player has been told that the bind failed");
  const auto& configured = data->configData->socialRewardConfigData;
  const bool pays = service->TypeSocial() == ESocialType::FACEBOOK_SIGNIN && configured;
  const DataList<RewardData> rewards = pays ? configured->fbRewardData : DataList<RewardData>();
  co_return co_await RequestManager::SyncSocialAccount(player->UserId, provider, socialId, token, "login-" + socialId, rewards);
}

Task<> SocialHandleManager::SyncAccount(ISocialService* service, ESocialType type) {
  const auto answer = co_await AwaitBindRequest(RequestAccountSync(PROVIDER_NAMES.At(type), service));
  if (!answer) co_return;
  if (answer->code == RequestManager::SuccessfulCode)
    CompleteBind(*service, answer->isFirstTime);
  else if (answer->code == RequestManager::DuplicateCode && answer->data && answer->data->User && answer->data->User->UserId)
    ShowProfileConflict(*service, type, answer->data->User);
  else
    FailBind(type, ELoginResult::Error,
             answer->code == RequestManager::FailedCode ? "Game account has connect to another social account" : "");
}

void SocialHandleManager::CompleteBind(ISocialService& service, bool isFirstTime) {
  service.SetBindingStatus(EBindState::Binded);
  m_syncStatus = EFriendSyncStatus::RequireSynchronized;
  isFirstSync = isFirstTime;
  m_bindedCallback(ELoginResult::Success, false, "");
}

void SocialHandleManager::FailBind(ESocialType type, ELoginResult result, const std::string& details) {
  // An account that was bound earlier stays bound, although its log-in has failed now.
  if (const auto provider = GetProviders(type); provider && provider->BindingStatus() != EBindState::Binded) Logout(type);
  m_bindedCallback(result, false, details);
}

// --- two profiles for one account ---

void SocialHandleManager::ShowProfileConflict(ISocialService& service, ESocialType type, RemoteUser remoteUser) {
  // The player has left the lobby meanwhile and can't choose now.
  if (!ViewManager::Instance()->IsRegistered("LobbyMainView")) return FailBind(type, ELoginResult::Cancelled, "");
  DialogManager::Instance()->Show<ProfileConflictDialog>(ProfileConflictDialog::ConstructParameters(
      service, type, std::move(remoteUser), LocalizationService::ProfileConflict, LocalizationService::AccountDataConflict,
      LocalizationService::Confirm, {this, &SocialHandleManager::OverwriteAccountPopup},
      {this, [this, type] { FailBind(type, ELoginResult::Cancelled, ""); }}));
}

void SocialHandleManager::OverwriteAccountPopup(bool isCurrentProfile, ISocialService& service, ESocialType type, RemoteUser remoteUser) {
  const auto no = [] { DialogManager::Instance()->Hide<InfoDialog>(); };
  const auto yes = [=, this, service = &service] {
    DialogManager::Instance()->Hide<InfoDialog>();
    if (isCurrentProfile)
      OverwriteRemoteProfile(*service, type, remoteUser);
    else
      OverwriteCurrentProfile(*service, type, remoteUser);
    DialogManager::Instance()->Hide<ProfileConflictDialog>();
  };
  DialogManager::Instance()->Show<InfoDialog>(
      InfoDialog::ConstructParameters(LocalizationService::Attention, LocalizationService::OverrideProfileMessage, LocalizationService::Yes,
                                      {this, yes}, LocalizationService::No, no, true, true));
}

void SocialHandleManager::OverwriteRemoteProfile(ISocialService& service, ESocialType type, RemoteUser remoteUser) {
  SecureGuestAccount(&service, type, std::move(remoteUser)).RunWithoutAwait();
}

void SocialHandleManager::OverwriteCurrentProfile(ISocialService& service, ESocialType /*type*/, RemoteUser remoteUser) {
  if (remoteUser) RecoverRemoteAccount(&service, std::move(remoteUser)).RunWithoutAwait();
}

Task<> SocialHandleManager::SecureGuestAccount(ISocialService* service, ESocialType type, RemoteUser remoteUser) {
  const auto answer = co_await AwaitBindRequest(RequestManager::OverrideSocialAccount(
      PreferenceManager::GetUserId(), remoteUser->UserId.value(), service->UserId(), PROVIDER_NAMES.At(type), service->Token()));
  if (!answer) co_return;
  if (answer->code == RequestManager::SuccessfulCode)
    CompleteBind(*service, false);
  else
    FailBind(type, ELoginResult::Error,
             answer->code == RequestManager::FailedCode ? "Social account has been connected to another game account" : "");
}

// This device may have kept a save of the account's player that the backend refused earlier. Since the log-in the backend accepts it. So
// deliver it before the profile is fetched.
static Task<std::shared_ptr<UserDataModel>> FetchProfile(std::string userId) {
  co_await PartingSaves::Deliver();
  co_return co_await RequestManager::TakeOverUserAsync(userId);
}

Task<> SocialHandleManager::RecoverRemoteAccount(ISocialService* service, RemoteUser remoteUser) {
  const std::string userId = remoteUser->UserId.value();
  // Fetch the profile before anything is changed here. If that fails, the player goes on as before. The next start needs this copy when it
  // can't reach the backend.
  DialogManager::Instance()->Show<LoadingOverlayDialog>(LoadingOverlayDialog::ConstructParameters());
  const auto profile = co_await AwaitBindRequest(FetchProfile(userId));
  if (IsDestroyed()) co_return;
  DialogManager::Instance()->Hide<LoadingOverlayDialog>();
  if (!profile) co_return;

  if (std::ranges::any_of(GetProviders(), IsSocialSynced))
    PartingSaves::Keep(DataManager::GetUserDataModel(*DataManager::Instance()->userData));
  *RestartManager::ignoreDuringAcountSync = true;
  // Keep this order. If the app were killed while the old player's tables lie beside the new ids, the next start would upload the old
  // player over the chosen profile.
  CacheService::DropTables();
  PreferenceManager::ChangePlayer(userId, (*profile)->LastUnlockedRoom.value_or(""));
  PreferenceManager::SetArrivingPlayer(WriteJson(**profile));
  for (const auto& [type, provider] : m_providers)
    if (provider != service) Logout(type);  // this log-in belonged to the former player
  service->SetBindingStatus(EBindState::Binded);

  co_await Delay(SecondsBeforeReloadMessage);
  if (IsDestroyed()) co_return;
  const auto reload = [this] {
    DialogManager::Instance()->Hide<InfoDialog>();
    *RestartManager::ignoreDuringAcountSync = false;
    m_bindedCallback(ELoginResult::Success, true, "");
    RestartManager::Instance()->RestartAppWithoutResetData();
  };
  DialogManager::Instance()->Show<InfoDialog>(
      InfoDialog::ConstructParameters("", LocalizationService::AccountSyncReloadGame, LocalizationService::Ok, {this, reload}));
}

// --- logging out ---

void SocialHandleManager::ForgetLostLogins(const UserDataModel& known) {
  for (const auto& [type, provider] : m_providers)
    if (provider->BindingStatus() == EBindState::Binded && !std::ranges::count(known.Logins, PROVIDER_NAMES.At(type))) Logout(type);
}

Task<bool> SocialHandleManager::CheckLogins() {
  if (!Util::IsInternetReachable()) co_return false;
  const UserData& player = *DataManager::Instance()->userData;
  const auto asking = RequestManager::GetUserDataAsync(player.UserId, player.UserPublicId(), false);
  const std::vector<Task<>> answerOrTimeOut = {WithoutValue(asking), Delay(RequestManager::TimeOut)};
  co_await WhenAny(answerOrTimeOut);
  if (IsDestroyed() || !asking.HasSucceeded()) co_return false;
  ForgetLostLogins(*asking.Result());
  DataManager::Instance()->ReceiveLate(*asking.Result());
  co_return true;
}

void SocialHandleManager::Logout(ESocialType type) {
  if (ISocialService* provider = GetProviders(type)) {
    provider->Logout();
    provider->SetBindingStatus(EBindState::None);
  }
  isFirstSync = false;
}

void SocialHandleManager::LogOut() {
  for (ESocialType type : GetProviders())
    if (IsSocialSynced(type)) Logout(type);
}

void SocialHandleManager::LoginBackToGuestAccount() {
  *RestartManager::ignoreDuringAcountSync = true;
  // Log out of all providers, because log-ins outlive a restart. `m_providers` is still empty when this is called early in a start.
  for (const auto& [type, provider] : AllProviders()) provider->Logout();
  PreferenceManager::DeleteAll();
  CacheService::DropTables();
  *RestartManager::ignoreDuringAcountSync = false;
  RestartManager::Instance()->RestartApp();
}

}  // namespace ludo
