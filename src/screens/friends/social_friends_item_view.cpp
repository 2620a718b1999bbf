/*
 * Fills a reusable row of the friends list and passes button presses on to the callbacks in the
 * row's data. UpdateUI stores the data it is given, and RefreshCellView draws from that stored
 * data again, so changes made meanwhile to the shared person show up. Because a row can be handed
 * to another person, an update sets both the visible and the hidden state of its parts.
 */
#include "screens/friends/social_friends_item_view.h"

#include "accounts/dialogs/account_look.h"
#include "accounts/social_handle_manager.h"
#include "data/data_manager.h"
#include "data/records/social_records.h"
#include "services/util/util.h"

namespace ludo {

void SocialFriendsItemView::OnCreate() {
  inviteBtn->onClick.Add({this, &SocialFriendsItemView::OnInviteButtonClicked});
  buttonClaimedGift->onClick.Add({this, &SocialFriendsItemView::OnClaimedGiftButtonClicked});
  buttonClaimedReferral->onClick.Add({this, &SocialFriendsItemView::OnClaimedReferralButtonClicked});
}

void SocialFriendsItemView::RefreshCellView() {
  if (data) UpdateUI(data, data->CurrentSocialFriendTab);
}

void SocialFriendsItemView::UpdateUI(std::shared_ptr<SocialFriendViewData> viewData, ESocialFriendTab tab) {
  // Without data the row keeps its last look, but presses do nothing, because the handlers test
  // data first.
  data = std::move(viewData);
  if (!data) return;
  const SocialData& person = *data->SocialData;
  const bool isReferral = tab == ESocialFriendTab::Referral;
  const bool isRewardDue = person.CanClaimed && !person.IsClaimedReferralGift;
  // Includes the quota, so the highlight goes out when no more gifts can be collected, although
  // the gift button stays.
  const bool isGiftDue = !person.IsClaimedFriendGift && person.CanClaimedFriendGift && DataManager::Instance()->RemainCollectGift > 0;
  ShowPerson(person);
  ShowGiftButton(person);
  claimBg->SetActive(isReferral ? isRewardDue : isGiftDue);
  statusImg->Object().SetActive(isReferral);
  statusImg->SetSprite(person.IsClaimedReferralGift ? claimedIcon : person.CanClaimed ? claimNowIcon : waitIcon);
  inviteBtn->Object().SetActive(!isReferral);
  buttonClaimedReferral->Object().SetActive(isReferral && isRewardDue);
  // Reads the state of both buttons, so it must come after ShowGiftButton and after the referral
  // button is set.
  line->SetActive(buttonClaimedGift->Object().IsActiveSelf() || buttonClaimedReferral->Object().IsActiveSelf());
  // The row is laid out in sibling order: gift, line, reward on the referral tab, and line, gift
  // on the other.
  if (isReferral) {
    buttonClaimedReferral->Object().SetAsLastSibling();
    buttonClaimedGift->Object().SetAsFirstSibling();
  } else {
    line->SetAsFirstSibling();
    buttonClaimedGift->Object().SetAsLastSibling();
  }
}

void SocialFriendsItemView::ShowPerson(const SocialData& person) {
  // Either record may be missing, and an empty one then takes its place. Name and picture fall
  // back separately: a friend with a social name but no social picture gets that name beside the
  // game's avatar.
  const SocialUser social = person.FBUser.value_or(SocialUser());
  const LudoUser player = person.LudoUser.value_or(LudoUser());
  displayName->SetText(Util::ShownName(social.SocialDisplayName.empty() ? player.Name : social.SocialDisplayName));
  level->SetText(std::to_string(person.Level));
  const bool hasSocialPicture = !social.SocialAvatar.empty();
  account_look::ShowAvatar(*avatar, hasSocialPicture ? social.SocialAvatar : player.AvatarUrl, hasSocialPicture);
}

void SocialFriendsItemView::ShowGiftButton(const SocialData& person) {
  const bool isQuotaUsed = DataManager::Instance()->RemainCollectGift <= 0;
  const bool canClaim = !isQuotaUsed && person.CanClaimedFriendGift;
  const auto config = SocialHandleManager::GiftConfig();
  claimGiftImage->SetSprite(canClaim ? iconClaimGift : iconMaxClaimGift);
  buttonClaimedGift->SetInteractable(canClaim);
  objectLimitedClaimed->SetActive(isQuotaUsed && config);
  textLimitClaimed->SetText(isQuotaUsed && config ? std::to_string(config->giftPerDay) : "");
  // A used-up quota greys the button but doesn't hide it. It is hidden when there is no gift or
  // the gift is already claimed.
  buttonClaimedGift->Object().SetActive(!person.GiftId.empty() && !person.IsClaimedFriendGift);
}

void SocialFriendsItemView::OnInviteButtonClicked() {
  if (data) data->OnTouch(*this, data);
}

void SocialFriendsItemView::OnClaimedGiftButtonClicked() {
  if (data) data->OnClaimedGift(*this, data);
}

void SocialFriendsItemView::OnClaimedReferralButtonClicked() {
  if (data) data->OnClaimedReferral(*this, data);
}

}  // namespace ludo
