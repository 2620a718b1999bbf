/*
 * Makes the session id on first request and handles the end of a login. The dialog's button
 * carries out the change of account: it keeps the old player's record, logs out and then logs in
 * the guest.
 */
#include "services/startup/profile_manager.h"

#include "accounts/parting_saves.h"
#include "accounts/social_handle_manager.h"
#include "core/localisation/localization_service.h"
#include "core/ui/dialog_manager.h"
#include "core/ui/info_dialog.h"
#include "core/util/time_stamp.h"
#include "data/models/user_models.h"
#include "persistence/cache/cache_service.h"
#include "platform/base/guid.h"

namespace ludo {

const std::string& ProfileManager::CreateSessionId() {
  // A GUID, a hyphen and the second of its making. Later calls return the same text.
  if (sessionId.empty()) sessionId = NewGuid() + "-" + std::to_string(TimeStamp::SecondUTC());
  return sessionId;
}

void ProfileManager::HandleWebResponse() {
  InfoDialog::InfoDialogParameters message;
  message.Title = LocalizationService::LoggedOut;
  message.Description = LocalizationService::MultipleLoginDetected;
  message.OkBtnText = LocalizationService::Ok;
  message.OkBtnClick = [] {
    DialogManager::Instance()->Hide<InfoDialog>();
    // Comes before `LogOut`, while the account being left is still the current one. Without a
    // record or a set id, nothing is kept.
    if (const auto player = CacheService::GetUserDataModel(false); player && player->Id) PartingSaves::Keep(player);
    SocialHandleManager::Instance()->LogOut();
    SocialHandleManager::Instance()->LoginBackToGuestAccount();
  };
  message.HideOnOutsideTap = true;
  DialogManager::Instance()->Show<InfoDialog>(message);
}

}  // namespace ludo
