/*
 * Fills a profile card either from the user profile on the device or from a social model, with the
 * same helpers for picture, name and progress. Both ways begin by taking away the mark of the
 * chosen card.
 */
#include "accounts/dialogs/conflict_profile_ui_item.h"

#include "accounts/dialogs/account_look.h"
#include "core/localisation/format_text.h"
#include "core/localisation/localization_service.h"
#include "core/util/time_stamp.h"
#include "data/data_manager.h"
#include "data/models/social_models.h"
#include "data/records/user_profile.h"
#include "services/util/util.h"

namespace ludo {

void ConflictProfileUIItem::InitData() {
  Unpicked();
  const UserProfile& user = DataManager::Instance()->Profile();
  account_look::ShowAvatar(*avatarImage, user.userAvatarUrl, user.isAvatarEmbedded);
  playerName->SetText(Util::ShownName(user.playerName));
  ShowProgress(user.level, user.coins, user.gems);
  status->SetText(LocalizationService::Playing);
}

// With null, only the mark goes, and the card keeps the picture and texts it had. A missing
// picture address or name is treated as an empty one.
void ConflictProfileUIItem::InitData(const UserSocialModel* model) {
  Unpicked();
  if (!model) return;
  account_look::ShowAvatar(*avatarImage, model->AvatarUrl.value_or(""), true);
  playerName->SetText(Util::ShownName(model->Name.value_or("")));
  ShowProgress(model->Level, model->Coins, model->Gems);
  std::string since = TimeStamp::GetTimeString(TimeStamp::CompareTimeInSecondsUTC(model->LastLoginTime), false, false);
  if (since.ends_with(' ')) since.pop_back();  // GetTimeString leaves a blank for the seconds after the minutes
  status->SetText(FormatText(LocalizationService::PlayedAgo, {since}));
}

void ConflictProfileUIItem::ShowProgress(int level, int coins, int gems) {
  currentLevel->SetText(std::to_string(level));
  coinAmount->SetText(std::to_string(coins));
  gemAmount->SetText(std::to_string(gems));
}

// Background, mask and icon change together here. Only this card is touched, so whoever picks one
// card has to unpick the other.
void ConflictProfileUIItem::ShowPicked(bool isPicked) {
  bgUI->SetSprite(isPicked ? pickedProfileBg : defaultProfileBg);
  mask->SetActive(isPicked);
  pickedIcon->SetActive(isPicked);
}

}  // namespace ludo
