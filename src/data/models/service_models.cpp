/*
 * Lists the fields of the settings for outside services, ads, milestones, the shop and social
 * rewards. Most of these records stand alone; the ad, video and social settings hold further
 * records, whose fields have lists of their own below. Each map or list of plain values has a text
 * member beside it whose name ends in "Json". The JSON names follow more than one style, so a name
 * can't be worked out from its member.
 */
#include "data/models/service_models.h"

#include "data/enums/items.h"
#include "data/enums/rewards.h"
#include "platform/record/describe.h"

namespace ludo {

// Keys names the provider switches that belong to each map: for example, the switch for AppLovin
// is the entry "applovin_enabled" of VideoAd. A further provider needs its key added here.
LUDO_FIELDS(ServiceStatusesDataModel, DataModel) {
  return {
      FIELD(ErrorReporting, "error_reporting").Keys({"bugsnag_enabled", "crashlytics_enabled"}),
      FIELD(ErrorReportingJson),
      FIELD(AnalyticsReporting, "analytics").Keys({"firebase_analytics_enabled"}),
      FIELD(AnalyticsReportingJson),
      FIELD(MMPReporting, "MMP").Keys({"singular_enabled"}),
      FIELD(MMPReportingJson),
      FIELD(Notification, "notification").Keys({"firebase_cloud_messages_enabled"}),
      FIELD(NotificationJson),
      FIELD(IsABTestEnabled, "ab_test_enabled"),
      FIELD(VideoAd, "video_ad").Keys({"applovin_enabled"}),
      FIELD(VideoAdJson),
  };
}

// The key of the test identifies the record, so two tests can't share one. The "t" of
// "abtestValue" is small, unlike that of "abTestKey".
LUDO_FIELDS(ABTestConfigDataModel, DataModel) {
  return {
      FIELD(ABTestKey, "abTestKey").PrimaryKey(),
      FIELD(ABTestValue, "abtestValue"),
  };
}

// "forcedAdBreak" is singular in JSON although it holds a list.
LUDO_FIELDS(AdTimeConfigDataModel, DataModel) {
  return {
      FIELD(ForcedAdDelay, "forcedAdDelay"),
      FIELD(BannerAdDelay, "bannerAdDelay"),
      FIELD(ForcedAdBreaks, "forcedAdBreak"),
  };
}

LUDO_FIELDS(ForcedAdBreakDataModel, DataModel) {
  return {
      FIELD(BreakType, "breakType"),
      FIELD(Value, "value"),
      FIELD(Time, "time"),
  };
}

LUDO_FIELDS(ChestVideoRewardSettingsDataModel, DataModel) {
  return {
      FIELD(AdRewardMatchesRequired, "adRewardMatchesRequired"),
      FIELD(ChestVideoRewards, "chestVideoRewards"),
  };
}

// RewardType has its enum type here, while GameBoardRewardDataModel keeps it as an int.
LUDO_FIELDS(ChestVideoRewardDataModel, DataModel) {
  return {
      FIELD(RewardType, "rewardType"), FIELD(GoldRewardCostPercentage, "goldRewardCostPercentage"), FIELD(GemAmount, "gemAmount"),
      FIELD(Weight, "weight"),         FIELD(CollectionRewardType, "collectionRewardType"),
  };
}

// The spelling "NonTutoral" is part of the JSON name as well, so correcting it in the string would
// miss existing data.
LUDO_FIELDS(MMPEventsDataModel, DataModel) {
  return {
      FIELD(DayXReached, "dayXReached"),
      FIELD(DayXReachedJson),
      FIELD(CityUnlockedListMMP, "cityUnlockedListMMP"),
      FIELD(CityUnlockedListMMPJson),
      FIELD(LevelReachedListMMP, "levelReachedListMMP"),
      FIELD(LevelReachedListMMPJson),
      FIELD(NonTutorialMatchesPlayedListMMP, "nonTutorialMatchesPlayedListMMP"),
      FIELD(NonTutorialMatchesPlayedListMMPJson),
      FIELD(DayZeroPlayTimeListMMP, "dayZeroPlayTimeListMMP"),
      FIELD(DayZeroPlayTimeListMMPJson),
      FIELD(FirstSessionTimeListMMP, "firstSessionTimeListMMP"),
      FIELD(FirstSessionTimeListMMPJson),
      FIELD(NonTutoralMatchesForChatReactionUsageMMP, "nonTutoralMatchesForChatReactionUsageMMP"),
      FIELD(NonTutoralMatchesForChatReactionUsageMMPJson),
  };
}

LUDO_FIELDS(ShopConfigModel, DataModel) {
  return {
      FIELD(LoadingOverlayTimeout, "loadingOverlayTimeout"),
  };
}

LUDO_FIELDS(SocialRewardConfigModel, DataModel) {
  return {
      FIELD(FbLoginRewards, "fbLoginRewards"),
      FIELD(FriendGiftConfig, "friendGifts"),
  };
}

// Duration is called "durationTime" in JSON, and MileStone is "milestone" without a capital.
LUDO_FIELDS(FriendGiftConfigModel, DataModel) {
  return {
      FIELD(GiftPerFriend, "giftPerFriend"), FIELD(GiftPerDay, "giftPerDay"), FIELD(GiftCollectPerDay, "giftCollectPerDay"),
      FIELD(MileStone, "milestone"),         FIELD(Duration, "durationTime"), FIELD(Rewards, "rewards"),
  };
}

LUDO_FIELDS(ReferralConfigModel, DataModel) {
  return {
      FIELD(Level, "level"),
      FIELD(Rewards, "rewards"),
  };
}

}  // namespace ludo
