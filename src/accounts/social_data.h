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

// A friend, a player who followed our invitation, or both. SocialHandleManager keeps one for each account and shares it with the screen.
struct SocialData {
  std::string UserID;
  int Level = 0, Gems = 0, Coins = 0;
  int64_t LastLoginTime = 0;
  // Present when the friends list of that network contains this friend.
  std::optional<SocialUser> FBUser, GGUser, AppleUser;
  std::optional<ludo::LudoUser> LudoUser;

  // The invitation.
  bool IsReferralUser = false;
  bool CanClaimed = false;  // they have reached the level for which there is a reward
  bool IsClaimedReferralGift = false;

  // Our gift to them.
  bool CanSendGiftToFriend = true;
  bool IsSentGift = false;          // in this gift day
  bool IsFriendClaimedGift = true;  // also when there is nothing to collect
  bool IsOpenPopup = false;

  // Their gift to us.
  std::string GiftId;
  bool CanClaimedFriendGift = false, IsClaimedFriendGift = false;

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
