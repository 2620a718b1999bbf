#pragma once

#include "platform/base/ordered_map.h"
#include "services/analytics/analytic_event_names.h"
#include "services/analytics/analytics_parameter_data.h"

namespace ludo {

struct RewardData;

// Through this class the game reports what happens in it. The names of events and parameters come from AnalyticEventNames:
//   AnalyticEvents::SendEvent(AnalyticEvents::TutorialSkip, {{AnalyticEvents::ParametrType::Answer, answer}});
// It adds the parameters that describe the player, and passes the event to AnalyticsService.
class AnalyticEvents : public AnalyticEventNames {
 public:
  // Sends an event with the caller's parameters, followed by those that describe the player.
  static void SendEvent(std::string_view eventName, AnalyticsParameters parameters = {});
  // Reports spent currency; `count` is what the player has left.
  static void SendSpendEvent(std::string_view type, std::string_view name, int delta, int count, std::string_view source,
                             std::string_view matchId, std::string_view connectionType);
  // Reports a reward. Must be called after the reward has been added to the player's balance.
  static void SendRewardEvent(const RewardData& rewardData, std::string_view name, std::string_view source, std::string_view matchId,
                              std::string_view connectionType);
  // Reports a paid ad that the player has seen.
  static void SendImpressionEvent(std::string_view source, std::string_view currency, double revenue, std::string_view adUnitIdentifier,
                                  std::string_view networkName, std::string_view adPlacement, std::string_view adFormat);
  // Sends an event to the attribution service, which counts some events too.
  static void SendMMPEvent(std::string_view name, const OrderedMap<std::string, Scalar>& args = {});
  // Reports a milestone to both services: first the attribution event, then the analytics event, without parameters.
  static void SendMilestone(std::string_view name);
  // Reports the milestones of play time and days that have been reached, each once in the life of an installation. Called once a second
  // with the seconds played in all.
  static void CheckTimerEvents(double time);
};

}  // namespace ludo
