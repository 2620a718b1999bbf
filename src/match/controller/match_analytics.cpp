/*
 * Turns the steps of a match into analytics events: each Send method gathers parameters from the
 * controller, the game data and the state kept here, then hands them to AnalyticEvents.
 * JoiningBegan or RejoiningBegan comes first and sets the flag that tells a return from a first
 * entry. EnteredRoom stores the room's name and type, which MatchParameters puts into later
 * events. Three stopwatches measure joining, rejoining and the countdown; they are stopped but
 * kept, so an event sent after the stop can still report the time.
 */
#include <algorithm>
#include <filesystem>

#include "core/localisation/format_text.h"
#include "data/data_manager.h"
#include "data/enums/chat.h"
#include "data/enums/match.h"
#include "data/enums/race.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "data/records/match_rewards.h"
#include "data/records/match_start.h"
#include "data/records/user_data.h"
#include "engine/room/ludo_network_game_manager.h"
#include "match/controller/ludo_game_controller.h"
#include "match/controller/match_analytics.h"
#include "match/seats/ludo_player.h"
#include "net/rooms/network_game_service.h"
#include "race/leader_board_manager.h"
#include "services/analytics/analytic_events.h"

// What the analytics service hears of a match. Don't change the order of an event's parameters.

namespace ludo {

using Events = AnalyticEvents;
using Type = AnalyticEvents::ParametrType;
using Value = AnalyticEvents::ParametersValue;

namespace {

std::string GameModeName() { return GameData::Match().GameModeName(); }
int PlayersCount() { return GameData::Match().playersCount; }
// The reward data is used without a null check, so it must be set before an event with a prize
// multiplier is sent.
int PrizeMultiplier() { return GameData::RewardData()->rewardMultiplier; }

// `first` is taken by value, so the caller's own list stays as it was. The result holds all of
// `first`, then all of `second`, which keeps the order of the parameters fixed.
AnalyticsParameters Joined(AnalyticsParameters first, const AnalyticsParameters& second) {
  first.insert(first.end(), second.begin(), second.end());
  return first;
}

// The race that runs now; null when it has no name, because the events identify a race by its name.
std::shared_ptr<LeaderBoardConfig> LiveRace() {
  auto race = LeaderBoardManager::Instance()->CurrentLeaderBoard;
  // The tests run from left to right, and each pointer is checked before the next one is read
  // through it.
  const bool isLive =
      DataManager::Instance()->HasActiveLeaderBoard() && race && race->LeaderBoardConfig && !race->LeaderBoardConfig->displayName.empty();
  return isLive ? race->LeaderBoardConfig : nullptr;
}

// Puts the personality in brackets after Value::AI. An empty personality becomes Value::None, so
// the brackets are there in both cases.
std::string BotName(std::optional<EBotPersonalityType> personality) {
  return Value::AI + std::string("(") + (personality ? EnumName(*personality) : Value::None) + ")";
}

// Positions count from 0 but the names count from 1: position 1 gives a name with "_2_" in the
// middle.
std::string SeatParameter(size_t position, const char* what) {
  return FormatText("{0}_{1}_{2}", {Type::Player, std::to_string(position + 1), what});
}

// The caller stores the result in a member, which replaces the stopwatch of an earlier attempt, so
// the time starts anew.
std::unique_ptr<Timer> Stopwatch() {
  auto timer = std::make_unique<Timer>(MatchAnalytics::AnalyticsTimersFrequency, true, true, -1.0F);
  timer->Start();
  return timer;
}

// A stopwatch that has been stopped still tells its time.
void StopStopwatch(const std::unique_ptr<Timer>& timer) {
  // The pointer is null when that phase never began, for example the rejoin stopwatch of a player
  // who joined only once.
  if (timer) timer->Dispose();
}

// `none` is the answer when no stopwatch was ever made. A caller can pass -1 to tell that case
// from a time of 0 seconds.
float SecondsOn(const std::unique_ptr<Timer>& timer, float none = 0) { return timer ? timer->PastTime : none; }

}  // namespace

void MatchAnalytics::StopTimers() {
  // The list holds pointers to the members because a unique_ptr can't be copied into it. The
  // stopwatches stay in place, so their times can still be read.
  for (const auto* timer : {&joinTimerForAnalytics, &rejoinTimerForAnalytics, &countdownTimerForAnalytics}) StopStopwatch(*timer);
}

// The room's name and type are the ones EnteredRoom stored, and both are empty texts before its
// first call. The game mode is read anew each time.
AnalyticsParameters MatchAnalytics::MatchParameters() const {
  return {
      {Type::MatchId, currentRoomIdForAnalytics}, {Type::ConnectionType, currentRoomTypeForAnalytics}, {Type::GameMode, GameModeName()}};
}

// --- the connection ---

void MatchAnalytics::JoiningBegan() {
  // Cleared first, because an earlier return may have left it set, and EnteringEnded and the later
  // events choose their stopwatch by it.
  reconnectingForAnalytics = false;
  SendMatchmakingInitatedEvent();
  joinTimerForAnalytics = Stopwatch();
}

void MatchAnalytics::RejoiningBegan(const std::string& roomName) {
  reconnectingForAnalytics = true;
  // The room has to be stored before the event goes out, because the event names it through
  // MatchParameters.
  EnteredRoom(roomName);
  SendReconnectionStartedEvent();
  rejoinTimerForAnalytics = Stopwatch();
}

// Picks the stopwatch by the flag that JoiningBegan or RejoiningBegan set, so it ends the attempt
// that began last. The other stopwatch is left alone.
void MatchAnalytics::EnteringEnded() { StopStopwatch(reconnectingForAnalytics ? rejoinTimerForAnalytics : joinTimerForAnalytics); }

void MatchAnalytics::EnteredRoom(const std::string& roomName) {
  currentRoomIdForAnalytics = roomName;
  // The type is read once, on entry, and stored as text. Later events repeat this value, even if
  // the controller would answer differently by then.
  currentRoomTypeForAnalytics = match.GetRoomConnectionType();
}

// Sent before a room is known, so it leaves out the room's name and type and doesn't use
// MatchParameters.
void MatchAnalytics::SendMatchmakingInitatedEvent() {
  Events::SendEvent(Events::MatchmakingInitiated,
                    {{Type::PlayerNumber, PlayersCount()}, {Type::GameMode, GameModeName()}, {Type::PrizeMultiplier, PrizeMultiplier()}});
}

void MatchAnalytics::SendReconnectionStartedEvent() { Events::SendEvent(Events::MatchReconnectionStarted, MatchParameters()); }

void MatchAnalytics::SendConnectedToMasterEvent() {
  Events::SendEvent(Events::ConnectedToMaster,
                    Joined(MatchParameters(), {{Type::IsReconnecting, reconnectingForAnalytics},
                                               {Type::Region, NetworkGameService::Instance()->NetworkGameRunner().CurrentRegion()}}));
}

void MatchAnalytics::SendFailToConnectToMasterEvent() {
  Events::SendEvent(Events::ConnectingToMasterFailed, Joined(MatchParameters(), {{Type::IsReconnecting, reconnectingForAnalytics}}));
}

// Time is what the stopwatch of the current attempt shows at this moment: the final time after
// EnteringEnded, the time so far before it.
void MatchAnalytics::SendConnectedToGameEvent() {
  Events::SendEvent(
      Events::ConnectedToGame,
      Joined(MatchParameters(), {{Type::IsReconnecting, reconnectingForAnalytics},
                                 {Type::PlayerNumber, PlayersCount()},
                                 {Type::PrizeMultiplier, PrizeMultiplier()},
                                 {Type::Time, SecondsOn(reconnectingForAnalytics ? rejoinTimerForAnalytics : joinTimerForAnalytics)}}));
}

void MatchAnalytics::SendFailToConnectToGameEvent() {
  Events::SendEvent(Events::ConnectingToGameFailed, Joined(MatchParameters(), {{Type::IsReconnecting, reconnectingForAnalytics}}));
}

void MatchAnalytics::SendMultiplayerSessionStartedEvent() {
  // The countdown is measured from here until GameIsRunning, and SendMultiplayerGameStartedEvent
  // reports it.
  countdownTimerForAnalytics = Stopwatch();
  AnalyticsParameters parameters = Joined(MatchParameters(), {{Type::IsReconnecting, reconnectingForAnalytics}});
  // Only a return has this parameter, and it comes last, so the ones before it keep their places.
  // It is -1 when no rejoin stopwatch exists.
  if (reconnectingForAnalytics) parameters.emplace_back(Type::ReconnectTime, SecondsOn(rejoinTimerForAnalytics, -1));
  Events::SendEvent(Events::MultiplayerSessionStarted, parameters);
}

void MatchAnalytics::SendMultiplayerSessionPausedEvent() { Events::SendEvent(Events::MultiplayerSessionPaused, MatchParameters()); }

void MatchAnalytics::SendMultiplayerSessionRestartedEvent(bool disconnected) {
  Events::SendEvent(Events::MultiplayerSessionResumed, Joined(MatchParameters(), {{Type::Disconnected, disconnected}}));
}

void MatchAnalytics::SendMultiplayerSessionEndedEvent() {
  Events::SendEvent(Events::MultiplayerSessionEnded, Joined(MatchParameters(), {{Type::IsReconnecting, reconnectingForAnalytics}}));
}

void MatchAnalytics::SendMultiplayerSessionDisconnectedEvent(EDisconnectionReason reason) {
  Events::SendEvent(Events::MultiplayerSessionDisconnected, Joined(MatchParameters(), {{Type::FailedReason, EnumName(reason)}}));
}

void MatchAnalytics::SendMultiplayerSessionJoinFailedEvent(EFailToJoinReason reason) {
  Events::SendEvent(Events::MultiplayerSessionJoinFailed,
                    Joined(MatchParameters(), {{Type::IsReconnecting, reconnectingForAnalytics}, {Type::FailedReason, EnumName(reason)}}));
}

// Tells whether the player left before or after play began: the flag is false until GameIsRunning
// sets it.
void MatchAnalytics::SendMultiplayerSessionLeftEvent() {
  Events::SendEvent(Events::MultiplayerSessionLeft,
                    Joined(MatchParameters(), {{Type::GameIsAlreadyStarted, gameIsAlreadyStartedForAnalytics}}));
}

// --- the match ---

void MatchAnalytics::GameIsRunning() {
  // Call this before SendMultiplayerGameStartedEvent, or the Time in that event is that of a
  // countdown still running.
  StopStopwatch(countdownTimerForAnalytics);
  // Nothing in this class clears the flag again, so it holds for the rest of the object's life.
  gameIsAlreadyStartedForAnalytics = true;
}

// Handicap is the modifier stored with the user's data, while HandicapMatch is the one on the
// owner's seat in this match. Without an owner the latter is 0, and without a room the tokens
// count as not placed beforehand.
void MatchAnalytics::SendMultiplayerGameStartedEvent() {
  auto room = match.CurrentRoom();
  const LudoPlayer* owner = match.OwnerPlayer();
  AnalyticsParameters parameters = Joined(MatchParameters(), {{Type::PlayerNumber, PlayersCount()},
                                                              {Type::PrizeMultiplier, PrizeMultiplier()},
                                                              {Type::Time, SecondsOn(countdownTimerForAnalytics)},
                                                              {Type::Handicap, DataManager::Instance()->userData->botDiceWeightModifier},
                                                              {Type::HandicapMatch, owner ? owner->BotDiceWeightModifier : 0},
                                                              {Type::NewTokensPlacement, room && room->HasPreDeployedTokens()}});
  const auto seats = match.LudoPlayers();
  // Starts at 1, so the first seat gets no parameter. With four seats the names carry the numbers
  // 2, 3 and 4. The seats are read without a null check.
  for (size_t i = 1; i < seats.size(); i++) {
    const LudoPlayer& seat = *seats[i];
    // The value joins who sits there with the bare file name of the picture, without folder and
    // extension. A person "u42" with the picture "faces/fox_7.png" gives "u42, fox_7".
    parameters.emplace_back(SeatParameter(i, Type::Type), (seat.IsBot ? BotName(seat.ReactionPersonality()) : seat.UserId) + ", " +
                                                              std::filesystem::path(seat.AvatarUrl).stem().string());
  }
  Events::SendEvent(Events::MatchStarted, parameters);
}

void MatchAnalytics::SendAnalyticsLeaderBoardMatchStarted() {
  auto race = LiveRace();
  AnalyticsParameters parameters = {{Type::MatchId, currentRoomIdForAnalytics},
                                    {Type::PlayerNumber, PlayersCount()},
                                    {Type::GameMode, GameModeName()},
                                    {Type::PrizeMultiplier, PrizeMultiplier()},
                                    {Type::IsQuickLeaderBoardLive, race != nullptr}};
  // The flag before it is sent in both cases, but the id only when a race runs, since there is no
  // name to give otherwise.
  if (race) parameters.emplace_back(Type::LeaderBoardId, race->displayName);
  Events::SendEvent(Events::LeaderboardMatchStarted, parameters);
}

void MatchAnalytics::SendMatchFinishEvent() {
  // Without an owner the user's position is sent as -1.
  const LudoPlayer* owner = match.OwnerPlayer();
  AnalyticsParameters parameters = {{Type::MatchId, currentRoomIdForAnalytics}, {Type::ConnectionType, currentRoomTypeForAnalytics},
                                    {Type::PlayerNumber, PlayersCount()},       {Type::GameMode, GameModeName()},
                                    {Type::PrizeMultiplier, PrizeMultiplier()}, {Type::UserPosition, owner ? owner->Place : -1}};
  const auto seats = match.LudoPlayers();
  // Seats with actor number 0 are skipped, but the others keep the number of their position: if
  // seat 1 is skipped, seat 2 is still number 3. The value is the id and the place, so "u42" in
  // second place gives "u42_2".
  for (size_t i = 1; i < seats.size(); i++)
    if (const LudoPlayer& seat = *seats[i]; seat.ActorNumber != 0)
      parameters.emplace_back(SeatParameter(i, Type::Id),
                              FormatText("{0}_{1}", {seat.IsBot ? Value::BotId : seat.UserId, std::to_string(seat.Place)}));
  parameters.emplace_back(Type::ManualQuitting, ManualQuitting());
  Events::SendEvent(Events::MatchFinish, parameters);
}

// 1 for a player who stays until the end and 0 for one who has left, although the name says the opposite.
int MatchAnalytics::ManualQuitting() const {
  const LudoPlayer* owner = match.OwnerPlayer();
  // The && binds tighter than the ?:, so a missing owner gives 1, like a player who stayed.
  return owner && owner->IsLeft() ? 0 : 1;
}

void MatchAnalytics::SendAnalyticsLeaderBoardMatchFinished() {
  auto race = LiveRace();
  AnalyticsParameters parameters = {{Type::MatchId, currentRoomIdForAnalytics}, {Type::PlayerNumber, PlayersCount()},
                                    {Type::GameMode, GameModeName()},           {Type::PrizeMultiplier, PrizeMultiplier()},
                                    {Type::ManualQuitting, ManualQuitting()},   {Type::IsQuickLeaderBoardLive, race != nullptr}};
  // These details are appended only while a race runs, so they come after the parameters that are
  // sent in both cases. A race without objective data reports a spawn count of 0.
  if (race) {
    const LeaderBoardManager& races = *LeaderBoardManager::Instance();
    const auto& objective = race->leaderboardObjectiveData;
    parameters = Joined(parameters, {{Type::LeaderBoardId, race->displayName},
                                     {Type::RerollCount, races.CountReroll},
                                     {Type::LeaderboardItemId, EnumName(race->objectiveType)},
                                     {Type::LeaderboardItemSpawnCount, objective ? objective->InitialSpawnCount : 0},
                                     {Type::LeaderboardItemCollectedCount, races.CollectedObjectivePerGame}});
  }
  Events::SendEvent(Events::LeaderboardMatchFinish, parameters);
}

// The inner call puts the action ahead of the match's own parameters, and the outer one appends
// the rest.
void MatchAnalytics::SendQuitActionEvent(const std::string& action) {
  Events::SendEvent(Events::QuitGame, Joined(Joined({{Type::ActionType, action}}, MatchParameters()),
                                             {{Type::PlayerNumber, PlayersCount()},
                                              {Type::PrizeMultiplier, PrizeMultiplier()},
                                              {Type::Handicap, DataManager::Instance()->userData->botDiceWeightModifier}}));
}

void MatchAnalytics::SendBotReactionEvent(const std::string& userId, EPlayerType sourcePlayerType,
                                          std::optional<EBotPersonalityType> botPersonality, const std::string& reactionGroup,
                                          const std::string& reactionType, const std::string& reactionId) {
  // Decides both who is named and as what. For a bot the personality is sent in place of `userId`.
  const bool isBot = sourcePlayerType == EPlayerType::AI;
  // Builds a parameter name out of two existing ones with "_" between them. The std::string is
  // needed because two plain character pointers can't be added.
  auto name = [](const char* first, const char* second) { return std::string(first) + "_" + second; };
  Events::SendEvent(Events::ChatReaction, {{Type::MatchId, currentRoomIdForAnalytics},
                                           {Type::ConnectionType, currentRoomTypeForAnalytics},
                                           {Type::ReactionGroup, reactionGroup},
                                           {Type::Type, reactionType},
                                           {name(Type::Type, Type::Id), reactionId},
                                           {name(Type::Player, Type::Id), isBot ? BotName(botPersonality) : userId},
                                           {name(Type::Player, Type::Type), isBot ? Value::Bot : Value::Player}});
}

void MatchAnalytics::SendLudoFamiliarityEvent(const std::string& answer) {
  Events::SendEvent(Events::LudoFamiliarityQuestion, {{Type::Answer, answer}});
}

// Sends a milestone when the total number of matches less one is in the configured list: with a
// total of 6, the list must contain 5. The number becomes part of the event's name. No record is
// kept of what was sent, so a second call with the same total sends it again.
void MatchAnalytics::SendNonTutorialMatchesPlayedEventMMP() {
  const DataManager& data = *DataManager::Instance();
  const int matches = data.userData->totalMatchesCount - 1;
  const auto& milestones = data.configData->MMPEventsData;
  // Any count above 0 is enough, so a number that is listed twice still sends one milestone.
  // Without a configured list nothing is sent.
  if (milestones && std::ranges::count(milestones->NonTutorialMatchesPlayedListMMP, matches))
    Events::SendMilestone(FormatText(Events::PlayerNonTutorialGame, {std::to_string(matches)}));
}

}  // namespace ludo
