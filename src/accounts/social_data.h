#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "platform/base/callback.h"
#include "platform/base/enum_names.h"

namespace ludo {

class SocialFriendsItemView;

enum class ESocialType { None, FACEBOOK_SIGNIN, GOOGLE_SIGNIN, APPLE_SIGNIN };
LUDO_ENUM_NAMES(ESocialType, None, FACEBOOK_SIGNIN, GOOGLE_SIGNIN, APPLE_SIGNIN)

enum class ELoginResult : uint8_t { Success, Error, Cancelled, Unknown };

// The profile of a person on a social network.
struct SocialUser {
  ESocialType TypeSocial = ESocialType::None;
  std::string SocialId, SocialAvatar, SocialDisplayName;

  std::string ToString() const;
};

// A friend's name and picture in the game.
struct LudoUser {
  std::string Name, AvatarUrl;

  std::string ToString() const;
};

// A friend, a player who followed the user's invitation, or both. SocialHandleManager keeps one record for each account and shares it with
// the friends screen.
struct SocialData {
  std::string UserID;
  int Level = 0, Gems = 0, Coins = 0;
  int64_t LastLoginTime = 0;
  // Present when the friends list of that network contains this friend.
  std::optional<SocialUser> FBUser, GGUser, AppleUser;
  std::optional<ludo::LudoUser> LudoUser;

  // Whether the player has invited this friend, and the reward for that.
  bool IsReferralUser = false;
  bool CanClaimed = false;  // the invited player has reached the level for which there is a reward
  bool IsClaimedReferralGift = false;

  // The gift that the player can send to this friend.
  bool CanSendGiftToFriend = true;
  bool IsSentGift = false;          // the player has sent a gift since the gift day began
  bool IsFriendClaimedGift = true;  // also true when there is no gift to collect
  bool IsOpenPopup = false;

  // The gift that this friend has sent to the player.
  std::string GiftId;
  bool CanClaimedFriendGift = false, IsClaimedFriendGift = false;

  // Whether a request for this friend waits for the backend's answer: to send a gift, to collect one, or to claim the invitation's reward.
  bool IsSending = false, IsCollecting = false, IsClaiming = false;

  std::string ToString() const;
};

enum class ESocialFriendTab { Facebook, Referral };

// A row of the friends screen: whom it shows, on which tab, and what its buttons do.
struct SocialFriendViewData {
  using Action = Callback<void(SocialFriendsItemView& item, std::shared_ptr<SocialFriendViewData> data)>;

  std::shared_ptr<ludo::SocialData> SocialData;
  Action OnTouch, OnClaimedGift, OnClaimedReferral;
  ESocialFriendTab CurrentSocialFriendTab = ESocialFriendTab::Facebook;
};

}  // namespace ludo
