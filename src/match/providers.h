#pragma once

#include <string>

namespace ludo {

class LudoPlayer;
class TokenHolder;
struct BaseTileData;
enum class ChatMessageType;
enum class EBotPersonalityType;

// The small interfaces through which the visible parts of a match know each other. Those that a match needs even without a screen are in
// engine/providers.h.

// From which side this device looks at the board.
class IHostProvider {
 public:
  virtual ~IHostProvider() = default;
  // How many quarters the board is turned, so that the user's own quarter comes first. Slot s is drawn on quarter (s + host index) mod 4.
  virtual int GetHostIndex() = 0;
};

// What seats report to the match.
class IPlayerActionsHandler {
 public:
  virtual ~IPlayerActionsHandler() = default;
  virtual void PlayerTurnStarted(LudoPlayer& ludoPlayer) = 0;
  virtual void PlayerCaptured(LudoPlayer& ludoPlayer, int tokenId) = 0;
  virtual void PlayerTokenFinished(LudoPlayer& ludoPlayer, int tokenId, bool captureToHome) = 0;
  virtual void AddPlayerPrizedPlace(LudoPlayer& ludoPlayer, int place) = 0;
  virtual void SetLastPlayerTurnEnded() = 0;
  virtual void OwnerPlayerExitTheGame() = 0;
  virtual void CaptureEnd() = 0;
};

// Finds places on the visible board.
class ITokenHolderProvider {
 public:
  virtual ~ITokenHolderProvider() = default;
  // The place on the board that belongs to the rules' tile, with quarters counted from `basePartIndex`. Null when the board has no such
  // place.
  virtual TokenHolder* GetTokenHolderByData(const BaseTileData& tile, int basePartIndex) = 0;
};

// The chat reactions of a bot's seat.
class IReactionProducer {
 public:
  virtual ~IReactionProducer() = default;
  virtual void Initialize() = 0;
  virtual float GetWaitingReactionDelay() = 0;
  virtual void InitiateGreeting() = 0;
  virtual void Dispose() = 0;
};

// Sends chat messages for bot seats.
class IChatProvider {
 public:
  virtual ~IChatProvider() = default;
  virtual void SendChatMessage(std::string userId, std::string userName, EBotPersonalityType botPersonality, std::string messageGroup,
                               std::string messageText, ChatMessageType messageType) = 0;
};

}  // namespace ludo
