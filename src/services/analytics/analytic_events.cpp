/*
 * Turns what happens in the game into named events with text parameters. Spend, reward and ad
 * events are put together here and go through `SendEvent`, which appends a snapshot of the player
 * record and hands the result to `AnalyticsService`. Milestones go to the attribution service as
 * well. `CheckTimerEvents` compares play time and days with the configured marks, and a stored
 * flag for each event name keeps a mark from being reported again.
 */
#include "services/analytics/analytic_events.h"

#include <algorithm>

#include "core/localisation/format_text.h"
#include "data/data_manager.h"
#include "data/enums/items.h"
#include "data/enums/rewards.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "data/records/user_data.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/record/record_json.h"
#include "services/analytics/analytics_service.h"
#include "services/attribution/mmp_service.h"
#include "services/util/util.h"

namespace ludo {
namespace {

using Name = AnalyticEvents::ParametrType;

// The numbers of matches with friends and with bots, as "friends/bots 3,5". A kind that the player has never started is left out.
std::string CustomCounts(const UserData& user, int withFriends, int withBots) {
  std::string kinds, counts;
  const auto add = [&](int started, const char* kind, int count) {
    // The matches started decide whether a kind is listed, not the count shown. With 3 matches
    // started with friends, 2 of them finished, and none with bots, the finished counts read
    // "friends 2".
    if (started <= 0) return;
    if (!kinds.empty()) kinds += "/", counts += ",";
    kinds += kind;
    counts += std::to_string(count);
  };
  add(user.totalMatchesWithFriendsCount, "friends", withFriends);
  add(user.totalMatchesWithBotsCount, "bots", withBots);
  // The space is added even when neither kind is listed, so a player without such matches sends a
  // single space.
  return kinds + " " + counts;
}

// The city's place on the map; 0 without a city.
int IslandIndex(const DataList<RoomData>& rooms, const std::shared_ptr<RoomData>& room) {
  if (!room) return 0;
  const auto found = std::find(rooms.begin(), rooms.end(), room);
  // The search compares pointers, so only the very object held in the list is found. A city that
  // isn't in the list gives -1, which keeps it apart from the first city and from no city, both 0.
  return found == rooms.end() ? -1 : static_cast<int>(found - rooms.begin());
}

// The last unlocked and the selected city, together in one parameter.
std::string Islands(const DataManager& manager) {
  // `SendEvent` has checked `userData` before it calls this. The configuration may still be
  // missing; then the empty list stands in, and a city that is set gets -1.
  static const DataList<RoomData> none;
  const DataList<RoomData>& rooms = manager.configData ? manager.configData->roomsData : none;
  return WriteJson(OrderedMap<std::string, int>{{Name::IslandMax, IslandIndex(rooms, manager.userData->lastUnlockedRoom)},
                                                {Name::IslandSelected, IslandIndex(rooms, GameData::CurrentRoom())}});
}

// The finished name serves both as the event's name and as the key of the stored flag, so each
// threshold is remembered separately. Changing a format or how numbers are written would make
// marks already reported count as new. The flag is set before sending, so an error while sending
// doesn't lead to a repeat a second later.
void SendOnce(std::string_view format, double threshold) {
  const std::string name = FormatText(format, {NumberText(threshold)});
  if (PreferenceManager::GetIsEventSent(name)) return;
  PreferenceManager::SetEventSent(name);
  AnalyticEvents::SendMilestone(name);
}

}  // namespace

// Works without a player record too: the event then goes out with the caller's parameters alone.
// `parameters` is taken by value because the player's values are appended to it.
void AnalyticEvents::SendEvent(std::string_view eventName, AnalyticsParameters parameters) {
  const DataManager* manager = DataManager::InstanceIfAny();
  if (manager && manager->userData) {
    const UserData& user = *manager->userData;
    const AnalyticsParameters player = {
        {Name::MatchesTotal, user.totalMatchesCount},
        {Name::CustomMatchesTotal, CustomCounts(user, user.totalMatchesWithFriendsCount, user.totalMatchesWithBotsCount)},
        {Name::IslandMax, Islands(*manager)},
        {Name::GoldAccumulated, user.GoldAccumulated},
        {Name::GoldBalance, user.coins},
        {Name::GemsAccumulated, user.GemsAccumulated},
        {Name::GemBalance, user.gems},
        {Name::XPBalance, user.exp},
        {Name::PlayerLevel, user.level},
        {Name::FinishedMatchesCount, user.finishedMatchesCount},
        {Name::CustomFinishedMatchesCount, CustomCounts(user, user.finishedMatchesWithFriendsCount, user.finishedMatchesWithBotsCount)}};
    // Nothing is replaced here: if the caller passes a name that the player's values also use, the
    // list holds both, the caller's first.
    parameters.insert(parameters.end(), player.begin(), player.end());
  }
  AnalyticsService::SendEvent(eventName, parameters);
}

void AnalyticEvents::SendMMPEvent(std::string_view name, const OrderedMap<std::string, Scalar>& args) { MMPService::SendEvent(args, name); }

void AnalyticEvents::SendMilestone(std::string_view name) {
  SendMMPEvent(name);
  SendEvent(name);
}

void AnalyticEvents::SendSpendEvent(std::string_view type, std::string_view name, int delta, int count, std::string_view source,
                                    std::string_view matchId, std::string_view connectionType) {
  SendEvent(Spend, {{Name::Class, type},
                    {Name::Type, name},
                    {Name::Delta, delta},
                    {Name::Count, count},
                    {Name::Source, source},
                    {Name::MatchId, matchId},
                    {Name::ConnectionType, connectionType}});
}

void AnalyticEvents::SendRewardEvent(const RewardData& rewardData, std::string_view name, std::string_view source, std::string_view matchId,
                                     std::string_view connectionType) {
  const DataManager* manager = DataManager::InstanceIfAny();
  // Unlike other events, a reward isn't reported without a player record, because the count of
  // what the player now owns comes from it.
  if (!manager || !manager->userData) return;
  std::string kind = EnumName(rewardData.rewardType), type(name);
  int count = manager->userData->GetUserRewards(rewardData.rewardType);
  // For a collection item the class and type come from the item itself instead of the reward type
  // and `name`, and the count is that of this one item. If the player's record doesn't hold the
  // item, the count read above stays.
  if (const auto& item = rewardData.collectionItem; item && rewardData.rewardType == RewardType::Collection) {
    kind = EnumName(item->type);
    type = item->itemName;
    if (const auto owned = manager->userData->GetUserCollectionItem(*item)) count = owned->Count();
  }
  SendEvent(Reward, {{Name::MatchId, matchId},
                     {Name::ConnectionType, connectionType},
                     {Name::Class, kind},
                     {Name::Type, type},
                     {Name::Delta, rewardData.rewardValue},
                     {Name::Count, count},
                     {Name::Source, source}});
}

void AnalyticEvents::SendImpressionEvent(std::string_view source, std::string_view currency, double revenue,
                                         std::string_view adUnitIdentifier, std::string_view networkName, std::string_view adPlacement,
                                         std::string_view adFormat) {
  // `source` goes out as the ad platform, while the parameter called ad source carries
  // `networkName`.
  SendEvent(AdImpression, {{Name::AdPlatform, source},
                           {Name::AdSource, networkName},
                           {Name::AdUnitName, adUnitIdentifier},
                           {Name::AdFormat, adFormat},
                           {Name::Value, revenue},
                           {Name::AdPlacement, adPlacement},
                           {Name::Currency, currency}});
}

void AnalyticEvents::CheckTimerEvents(double time) {
  const DataManager* manager = DataManager::InstanceIfAny();
  if (!manager || !manager->configData || !manager->configData->MMPEventsData) return;
  const MMPEventsData& milestones = *manager->configData->MMPEventsData;
  // The marks are in minutes. At 600 seconds this is 10: a first-session mark of 10 is sent at
  // once, a day-zero mark of 10 only when the time has gone past it.
  const double minutes = time / 60;
  if (manager->isFirstSession)
    for (double mark : milestones.FirstSessionTimeListMMP)
      if (minutes >= mark) SendOnce(FirstSessionDuration, mark);
  if (!Util::CheckIsDayZeroPassed())
    for (double mark : milestones.DayZeroPlayTimeListMMP)
      if (minutes > mark) SendOnce(DayZeroPlaytime, mark);
  for (int days : milestones.DayXReached)
    if (Util::CheckIsXDayPassed(days)) SendOnce(DayXReached, days);
}

}  // namespace ludo
