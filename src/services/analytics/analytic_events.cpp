#include "services/analytics/analytic_events.h"

namespace ludo {

void AnalyticEvents::SendEvent(std::string_view, AnalyticsParameters) {}
void AnalyticEvents::SendMMPEvent(std::string_view, const OrderedMap<std::string, Scalar>&) {}

void AnalyticEvents::SendMilestone(std::string_view name) {
  SendMMPEvent(name);
  SendEvent(name);
}

void AnalyticEvents::SendSpendEvent(std::string_view type, std::string_view name, int delta, int count, std::string_view source,
                                    std::string_view matchId, std::string_view connectionType) {
  SendEvent(Spend, {{ParametrType::Class, type},
                    {ParametrType::Type, name},
                    {ParametrType::Delta, delta},
                    {ParametrType::Count, count},
                    {ParametrType::Source, source},
                    {ParametrType::MatchId, matchId},
                    {ParametrType::ConnectionType, connectionType}});
}

void AnalyticEvents::SendImpressionEvent(std::string_view source, std::string_view currency, double revenue,
                                         std::string_view adUnitIdentifier, std::string_view networkName, std::string_view adPlacement,
                                         std::string_view adFormat) {
  SendEvent(AdImpression, {{ParametrType::AdPlatform, source},
                           {ParametrType::AdSource, networkName},
                           {ParametrType::AdUnitName, adUnitIdentifier},
                           {ParametrType::AdFormat, adFormat},
                           {ParametrType::Value, revenue},
                           {ParametrType::AdPlacement, adPlacement},
                           {ParametrType::Currency, currency}});
}

void AnalyticEvents::SendRewardEvent(const RewardData&, std::string_view, std::string_view, std::string_view, std::string_view) {}
void AnalyticEvents::CheckTimerEvents(double) {}

}  // namespace ludo
