#pragma once

#include "data/models/data_model.h"

namespace ludo {

struct UserSocialModel;
struct SentGiftModel;
struct ReceivedGiftModel;

// Body of "users/invitation_claimed".
struct ClaimInvitationRequestDataModel : DataModel {
  LUDO_RECORD(ClaimInvitationRequestDataModel)
  MaybeList<std::string> Users;
};

// Body of "users/claimed_gift".
struct ClaimedGiftRequestDataModel : DataModel {
  LUDO_RECORD(ClaimedGiftRequestDataModel)
  MaybeText GiftId;
};

// Body of "users/send_gift".
struct SendGiftRequestDataModel : DataModel {
  LUDO_RECORD(SendGiftRequestDataModel)
  MaybeText SenderId, ReceiverId;
};

// Body of "account/get_users_by_social".
struct SocialUserRequestDataModel : DataModel {
  LUDO_RECORD(SocialUserRequestDataModel)
  MaybeText Provider;
  MaybeList<std::string> SocialIds;
  MaybeText UserId;
};

// Body of "users/submit_invitation".
struct SubmitInvitationRequestDataModel : DataModel {
  LUDO_RECORD(SubmitInvitationRequestDataModel)
  MaybeText UserId, ReferralCode;
};

// Answer of "account/get_users_by_social".
struct SocialUserModel : DataModel {
  LUDO_RECORD(SocialUserModel)
  RecordList<UserSocialModel> Users;
};

// Answer of "users/get_invited_users".
struct InvitationUserModel : DataModel {
  LUDO_RECORD(InvitationUserModel)
  RecordList<UserSocialModel> ReferralUsers;
};

// Answer of "account/sync" when the social account belongs to another player.
struct SyncDataModel : DataModel {
  LUDO_RECORD(SyncDataModel)
  std::shared_ptr<UserSocialModel> User;
};

// Answer of "account/sync" when the social account is bound.
struct SyncStatusModel : DataModel {
  LUDO_RECORD(SyncStatusModel)
  int IsFirstTime = 0;

  bool IsThisFirstTime() const { return IsFirstTime == 1; }
};

// A friend or an invited player.
struct UserSocialModel : DataModel {
  LUDO_RECORD(UserSocialModel)
  MaybeText UserId, Name, AvatarUrl, Provider, SocialId;
  int Level = 0, Claimed = 0, Gems = 0, Coins = 0;
  int64_t LastLoginTime = 0;
  std::shared_ptr<SentGiftModel> SentGift;
  std::shared_ptr<ReceivedGiftModel> ReceivedGift;

  bool IsClaimed() const { return Claimed == 1; }
};

// The gift that the player sent to a friend.
struct SentGiftModel : DataModel {
  LUDO_RECORD(SentGiftModel)
  MaybeText GiftId;
  int Claimed = 0;
  int64_t LastSentTime = 0;

  bool IsClaimed() const { return Claimed == 1; }
};

// The gift that the player received from a friend.
struct ReceivedGiftModel : DataModel {
  LUDO_RECORD(ReceivedGiftModel)
  MaybeText GiftId;
  int64_t Claimed = 0;

  bool IsClaimed() const { return Claimed == 1; }
};

// What an invitation link carries. The names in JSON are crossed: "name" is the user's id and "id" the referral code.
struct DeepLinkResolvedModel : DataModel {
  LUDO_RECORD(DeepLinkResolvedModel)
  MaybeText ReferralId, ReferralCode;
};

}  // namespace ludo
