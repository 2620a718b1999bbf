/*
 * Copies the settings for outside services, A/B tests, ads and milestones from their models into
 * records. Nothing here looks up other records, so the order in which these are filled doesn't
 * matter. The three field lists are empty, so code that goes by them sees none of the members that
 * these classes add.
 */
#include "data/records/service_records.h"

#include "data/models/service_models.h"
#include "data/records/building.h"
#include "platform/record/describe.h"

namespace ludo {

LUDO_FIELDS(ServiceStatusesData, Data) { return {}; }

LUDO_FIELDS(ABTestConfigData, Data) { return {}; }

LUDO_FIELDS(MMPEventsData, Data) { return {}; }

ServiceStatusesData::ServiceStatusesData(const ServiceStatusesDataModel& model)
    : ErrorReporting(model.ErrorReporting.Get()),
      AnalyticsReporting(model.AnalyticsReporting.Get()),
      MMPReporting(model.MMPReporting.Get()),
      Notification(model.Notification.Get()),
      VideoAd(model.VideoAd.Get()),
      IsABTestEnabled(model.IsABTestEnabled) {}

void ABTestConfigData::Init(const ABTestConfigDataModel& model) {
  ABTestKey = Text(model.ABTestKey);
  ABTestValue = model.ABTestValue;
}

void ForcedAdBreakData::Init(const ForcedAdBreakDataModel& model) {
  id = Text(model.Id);
  breakType = Text(model.BreakType);
  value = model.Value;
  time = model.Time;
}

void AdTimeConfigData::Init(const AdTimeConfigDataModel& model) {
  id = Text(model.Id);
  forcedAdDelay = model.ForcedAdDelay;
  bannerAdDelay = model.BannerAdDelay;
  // The breaks are held by value, so they belong to this record alone.
  forcedAdBreaks = MakeValues<ForcedAdBreakData>(model.ForcedAdBreaks);
}

// Each list is replaced as a whole, so a second Init leaves nothing of the first.
void MMPEventsData::Init(const MMPEventsDataModel& model) {
  LevelReachedListMMP = model.LevelReachedListMMP.Get();
  CityUnlockedListMMP = model.CityUnlockedListMMP.Get();
  NonTutorialMatchesPlayedListMMP = model.NonTutorialMatchesPlayedListMMP.Get();
  DayZeroPlayTimeListMMP = model.DayZeroPlayTimeListMMP.Get();
  NonTutoralMatchesForChatReactionUsageMMP = model.NonTutoralMatchesForChatReactionUsageMMP.Get();
  FirstSessionTimeListMMP = model.FirstSessionTimeListMMP.Get();
  DayXReached = model.DayXReached.Get();
}

}  // namespace ludo
