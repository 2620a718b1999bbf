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

// For the time stamp of gameplay events.
float PlayTime();
// The dice that the turn holder has rolled and not yet played.
std::vector<uint8_t> UnusedDiceValues(IRoomState& roomState);

// Sends an analytics event that begins by saying which match it is about.
void SendEvent(std::string_view name, IGameInfoProvider& gameInfo, const AnalyticsParameters& parameters);
// A seat is about to roll.
void SendPlayerTurnStartEvent(IGameInfoProvider& gameInfo, int turnNumber, ERollType rollType, bool automated);

}  // namespace ludo::seat_reports
