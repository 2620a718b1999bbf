#pragma once

#include "data/records/tutorial_data.h"
#include "engine/events/gameplay_events.h"
#include "engine/providers.h"
#include "services/analytics/analytics_parameter_data.h"

namespace ludo::seat_reports {

// What seats, their controllers and the match logic tell the rest of the game.

void Raise(const AGameplayEvent& gameplayEvent);
void TellTutorial(ETutorialStepCondition condition);
void PlaySound(std::string_view id);

// The game's time in seconds, for the time stamps of gameplay events.
float PlayTime();
// The dice values that the seat with the turn has rolled and not yet played.
std::vector<uint8_t> UnusedDiceValues(IRoomState& roomState);

// Sends an analytics event. Adds parameters that say to which match it belongs.
void SendEvent(std::string_view name, IGameInfoProvider& gameInfo, const AnalyticsParameters& parameters);
// Sends the analytics event for a seat that is about to roll.
void SendPlayerTurnStartEvent(IGameInfoProvider& gameInfo, int turnNumber, ERollType rollType, bool automated);

}  // namespace ludo::seat_reports
