/*
 * Completes a log-in once its result is known: it copies the profile, decides whether a reward is
 * due, tells the player and books the reward. The message goes through the open settings if there
 * are any, and otherwise through a dialog or toast of its own.
 */
#include "screens/settings/social_login.h"

#include "accounts/dialogs/user_info_dialog.h"
#include "accounts/social_handle_manager.h"
#include "core/localisation/localize.h"
#include "core/localisation/localize_keys.h"
#include "core/ui/info_dialog.h"
#include "core/ui/toast_message_manager.h"
#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "data/records/user_data.h"
#include "lobby/main/lobby_main_view.h"
#include "lobby/main/player_info_panel.h"
#include "screens/settings/login_reward_dialog.h"
#include "screens/settings/setting_dialog.h"

namespace ludo {

void FinishSocialLogin(ELoginResult result, ESocialType type) {
  // Any other result ends here without a message.
  if (result != ELoginResult::Success && result != ELoginResult::Error) return;
  const SocialHandleManager& accounts = *SocialHandleManager::Instance();
  if (result == ELoginResult::Success) {
    // The callback looks up the panels when it runs and skips those that are not open.
    SocialHandleManager::SyncSocialProfile(accounts.GetProviders(ESocialType::FACEBOOK_SIGNIN), type, [](bool isCopied) {
      if (!isCopied) return;
      if (auto* panel = Scenes::Find<PlayerInfoPanel>()) panel->InitPlayerInfoPanel();
      if (auto* profile = DialogManager::Instance()->Get<UserInfoDialog>()) profile->UpdateAvatarsGrid();
    });
  }
  DataManager& data = *DataManager::Instance();
  const auto& rewards = data.configData->socialRewardConfigData;
  // One key per account: the id 42 gives "login-42". Receive gets the same key that Has checks, so
  // an account is not rewarded twice.
  const std::string reward = "login-" + accounts.GetProviders(type)->UserId();
  // Worked out before Receive runs, because the journal is part of the condition.
  const bool hasReward = type == ESocialType::FACEBOOK_SIGNIN && accounts.IsFirstSync() && rewards && !rewards->fbRewardData.empty() &&
                         !data.userData->journal.Has(reward);
  auto* settings = DialogManager::Instance()->Get<SettingDialog>();
  if (settings)
    settings->OnLoginResult(result, type, hasReward);
  else if (result != ELoginResult::Success)
    InfoDialog::Tell(Localize::GetText(LocalizeConst::LOGINFAILEDTITLE), Localize::GetText(LocalizeConst::LOGINFAILEDMESSAGE));
  if (result != ELoginResult::Success) return;
  if (hasReward) data.Receive(reward, rewards->fbRewardData);
  auto* lobby = ViewManager::Instance()->Get<LobbyMainView>();
  // Without a lobby the reward has still been booked above; just the display is skipped.
  if (!lobby) return;
  if (hasReward) lobby->UpdateUserInfo();
  if (settings) return;  // the settings have already told the player
  if (hasReward)
    DialogManager::Instance()->Show<LoginRewardDialog>(LoginRewardDialog::ConstructParameters(rewards));
  else
    ToastMessageManager::Instance()->ShowToastMassage(Localize::GetText(LocalizeConst::LOGINSUCCEEDTITLE));
}

}  // namespace ludo
