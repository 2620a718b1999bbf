/*
 * Opens the settings dialog and handles what it reports back. CheckLogins asks the account service
 * about the logins and corrects the open dialog, and LeaveAccount builds on its answer before it
 * logs out. Both are coroutines that may resume after the view has gone, so they test IsDestroyed
 * after waiting. Changes of language and of the sound settings are just logged here.
 */
#include "accounts/parting_saves.h"
#include "accounts/social_handle_manager.h"
#include "core/localisation/format_text.h"
#include "core/ui/info_dialog.h"
#include "core/ui/loading_overlay_dialog.h"
#include "core/ui/no_internet.h"
#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "data/records/user_data.h"
#include "lobby/main/lobby_main_view.h"
#include "platform/device/device.h"
#include "screens/settings/setting_dialog.h"
#include "screens/settings/social_login.h"

namespace ludo {

void LobbyMainView::ShowSettingMenu() {
  const DataManager& data = *DataManager::Instance();
  // The dialog opens at once with the login states known so far. The logout callback ignores which
  // provider was tapped, because leaving concerns the account as a whole.
  DialogManager::Instance()->Show<SettingDialog>(SettingDialog::ConstructParameters({
      .Language = "english",
      .Languages = {"english", "vietnamese"},
      .OnSocialLogin = {this, &LobbyMainView::OnSocialLogin},
      .OnSocialLogout = {this, [this](ESocialType) { LeaveAccount().RunWithoutAwait(); }},
      .Rewards = data.configData->socialRewardConfigData,
      .OnLanguageChange = {this, &LobbyMainView::OnLanguageChange},
      .OnSettingChange = {this, &LobbyMainView::OnSettingChange},
      .IsHapticsOn = true,
      .IsFacebookSynced = SocialHandleManager::IsSocialSynced(ESocialType::FACEBOOK_SIGNIN),
      .IsGoogleSynced = SocialHandleManager::IsSocialSynced(ESocialType::GOOGLE_SIGNIN),
      .IsAppleSynced = SocialHandleManager::IsSocialSynced(ESocialType::APPLE_SIGNIN),
      .UserId = data.userData->UserPublicId(),
      .Version = Device::AppVersion(),
  }));
  // Without a synced provider there is no login to check, so no request is started.
  if (std::ranges::any_of(SocialHandleManager::Instance()->GetProviders(), SocialHandleManager::IsSocialSynced))
    CheckLogins().RunWithoutAwait();
}

void LobbyMainView::OnSocialLogin(ESocialType type) {
  // The callback has no owner, so that it also runs after the player has left the lobby. The reward for a first log-in is due then, too.
  SocialHandleManager::Instance()->DoBindAccount(type, [type](ELoginResult result, bool needReload, const std::string& /*details*/) {
    // When a reload is needed, the login isn't finished here.
    if (!needReload) FinishSocialLogin(result, type);
  });
}

Task<bool> LobbyMainView::CheckLogins() {
  SocialHandleManager& accounts = *SocialHandleManager::Instance();
  const bool isAnswered = co_await accounts.CheckLogins();
  // The dialog is looked up after the wait, because it may have been closed or opened in the
  // meantime. Null means there is nothing to correct.
  SettingDialog* settings = IsDestroyed() ? nullptr : DialogManager::Instance()->Get<SettingDialog>();
  if (settings)
    for (const ESocialType type : accounts.GetProviders())
      if (!SocialHandleManager::IsSocialSynced(type)) settings->OnLogoutResult(type);
  // Tells whether an answer came, not whether a login is still valid. Callers have to look at the
  // providers for that.
  co_return isAnswered;
}

// Logs the player out, but only after the backend has confirmed that they can log in again.
Task<> LobbyMainView::LeaveAccount() {
  SocialHandleManager& accounts = *SocialHandleManager::Instance();
  DialogManager::Instance()->Show<LoadingOverlayDialog>(LoadingOverlayDialog::ConstructParameters());
  const bool isAnswered = co_await CheckLogins();
  if (IsDestroyed()) co_return;
  DialogManager::Instance()->Hide<LoadingOverlayDialog>();
  if (!isAnswered) {
    // If the account has been opened on another device, a dialog already says so.
    if (!DialogManager::Instance()->Get<InfoDialog>()) ShowNoInternet();
    co_return;
  }
  // The check may have found that the last login is gone. Logging out would then leave no way back
  // into this account, so it stops.
  if (!std::ranges::any_of(accounts.GetProviders(), SocialHandleManager::IsSocialSynced)) co_return;
  // The order matters: the user data is captured while it still belongs to this account, then the
  // account is swapped for the guest one. Delivery starts last and isn't waited for.
  PartingSaves::Keep(DataManager::GetUserDataModel(*DataManager::Instance()->userData));
  accounts.LogOut();
  accounts.LoginBackToGuestAccount();
  PartingSaves::Deliver().RunWithoutAwait();
}

void LobbyMainView::OnLanguageChange(const std::string& language) { Log::Info("OnLanguageChange -> language : " + language); }

void LobbyMainView::OnSettingChange(bool isMusicOn, bool isSoundOn, bool isHapticsOn) {
  const auto text = [](bool isOn) { return isOn ? "True" : "False"; };
  Log::Info(FormatText("OnSettingChange -> isMusicOn : {0}, isSoundOn : {1}, isHapticsOn : {2}",
                       {text(isMusicOn), text(isSoundOn), text(isHapticsOn)}));
}

}  // namespace ludo
