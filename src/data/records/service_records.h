#pragma once

#include "data/records/data.h"
#include "platform/base/ordered_map.h"

namespace ludo {

struct ABTestConfigDataModel;
struct AdTimeConfigDataModel;
struct ForcedAdBreakDataModel;
struct MMPEventsDataModel;
struct ServiceStatusesDataModel;

// Which outside services are switched on. There is a map for each kind of service, with a switch for each provider.
struct ServiceStatusesData : Data {
  LUDO_RECORD(ServiceStatusesData)
  using Switches = OrderedMap<std::string, bool>;
  Switches ErrorReporting, AnalyticsReporting, MMPReporting, Notification, VideoAd;
  bool IsABTestEnabled = false;

  ServiceStatusesData() = default;
  explicit ServiceStatusesData(const ServiceStatusesDataModel& model);
};

// The backend's switch for one A/B test.
struct ABTestConfigData : Data {
  LUDO_RECORD(ABTestConfigData)
  std::string ABTestKey;
  bool ABTestValue = false;

  void Init(const ABTestConfigDataModel& model);
};

// An event that gives the player some seconds without ads.
struct ForcedAdBreakData {
  std::string id;
  std::string breakType;  // the key that the ads settings have for this event
  int value = 0;          // the least value to which the rule applies, such as the price of a purchase
  int time = 0;

  void Init(const ForcedAdBreakDataModel& model);
};

// When ads may show, counted in finished matches.
struct AdTimeConfigData {
  std::string id;
  int forcedAdDelay = 0, bannerAdDelay = 0;
  std::vector<ForcedAdBreakData> forcedAdBreaks;

  void Init(const AdTimeConfigDataModel& model);
};

// The levels, cities and other values that are reported as milestones when the player reaches them.
struct MMPEventsData : Data {
  LUDO_RECORD(MMPEventsData)
  std::vector<int> LevelReachedListMMP;
  std::vector<std::string> CityUnlockedListMMP;  // the names of the cities as the player sees them
  std::vector<int> NonTutorialMatchesPlayedListMMP;
  std::vector<double> DayZeroPlayTimeListMMP;  // in minutes
  std::vector<int> NonTutoralMatchesForChatReactionUsageMMP;
  std::vector<double> FirstSessionTimeListMMP;  // in minutes
  std::vector<int> DayXReached;

  void Init(const MMPEventsDataModel& model);
};

}  // namespace ludo
