#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

namespace ludo {

enum class ChatMessageType;

// Events of a match. The listeners of the GameplayEventsManager get them, above all the bots, which react to them in the chat. Each device
// raises its own events while it shows the match; they are never sent. People have positive actor numbers, bots negative ones.
class AGameplayEvent {
 public:
  virtual ~AGameplayEvent() = default;

  const float TriggeredTime;  // seconds since the app started

 protected:
  explicit AGameplayEvent(float triggeredTime) : TriggeredTime(triggeredTime) {}
};

// A seat has got the turn.
class TurnStartedGameplayEvent final : public AGameplayEvent {
 public:
  TurnStartedGameplayEvent(int actorNumber, bool isOnAutoplay, float triggeredTime)
      : AGameplayEvent(triggeredTime), ActorNumber(actorNumber), IsOnAutoplay(isOnAutoplay) {}

  const int ActorNumber;
  const bool IsOnAutoplay;
};

// The dice are known, their animation is about to start.
class DiceResultGameplayEvent final : public AGameplayEvent {
 public:
  DiceResultGameplayEvent(std::vector<uint8_t> diceValues, float triggeredTime, bool isPenalty)
      : AGameplayEvent(triggeredTime), DiceValues(std::move(diceValues)), IsPenalty(isPenalty) {}

  const std::vector<uint8_t> DiceValues;
  const bool IsPenalty;  // the third six in a row
};

// The dice have landed.
class DiceRolledGameplayEvent final : public AGameplayEvent {
 public:
  DiceRolledGameplayEvent(int actorNumber, std::vector<uint8_t> diceValues, bool rerolled, float triggeredTime)
      : AGameplayEvent(triggeredTime), ActorNumber(actorNumber), DiceValues(std::move(diceValues)), Rerolled(rerolled) {}

  const int ActorNumber;
  const std::vector<uint8_t> DiceValues;
  const bool Rerolled;
};

// The unspent dice would let a token capture another one.
class PossibleTokenCaptureGameplayEvent final : public AGameplayEvent {
 public:
  PossibleTokenCaptureGameplayEvent(int actorNumber, int tokenId, int targetActorNumber, int targetTokenId, float triggeredTime)
      : AGameplayEvent(triggeredTime),
        ActorNumber(actorNumber),
        TokenId(tokenId),
        TargetActorNumber(targetActorNumber),
        TargetTokenId(targetTokenId) {}

  const int ActorNumber, TokenId, TargetActorNumber, TargetTokenId;
};

// The unspent dice would take a token home.
class PossibleMoveHomeGameplayEvent final : public AGameplayEvent {
 public:
  PossibleMoveHomeGameplayEvent(int actorNumber, int tokenId, float triggeredTime)
      : AGameplayEvent(triggeredTime), ActorNumber(actorNumber), TokenId(tokenId) {}

  const int ActorNumber, TokenId;
};

// A seat has dice to spend and chooses a token. Raised only on the device that drives the seat.
class StartMoveGameplayEvent final : public AGameplayEvent {
 public:
  StartMoveGameplayEvent(int actorNumber, std::vector<uint8_t> diceValues, float triggeredTime)
      : AGameplayEvent(triggeredTime), ActorNumber(actorNumber), DiceValues(std::move(diceValues)) {}

  const int ActorNumber;
  const std::vector<uint8_t> DiceValues;
};

// Three sixes in a row have cost a seat its dice. Raised only on the device that drives the seat.
class DicePenaltyGameplayEvent final : public AGameplayEvent {
 public:
  DicePenaltyGameplayEvent(int actorNumber, float triggeredTime) : AGameplayEvent(triggeredTime), ActorNumber(actorNumber) {}

  const int ActorNumber;
};

// A token has made its move.
class TokenChosenGameplayEvent final : public AGameplayEvent {
 public:
  TokenChosenGameplayEvent(int actorNumber, int tokenId, float triggeredTime)
      : AGameplayEvent(triggeredTime), ActorNumber(actorNumber), TokenId(tokenId) {}

  const int ActorNumber, TokenId;
};

// A token of `ActorNumber` has captured the target token.
class TokenCaptureGameplayEvent final : public AGameplayEvent {
 public:
  TokenCaptureGameplayEvent(int actorNumber, int tokenId, int targetActorNumber, int targetTokenId, float triggeredTime)
      : AGameplayEvent(triggeredTime),
        ActorNumber(actorNumber),
        TokenId(tokenId),
        TargetActorNumber(targetActorNumber),
        TargetTokenId(targetTokenId) {}

  const int ActorNumber, TokenId, TargetActorNumber, TargetTokenId;
};

// A player or bot at the board has said something.
class MessageReceivedGameplayEvent final : public AGameplayEvent {
 public:
  MessageReceivedGameplayEvent(int actorNumber, int targetActorNumber, bool sentByBot, ChatMessageType type, std::string text,
                               std::string sendTime, float triggeredTime)
      : AGameplayEvent(triggeredTime),
        ActorNumber(actorNumber),
        TargetActorNumber(targetActorNumber),
        SentByBot(sentByBot),
        Type(type),
        Text(std::move(text)),
        SendTime(std::move(sendTime)) {}

  const int ActorNumber, TargetActorNumber;
  const bool SentByBot;
  const ChatMessageType Type;
  const std::string Text, SendTime;
};

// Never raised, because the seats tell their bots directly to greet. A bot would also greet on this event.
class MatchStartedGameplayEvent final : public AGameplayEvent {
 public:
  MatchStartedGameplayEvent(int actorNumber, uint8_t playersCount, std::string gameModeId, float triggeredTime)
      : AGameplayEvent(triggeredTime), ActorNumber(actorNumber), PlayersCount(playersCount), GameModeId(std::move(gameModeId)) {}

  const int ActorNumber;
  const uint8_t PlayersCount;
  const std::string GameModeId;
};

}  // namespace ludo
