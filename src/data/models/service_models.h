#pragma once

#include "data/models/content_models.h"
#include "data/models/data_model.h"

namespace ludo {

struct ForcedAdBreakDataModel;
struct ChestVideoRewardDataModel;
struct FriendGiftConfigModel;
enum class RewardType;

// Which outside services are switched on. There is a map for each kind of service, with a switch for each provider.
struct ServiceStatusesDataModel : DataModel {
  LUDO_RECORD(ServiceStatusesDataModel)
  MaybeMap<std::string, bool> ErrorReporting;
  MaybeText ErrorReportingJson;
  MaybeMap<std::string, bool> AnalyticsReporting;
  MaybeText AnalyticsReportingJson;
  MaybeMap<std::string, bool> MMPReporting;
  MaybeText MMPReportingJson;
  MaybeMap<std::string, bool> Notification;
  MaybeText NotificationJson;
  bool IsABTestEnabled = false;
  MaybeMap<std::string, bool> VideoAd;
  MaybeText VideoAdJson;
};

// An A/B test and whether it is enabled.
struct ABTestConfigDataModel : DataModel {
  LUDO_RECORD(ABTestConfigDataModel)
  MaybeText ABTestKey;
  bool ABTestValue = false;
};

// When ads may show, counted in finished matches.
struct AdTimeConfigDataModel : DataModel {
  LUDO_RECORD(AdTimeConfigDataModel)
  int ForcedAdDelay = 0, BannerAdDelay = 0;
  RecordList<ForcedAdBreakDataModel> ForcedAdBreaks;
};

// An event that earns the player some seconds without ads.
struct ForcedAdBreakDataModel : DataModel {
  LUDO_RECORD(ForcedAdBreakDataModel)
  MaybeText BreakType;  // the key that the ads settings have for this event
  int Value = 0, Time = 0;
};

// The bonus for watching a video when a match chest opens.
struct ChestVideoRewardSettingsDataModel : DataModel {
  LUDO_RECORD(ChestVideoRewardSettingsDataModel)
  int AdRewardMatchesRequired = 0;
  RecordList<ChestVideoRewardDataModel> ChestVideoRewards;
};

// One possible bonus for watching a video when a chest opens.
struct ChestVideoRewardDataModel : DataModel {
  LUDO_RECORD(ChestVideoRewardDataModel)
  ludo::RewardType RewardType{};
  int GoldRewardCostPercentage = 0, GemAmount = 0, Weight = 0;
  CollectionItemType CollectionRewardType{};
};

// The levels, cities and other values that are reported as milestones when the player reaches them.
struct MMPEventsDataModel : DataModel {
  LUDO_RECORD(MMPEventsDataModel)
  MaybeList<int> DayXReached;
  MaybeText DayXReachedJson;
  MaybeList<std::string> CityUnlockedListMMP;
  MaybeText CityUnlockedListMMPJson;
  MaybeList<int> LevelReachedListMMP;
  MaybeText LevelReachedListMMPJson;
  MaybeList<int> NonTutorialMatchesPlayedListMMP;
  MaybeText NonTutorialMatchesPlayedListMMPJson;
  MaybeList<double> DayZeroPlayTimeListMMP;
  MaybeText DayZeroPlayTimeListMMPJson;
  MaybeList<double> FirstSessionTimeListMMP;
  MaybeText FirstSessionTimeListMMPJson;
  MaybeList<int> NonTutoralMatchesForChatReactionUsageMMP;
  MaybeText NonTutoralMatchesForChatReactionUsageMMPJson;
};

// Settings of the shop.
struct ShopConfigModel : DataModel {
  LUDO_RECORD(ShopConfigModel)
  float LoadingOverlayTimeout = 0;
};

// Rewards for logging in and for playing with friends.
struct SocialRewardConfigModel : DataModel {
  LUDO_RECORD(SocialRewardConfigModel)
  RecordList<RewardModel> FbLoginRewards;
  std::shared_ptr<FriendGiftConfigModel> FriendGiftConfig;
};

// Settings of the gifts among friends. Times are in seconds.
struct FriendGiftConfigModel : DataModel {
  LUDO_RECORD(FriendGiftConfigModel)
  int GiftPerFriend = 0, GiftPerDay = 0, GiftCollectPerDay = 0;
  int64_t MileStone = 0, Duration = 0;
  RecordList<RewardModel> Rewards;
};

// The reward for inviting a player, given when the invited player has reached this level.
struct ReferralConfigModel : DataModel {
  LUDO_RECORD(ReferralConfigModel)
  int Level = 0;
  RecordList<RewardModel> Rewards;
};

}  // namespace ludo
