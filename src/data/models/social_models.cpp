/*
 * Lists the fields of the bodies and answers of the social requests, and of the link that carries
 * an invitation. Both answers that list players, and the sync answer that names another player,
 * hold UserSocialModel, which in turn holds the gift sent to that player and the one received.
 */
#include "data/models/social_models.h"

#include "platform/record/describe.h"

namespace ludo {

// "targetUserId" sounds like one id, but carries the whole list.
LUDO_FIELDS(ClaimInvitationRequestDataModel, DataModel) {
  return {
      FIELD(Users, "targetUserId"),
  };
}

LUDO_FIELDS(ClaimedGiftRequestDataModel, DataModel) {
  return {
      FIELD(GiftId, "giftId"),
  };
}

LUDO_FIELDS(SendGiftRequestDataModel, DataModel) {
  return {
      FIELD(SenderId, "sender"),
      FIELD(ReceiverId, "receiver"),
  };
}

LUDO_FIELDS(SocialUserRequestDataModel, DataModel) {
  return {
      FIELD(Provider, "provider"),
      FIELD(SocialIds, "socialIds"),
      FIELD(UserId, "userId"),
  };
}

LUDO_FIELDS(SubmitInvitationRequestDataModel, DataModel) {
  return {
      FIELD(UserId, "userId"),
      FIELD(ReferralCode, "referralCode"),
  };
}

LUDO_FIELDS(SocialUserModel, DataModel) {
  return {
      FIELD(Users, "users"),
  };
}

LUDO_FIELDS(InvitationUserModel, DataModel) {
  return {
      FIELD(ReferralUsers, "invitedUsers"),
  };
}

LUDO_FIELDS(SyncDataModel, DataModel) {
  return {
      FIELD(User, "user"),
  };
}

// IsFirstTime arrives as a number. The computed entry is the result of a method, which is true for
// 1 alone: 0 and 2 both give false.
LUDO_FIELDS(SyncStatusModel, DataModel) {
  return {
      FIELD(IsFirstTime, "isFirstTime"),
      COMPUTED(IsThisFirstTime),
  };
}

// Claimed is a number too, and IsClaimed follows from it. "receiveGift" lacks the "d" of its
// member.
LUDO_FIELDS(UserSocialModel, DataModel) {
  return {
      FIELD(UserId, "userId"),
      FIELD(Name, "name"),
      FIELD(AvatarUrl, "userAvatarUrl"),
      FIELD(Provider, "provider"),
      FIELD(SocialId, "socialId"),
      FIELD(Level, "level"),
      FIELD(Claimed, "claimed"),
      COMPUTED(IsClaimed),
      FIELD(Gems, "gems"),
      FIELD(Coins, "coins"),
      FIELD(LastLoginTime, "lastLoginTime"),
      FIELD(SentGift, "sentGift"),
      FIELD(ReceivedGift, "receiveGift"),
  };
}

LUDO_FIELDS(SentGiftModel, DataModel) {
  return {
      FIELD(GiftId, "giftId"),
      FIELD(Claimed, "claimed"),
      FIELD(LastSentTime, "lastSentTime"),
      COMPUTED(IsClaimed),
  };
}

LUDO_FIELDS(ReceivedGiftModel, DataModel) {
  return {
      FIELD(GiftId, "giftId"),
      FIELD(Claimed, "claimed"),
      COMPUTED(IsClaimed),
  };
}

// Swapping the two strings to match their wording would put the referral code into ReferralId.
LUDO_FIELDS(DeepLinkResolvedModel, DataModel) {
  return {
      FIELD(ReferralId, "referring_user_name"),
      FIELD(ReferralCode, "referring_user_id"),
  };
}

}  // namespace ludo
