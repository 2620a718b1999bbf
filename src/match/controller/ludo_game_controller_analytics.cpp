/*
 * Builds the analytics events of a match and hands them to the analytics service. Small helpers
 * supply what many events share: the mode's name, the live race, a seat's label and the seconds on
 * a stopwatch. Most senders put their own parameters behind the common ones from
 * `MatchParameters`. Three stopwatches, for joining, rejoining and the start countdown, are kept
 * on the controller, so one has to be created before the event that reports its time, or that
 * event carries a fallback number. The last methods show rubber-banding data and win toggles, and
 * do so only while cheats are enabled.
 */
#include <algorithm>
#include <filesystem>

#include "data/cheat_manager.h"
#include "data/data_manager.h"
#include "data/game_data.h"
#include "engine/generator/game_step_generator.h"
#include "engine/room/ludo_network_game_manager.h"
#include "engine/seats/ludo_player.h"
#include "lobby/leaderboard/leader_board_manager.h"
#include "match/controller/ludo_game_controller.h"
#include "match_ui/hud/game_view_controller.h"
#include "net/rooms/network_game_runner.h"
#include "services/analytics/analytic_events.h"
#include "services/localisation/format_text.h"

// What the analytics service hears of a match. Parameters keep their order.

namespace ludo {

using Events = AnalyticEvents;
using Type = AnalyticEvents::ParametrType;
using Value = AnalyticEvents::ParametersValue;

namespace {

// Looks the mode up by the id in the user's data at the moment of sending. An id without mode data
// gives an empty name, so the parameter is still sent.
std::string GameModeName() {
  const DataManager& data = *DataManager::Instance();
  auto mode = data.GetGameModeData(data.userData->gameModeId);
  return mode ? mode->displayName : "";
}

// Reads the start data without a null test, so events that carry the number of players need that
// data to be set. The same goes for the reward data below.
int PlayersCount() { return GameData::GameStartData()->playersCount; }
int PrizeMultiplier() { return GameData::RewardData()->rewardMultiplier; }

// `first` is taken by value, so the caller's list stays as it was. Keys are not compared: one that
// stands in both lists appears twice in the result.
AnalyticsParameters Joined(AnalyticsParameters first, const AnalyticsParameters& second) {
  first.insert(first.end(), second.begin(), second.end());
  return first;
}

// The race that runs now; none when it has no name, which is what the events go by.
std::shared_ptr<LeaderBoardConfig> LiveRace() {
  auto race = LeaderBoardManager::Instance()->CurrentLeaderBoard;
  // The race and its configuration are tested before the name is read, because either can be null.
  // The order of these conditions must stay.
  const bool isLive =
      DataManager::Instance()->HasActiveLeaderBoard() && race && race->LeaderBoardConfig && !race->LeaderBoardConfig->displayName.empty();
  return isLive ? race->LeaderBoardConfig : nullptr;
}

// Puts the personality in brackets behind the AI label. A bot without a personality gets
// `Value::None` there, so the text keeps its form.
std::string BotName(std::optional<EBotPersonalityType> personality) {
  return Value::AI + std::string("(") + (personality ? EnumName(*personality) : Value::None) + ")";
}

// Positions count from 0 but labels from 1: the seat at index 1 gives the player label, then 2,
// then `what`, joined by underscores.
std::string SeatParameter(size_t position, const char* what) {
  return FormatText("{0}_{1}_{2}", {Type::Player, std::to_string(position + 1), what});
}

// The timer is already running when it is returned, so the moment of creation is the start of the
// measured time.
std::unique_ptr<Timer> Stopwatch() {
  auto timer = std::make_unique<Timer>(LudoGameController::AnalyticsTimersFrequency, true, true, -1.0F);
  timer->Start();
  return timer;
}

// A stopwatch that has been stopped still tells its time.
void StopStopwatch(const std::unique_ptr<Timer>& timer) {
  if (timer) timer->Dispose();
}

// `none` is the answer when the stopwatch was never created. With the default of 0, a missing
// stopwatch looks the same as no time passed; a caller who must tell them apart passes another
// value.
float SecondsOn(const std::unique_ptr<Timer>& timer, float none = 0) { return timer ? timer->PastTime : none; }

}  // namespace

// The room's id and connection type come from stored fields, not from the current room, so these
// events can be built when there is no room. Senders that list their parameters themselves do not
// pick up what is added here.
AnalyticsParameters LudoGameController::MatchParameters() const {
  return {
      {Type::MatchId, currentRoomIdForAnalytics}, {Type::ConnectionType, currentRoomTypeForAnalytics}, {Type::GameMode, GameModeName()}};
}

// --- the connection ---

void LudoGameController::SendMatchmakingInitatedEvent() {
  // Sent without the match id and connection type, unlike the events built on `MatchParameters`.
  Events::SendEvent(Events::MatchmakingInitiated,
                    {{Type::PlayerNumber, PlayersCount()}, {Type::GameMode, GameModeName()}, {Type::PrizeMultiplier, PrizeMultiplier()}});
}

void LudoGameController::SendReconnectionStartedEvent() { Events::SendEvent(Events::MatchReconnectionStarted, MatchParameters()); }

void LudoGameController::SendConnectedToMasterEvent(bool reconnecting) {
  Events::SendEvent(Events::ConnectedToMaster,
                    Joined(MatchParameters(), {{Type::IsReconnecting, reconnecting}, {Type::Region, RegionName()}}));
}

void LudoGameController::SendFailToConnectToMasterEvent(bool reconnecting) {
  Events::SendEvent(Events::ConnectingToMasterFailed, Joined(MatchParameters(), {{Type::IsReconnecting, reconnecting}}));
}

void LudoGameController::SendConnectedToGameEvent(bool reconnecting) {
  // The time comes from the rejoin stopwatch after a reconnection and from the join stopwatch
  // otherwise. It is 0 if that one was never created.
  Events::SendEvent(Events::ConnectedToGame,
                    Joined(MatchParameters(), {{Type::IsReconnecting, reconnecting},
                                               {Type::PlayerNumber, PlayersCount()},
                                               {Type::PrizeMultiplier, PrizeMultiplier()},
                                               {Type::Time, SecondsOn(reconnecting ? rejoinTimerForAnalytics : joinTimerForAnalytics)}}));
}

void LudoGameController::SendFailToConnectToGameEvent(bool reconnecting) {
  Events::SendEvent(Events::ConnectingToGameFailed, Joined(MatchParameters(), {{Type::IsReconnecting, reconnecting}}));
}

void LudoGameController::SendMultiplayerSessionStartedEvent(bool reconnecting) {
  AnalyticsParameters parameters = Joined(MatchParameters(), {{Type::IsReconnecting, reconnecting}});
  // Only a reconnection has this parameter. Here -1 means that no rejoin stopwatch exists, which
  // keeps it apart from a real time of 0.
  if (reconnecting) parameters.emplace_back(Type::ReconnectTime, SecondsOn(rejoinTimerForAnalytics, -1));
  Events::SendEvent(Events::MultiplayerSessionStarted, parameters);
}

void LudoGameController::SendMultiplayerSessionPausedEvent() { Events::SendEvent(Events::MultiplayerSessionPaused, MatchParameters()); }

void LudoGameController::SendMultiplayerSessionRestartedEvent(bool disconnected) {
  // The event is named "resumed", though the method speaks of a restart.
  Events::SendEvent(Events::MultiplayerSessionResumed, Joined(MatchParameters(), {{Type::Disconnected, disconnected}}));
}

void LudoGameController::SendMultiplayerSessionEndedEvent(bool reconnecting) {
  Events::SendEvent(Events::MultiplayerSessionEnded, Joined(MatchParameters(), {{Type::IsReconnecting, reconnecting}}));
}

void LudoGameController::SendMultiplayerSessionDisconnectedEvent(EDisconnectionReason reason) {
  // The reason is sent as the name of its enum value, so renaming a value changes what the service
  // receives.
  Events::SendEvent(Events::MultiplayerSessionDisconnected, Joined(MatchParameters(), {{Type::FailedReason, EnumName(reason)}}));
}

void LudoGameController::SendMultiplayerSessionJoinFailedEvent(EFailToJoinReason reason, bool reconnecting) {
  Events::SendEvent(Events::MultiplayerSessionJoinFailed,
                    Joined(MatchParameters(), {{Type::IsReconnecting, reconnecting}, {Type::FailedReason, EnumName(reason)}}));
}

void LudoGameController::SendMultiplayerSessionLeftEvent(bool gameIsAlreadyStarted) {
  Events::SendEvent(Events::MultiplayerSessionLeft, Joined(MatchParameters(), {{Type::GameIsAlreadyStarted, gameIsAlreadyStarted}}));
}

// --- the match ---

void LudoGameController::SendMultiplayerGameStartedEvent() {
  auto room = CurrentRoom();
  // Each value that may be missing has a fallback: time 0 without a countdown stopwatch, match
  // handicap 0 without an owner's seat, and false for the token placement without a room.
  AnalyticsParameters parameters = Joined(MatchParameters(), {{Type::PlayerNumber, PlayersCount()},
                                                              {Type::PrizeMultiplier, PrizeMultiplier()},
                                                              {Type::Time, SecondsOn(countdownTimerForAnalytics)},
                                                              {Type::Handicap, DataManager::Instance()->userData->botDiceWeightModifier},
                                                              {Type::HandicapMatch, ownerPlayer ? ownerPlayer->BotDiceWeightModifier : 0},
                                                              {Type::NewTokensPlacement, room && room->HasPreDeployedTokens()}});
  const auto seats = LudoPlayers();
  // Starts at 1, so the first seat gets no parameter of its own, and the first label sent carries
  // the number 2.
  for (size_t i = 1; i < seats.size(); i++) {
    const LudoPlayer& seat = *seats[i];
    // A bot is described by its personality, a person by their user id. Of the avatar's address
    // only the file name without its extension is added: a path ending in "fox.png" gives "fox".
    parameters.emplace_back(SeatParameter(i, Type::Type), (seat.IsBot ? BotName(seat.ReactionPersonality()) : seat.UserId) + ", " +
                                                              std::filesystem::path(seat.AvatarUrl).stem().string());
  }
  Events::SendEvent(Events::MatchStarted, parameters);
}

void LudoGameController::SendAnalyticsLeaderBoardMatchStarted() {
  auto race = LiveRace();
  // Sent with or without a live race: the flag tells which, and the race's id is added only when
  // there is one. The connection type is not among these parameters, so `MatchParameters` is not
  // used.
  AnalyticsParameters parameters = {{Type::MatchId, currentRoomIdForAnalytics},
                                    {Type::PlayerNumber, PlayersCount()},
                                    {Type::GameMode, GameModeName()},
                                    {Type::PrizeMultiplier, PrizeMultiplier()},
                                    {Type::IsQuickLeaderBoardLive, race != nullptr}};
  if (race) parameters.emplace_back(Type::LeaderBoardId, race->displayName);
  Events::SendEvent(Events::LeaderboardMatchStarted, parameters);
}

void LudoGameController::SendMatchFinishEvent() {
  // The user's position is -1 when there is no owner's seat.
  AnalyticsParameters parameters = {
      {Type::MatchId, currentRoomIdForAnalytics}, {Type::ConnectionType, currentRoomTypeForAnalytics},
      {Type::PlayerNumber, PlayersCount()},       {Type::GameMode, GameModeName()},
      {Type::PrizeMultiplier, PrizeMultiplier()}, {Type::UserPosition, ownerPlayer ? ownerPlayer->Place : -1}};
  const auto seats = LudoPlayers();
  // Seats with actor number 0 are skipped, but labels go by position, so numbers can have gaps: if
  // index 1 is skipped, the first label carries 3. All bots share one id here, followed by the
  // seat's place.
  for (size_t i = 1; i < seats.size(); i++)
    if (const LudoPlayer& seat = *seats[i]; seat.ActorNumber != 0)
      parameters.emplace_back(SeatParameter(i, Type::Id),
                              FormatText("{0}_{1}", {seat.IsBot ? Value::BotId : seat.UserId, std::to_string(seat.Place)}));
  parameters.emplace_back(Type::ManualQuitting, ManualQuitting());
  Events::SendEvent(Events::MatchFinish, parameters);
}

// Counts those who stay, whatever its name says.
int LudoGameController::ManualQuitting() const { return ownerPlayer && ownerPlayer->IsLeft() ? 0 : 1; }

void LudoGameController::SendAnalyticsLeaderBoardMatchFinished() {
  auto race = LiveRace();
  AnalyticsParameters parameters = {{Type::MatchId, currentRoomIdForAnalytics}, {Type::PlayerNumber, PlayersCount()},
                                    {Type::GameMode, GameModeName()},           {Type::PrizeMultiplier, PrizeMultiplier()},
                                    {Type::ManualQuitting, ManualQuitting()},   {Type::IsQuickLeaderBoardLive, race != nullptr}};
  if (race) {
    // The reroll and collected counts are read from the manager when the event is built, so they
    // must still hold this match's values then. A race without objective data reports a spawn
    // count of 0.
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

void LudoGameController::SendQuitActionEvent(const std::string& action) {
  // The inner join puts the action in front of the common parameters; the outer one adds the rest
  // behind them.
  Events::SendEvent(Events::QuitGame, Joined(Joined({{Type::ActionType, action}}, MatchParameters()),
                                             {{Type::PlayerNumber, PlayersCount()},
                                              {Type::PrizeMultiplier, PrizeMultiplier()},
                                              {Type::Handicap, DataManager::Instance()->userData->botDiceWeightModifier}}));
}

void LudoGameController::SendBotReactionEvent(const std::string& userId, EPlayerType sourcePlayerType,
                                              std::optional<EBotPersonalityType> botPersonality, const std::string& reactionGroup,
                                              const std::string& reactionType, const std::string& reactionId) {
  // Handles reactions of people as well as bots. The source type decides whether the sender is
  // given as a bot's personality or as a user id, and `botPersonality` is ignored for a person.
  const bool isBot = sourcePlayerType == EPlayerType::AI;
  // Builds compound keys from two existing ones, such as the player key and the id key with an
  // underscore between them.
  auto name = [](const char* first, const char* second) { return std::string(first) + "_" + second; };
  Events::SendEvent(Events::ChatReaction, {{Type::MatchId, currentRoomIdForAnalytics},
                                           {Type::ConnectionType, currentRoomTypeForAnalytics},
                                           {Type::ReactionGroup, reactionGroup},
                                           {Type::Type, reactionType},
                                           {name(Type::Type, Type::Id), reactionId},
                                           {name(Type::Player, Type::Id), isBot ? BotName(botPersonality) : userId},
                                           {name(Type::Player, Type::Type), isBot ? Value::Bot : Value::Player}});
}

void LudoGameController::SendLudoFamiliarityEvent(const std::string& answer) {
  Events::SendEvent(Events::LudoFamiliarityQuestion, {{Type::Answer, answer}});
}

void LudoGameController::SendNonTutorialMatchesPlayedEventMMP() {
  const DataManager& data = *DataManager::Instance();
  // One match is taken off the total: a total of 6 is looked up as 5, and the milestone goes out
  // only if 5 is in the configured list. A number that is listed twice still sends one milestone,
  // and without a list nothing is sent.
  const int matches = data.userData->totalMatchesCount - 1;
  const auto& milestones = data.configData->MMPEventsData;
  if (milestones && std::ranges::count(milestones->NonTutorialMatchesPlayedListMMP, matches))
    Events::SendMilestone(FormatText(Events::PlayerNonTutorialGame, {std::to_string(matches)}));
}

// --- stopwatches ---

void LudoGameController::CreateJoinTimerForAnalytics() { joinTimerForAnalytics = Stopwatch(); }
// Assigning a new stopwatch destroys the former one, so the time of an earlier attempt is gone.
void LudoGameController::CreateRejoinTimerForAnalytics() { rejoinTimerForAnalytics = Stopwatch(); }
void LudoGameController::CreateCountdownTimerForAnalytics() { countdownTimerForAnalytics = Stopwatch(); }
// Stops the stopwatch but keeps the object, so an event sent afterwards can still report its time.
// Calling this before any stopwatch was created does nothing.
void LudoGameController::DeleteJoinTimerForAnalytics() { StopStopwatch(joinTimerForAnalytics); }
void LudoGameController::DeleteRejoinTimerForAnalytics() { StopStopwatch(rejoinTimerForAnalytics); }
void LudoGameController::DeleteCountdownTimerForAnalytics() { StopStopwatch(countdownTimerForAnalytics); }

// --- testers' aids ---

void LudoGameController::LogPlayersRubberBanding() {
  if (!CheatManager::Instance()->CheatsEnabled()) return;
  for (LudoPlayer* seat : LudoPlayers()) seat->SetRubberBandingLog();
}

void LudoGameController::LogGameRounds() {
  auto room = CurrentRoom();
  // The room is tested first, because its round number is read below. The round is shown together
  // with the generator's round number for disabling rubber banding.
  if (room && CheatManager::Instance()->CheatsEnabled())
    GameViewController::Instance()->SetRubberBandingLog(room->GameRound(), gameStepGenerator->GetRubberBandingDisableRoundNumber());
}

void LudoGameController::ShowPlayersWinToggle() {
  // A tutorial match shows no toggles, even with cheats enabled.
  if (IsTutorialGame() || !CheatManager::Instance()->CheatsEnabled()) return;
  for (LudoPlayer* seat : LudoPlayers()) seat->ShowPlayerWinToggle();
}

}  // namespace ludo
