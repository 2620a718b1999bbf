/*
 * Passes on what happens at the seats to gameplay events, the tutorial, sound and analytics. The
 * first three reports are silently dropped when their manager doesn't exist, so callers needn't
 * check for it. The event for the start of a turn goes through `SendEvent`, which puts the
 * parameters of the match before those of the caller.
 */
#include "match/seats/seat_reports.h"

#include "core/managers/gameplay_events_manager.h"
#include "data/data_manager.h"
#include "data/enums/match.h"
#include "data/records/user_data.h"
#include "platform/loop/time.h"
#include "services/analytics/analytic_events.h"
#include "services/sound/sound_manager.h"
#include "tutorial/tutorial_manager.h"

namespace ludo::seat_reports {

void Raise(const AGameplayEvent& gameplayEvent) {
  if (auto* events = GameplayEventsManager::Instance()) events->TriggerEvent(gameplayEvent);
}

void TellTutorial(ETutorialStepCondition condition) {
  if (auto* tutorial = TutorialManager::Instance()) tutorial->TriggerEvent(condition);
}

void PlaySound(std::string_view id) {
  if (auto* sounds = SoundManager::Instance()) sounds->Play(id, false);
}

float PlayTime() { return static_cast<float>(Time::Now()); }

// The list is empty when no seat has the turn. Equal dice keep an entry each, so two unplayed
// fives give {5, 5}.
std::vector<uint8_t> UnusedDiceValues(IRoomState& roomState) {
  std::vector<uint8_t> values;
  if (auto turnHolder = roomState.GetTurnHolder())
    for (const auto& dice : turnHolder->UnusedDices) values.push_back(dice->Value);
  return values;
}

void SendEvent(std::string_view name, IGameInfoProvider& gameInfo, const AnalyticsParameters& parameters) {
  using P = AnalyticEvents::ParametrType;
  auto* data = DataManager::Instance();
  // Without user data the match id is sent as an empty string, not left out.
  AnalyticsParameters all{{P::MatchId, data && data->userData ? data->userData->lastUncompleteRoomId : std::string()},
                          {P::ConnectionType, gameInfo.GetRoomConnectionType()}};
  all.insert(all.end(), parameters.begin(), parameters.end());
  AnalyticEvents::SendEvent(name, std::move(all));
}

void SendPlayerTurnStartEvent(IGameInfoProvider& gameInfo, int turnNumber, ERollType rollType, bool automated) {
  using P = AnalyticEvents::ParametrType;
  SendEvent(AnalyticEvents::PlayerTurnStart, gameInfo,
            {{P::TurnNumber, turnNumber}, {P::TurnType, EnumName(rollType)}, {P::Automated, automated}});
}

}  // namespace ludo::seat_reports
