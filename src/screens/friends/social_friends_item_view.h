#pragma once

#include "accounts/social_data.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"
#include "platform/ui/recycling_list.h"

namespace ludo {

// A row of the friends screen: a friend with the gifts to send and to collect, or an invited player with the reward for the invitation. Its
// buttons call the callbacks in its data.
class SocialFriendsItemView : public ListCell {
 public:
  static constexpr float Height = 172;
  static constexpr const char* TemplateName = "FriendItem";

  static SocialFriendsItemView& Build(SceneObject& parent);

  const std::shared_ptr<SocialFriendViewData>& Data() const { return data; }
  // The position in the world for the popup with which the player sends a gift.
  Vec2 SendPopupPosition() const { return rootButtonSend->Position(); }
  // The position of the button with which the player takes a gift or a reward.
  Vec2 ClaimPosition() const {
    return (buttonClaimedReferral->Object().IsActiveSelf() ? buttonClaimedReferral : buttonClaimedGift)->Object().Position();
  }

  void OnCreate() override;
  void UpdateUI(std::shared_ptr<SocialFriendViewData> viewData, ESocialFriendTab tab);
  void RefreshCellView() override;

 private:
  void BuildButtons(SceneObject& card);
  void ShowPerson(const SocialData& person);
  void ShowGiftButton(const SocialData& person);
  void OnInviteButtonClicked();
  void OnClaimedGiftButtonClicked();
  void OnClaimedReferralButtonClicked();

  Ref<Image> avatar, statusImg, claimGiftImage;
  Ref<Label> displayName, level, textLimitClaimed;
  Ref<SceneObject> claimBg, line, rootButtonSend, objectLimitedClaimed;
  Ref<Button> inviteBtn;  // opens the popup for sending a gift
  Ref<Button> buttonClaimedGift, buttonClaimedReferral;
  SpritePtr claimedIcon, claimNowIcon, waitIcon, iconClaimGift, iconMaxClaimGift;

  std::shared_ptr<SocialFriendViewData> data;
};

}  // namespace ludo
