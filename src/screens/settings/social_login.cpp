#include "screens/settings/social_login.h"

#include "data/data_manager.h"
#include "lobby/main/lobby_main_view.h"
#include "lobby/main/player_info_panel.h"
#include "persistence/accounts/social_handle_manager.h"
#include "persistence/cache/grant_ledger.h"
#include "screens/settings/setting_dialog.h"
#include "screens/user_info/user_info_dialog.h"

namespace ludo {

void FinishSocialLogin(ELoginResult result, ESocialType type) {
  if (result != ELoginResult::Success && result != ELoginResult::Error) return;
  const SocialHandleManager& accounts = *SocialHandleManager::Instance();
  if (result == ELoginResult::Success) {
    SocialHandleManager::SyncSocialProfile(accounts.GetProviders(ESocialType::FACEBOOK_SIGNIN), type, [](bool isCopied) {
      if (!isCopied) return;
      if (auto* panel = Scenes::Find<PlayerInfoPanel>()) panel->InitPlayerInfoPanel();
      if (auto* profile = DialogManager::Instance()->Get<UserInfoDialog>()) profile->UpdateAvatarsGrid();
    });
  }
  DataManager& data = *DataManager::Instance();
  const auto& rewards = data.configData->socialRewardConfigData;
  const bool hasReward = type == ESocialType::FACEBOOK_SIGNIN && accounts.IsFirstSync() && rewards && !rewards->fbRewardData.empty();
  if (auto* settings = DialogManager::Instance()->Get<SettingDialog>()) settings->OnLoginResult(result, type, hasReward);
  if (result != ELoginResult::Success) return;
  GrantLedger::Settle({GrantLedger::Claim::Kind::FirstLogin, accounts.GetProviders(type)->UserId()}, [&] {
    if (hasReward) data.GiveRewardsToUser(rewards->fbRewardData);
  });
  if (!hasReward) return;
  if (auto* lobby = ViewManager::Instance()->Get<LobbyMainView>()) lobby->UpdateUserInfo();
}

}  // namespace ludo
