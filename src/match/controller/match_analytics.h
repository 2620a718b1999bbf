#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/util/timer.h"
#include "platform/realtime/rooms_enums.h"

namespace ludo {

struct AnalyticsParameterData;
class LudoGameController;
enum class EBotPersonalityType;
enum class EPlayerType;

// What the analytics service hears of a match. The match's controller owns it; the other parts of the match report here.
class MatchAnalytics {
 public:
  static constexpr float AnalyticsTimersFrequency = 1.0F;  // seconds

  explicit MatchAnalytics(LudoGameController& match) : match(match) {}
  void StopTimers();

  // --- the connection ---
  // These three are called when the device begins to enter a room, when it begins to return to one, and when the attempt is over. All later
  // events say whether it was a return.
  void JoiningBegan();
  void RejoiningBegan(const std::string& roomName);
  void EnteringEnded();
  // Remembers the room, which all later events name.
  void EnteredRoom(const std::string& roomName);
  const std::string& RoomId() const { return currentRoomIdForAnalytics; }
  const std::string& RoomType() const { return currentRoomTypeForAnalytics; }
  void SendConnectedToMasterEvent();
  void SendFailToConnectToMasterEvent();
  void SendConnectedToGameEvent();
  void SendFailToConnectToGameEvent();
  void SendMultiplayerSessionStartedEvent();
  void SendMultiplayerSessionPausedEvent();
  void SendMultiplayerSessionRestartedEvent(bool disconnected);
  void SendMultiplayerSessionEndedEvent();
  void SendMultiplayerSessionDisconnectedEvent(EDisconnectionReason reason);
  void SendMultiplayerSessionJoinFailedEvent(EFailToJoinReason reason);
  void SendMultiplayerSessionLeftEvent();

  // --- the match ---
  void GameIsRunning();
  void SendMultiplayerGameStartedEvent();
  void SendAnalyticsLeaderBoardMatchStarted();
  void SendMatchFinishEvent();
  void SendAnalyticsLeaderBoardMatchFinished();
  void SendQuitActionEvent(const std::string& action);
  // `botPersonality` is empty when a person reacts.
  void SendBotReactionEvent(const std::string& userId, EPlayerType sourcePlayerType, std::optional<EBotPersonalityType> botPersonality,
                            const std::string& reactionGroup, const std::string& reactionType, const std::string& reactionId);
  void SendLudoFamiliarityEvent(const std::string& answer);
  void SendNonTutorialMatchesPlayedEventMMP();

 private:
  void SendMatchmakingInitatedEvent();
  void SendReconnectionStartedEvent();
  std::vector<AnalyticsParameterData> MatchParameters() const;
  int ManualQuitting() const;

  LudoGameController& match;
  bool reconnectingForAnalytics = false, gameIsAlreadyStartedForAnalytics = false;
  std::string currentRoomIdForAnalytics, currentRoomTypeForAnalytics;
  std::unique_ptr<Timer> joinTimerForAnalytics, rejoinTimerForAnalytics, countdownTimerForAnalytics;
};

}  // namespace ludo
